/** A learner profile names the person whose test results are kept: the adult of an account, or one of the children. */
import { isRecord, toList, toText } from '@/base/fields'
import { normalizeBirthDate } from './birth-date'

export const PROFILE_CHILD = 'child'
export const PROFILE_ADULT = 'adult'
export type ProfileType = typeof PROFILE_CHILD | typeof PROFILE_ADULT

export const PROFILE_TYPES: readonly ProfileType[] = [PROFILE_ADULT, PROFILE_CHILD]
export const OWN_RELATION = '本人'

export interface LearnerProfileForm {
  type: ProfileType
  nameZh: string
  nameEn: string
  idCardNo: string
  /** The app's language at the last save. */
  nameDisplayMode: 'zh' | 'en' | ''
  birthDate: string
  /** "男" or "女". */
  gender: string
  /** The country's Chinese name. */
  nationality: string
  region: string
  relation: string
}

export interface LearnerProfile extends Readonly<LearnerProfileForm> {
  readonly id: string
  /** A child of the spouse's account. */
  readonly sharedFromSpouse?: boolean
  readonly readOnly?: boolean
}

const MOST_PROFILES: Readonly<Record<ProfileType, number>> = { adult: 1, child: 2 }

type Typed = readonly { readonly type: ProfileType }[]

function countProfilesOfType(profiles: Typed, type: ProfileType): number {
  return profiles.filter(profile => profile.type === type).length
}

export function canAddProfileOfType(profiles: Typed, type: ProfileType): boolean {
  return countProfilesOfType(profiles, type) < MOST_PROFILES[type]
}

/** The adult first. */
export function addableProfileTypes(profiles: Typed): ProfileType[] {
  return PROFILE_TYPES.filter(type => canAddProfileOfType(profiles, type))
}

export function adultGenderOf(profiles: readonly LearnerProfileForm[]): string {
  return profiles.find(profile => profile.type === PROFILE_ADULT)?.gender ?? ''
}

export function createBlankLearnerProfile(type: ProfileType = PROFILE_CHILD): LearnerProfileForm {
  return {
    type,
    nameZh: '',
    nameEn: '',
    idCardNo: '',
    nameDisplayMode: '',
    birthDate: '',
    gender: '',
    nationality: '',
    region: '',
    relation: type === PROFILE_ADULT ? OWN_RELATION : '',
  }
}

/** The profiles of a server's answer or of the stored copy. */
export function toLearnerProfiles(list: unknown): LearnerProfile[] {
  return toList(list)
    .filter(isRecord)
    .map(profile => ({
      id: toText(profile.id),
      type: profile.type === PROFILE_ADULT ? PROFILE_ADULT : PROFILE_CHILD,
      nameZh: toText(profile.nameZh),
      nameEn: toText(profile.nameEn),
      idCardNo: toText(profile.idCardNo),
      nameDisplayMode: (['zh', 'en'] as const).find(mode => mode === profile.nameDisplayMode) ?? '',
      birthDate: normalizeBirthDate(profile.birthDate),
      gender: toText(profile.gender),
      nationality: toText(profile.nationality),
      region: toText(profile.region),
      relation: toText(profile.relation),
      sharedFromSpouse: Boolean(profile.sharedFromSpouse),
      readOnly: Boolean(profile.readOnly),
    }))
}
