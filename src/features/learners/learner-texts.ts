import { getAppLocale, t } from '@/locale/lookup'
import { learnerProfileDisplayName } from '@/model/learners/display-name'
import { MALE } from '@/model/learners/identity'
import {
  PROFILE_ADULT,
  type LearnerProfile,
  type LearnerProfileForm,
  type ProfileType,
} from '@/model/learners/profiles'
import { pinyinOf } from '@/ui/lazy-pinyin'

export function nameOf(profile: LearnerProfile, revealed: boolean): string {
  return learnerProfileDisplayName(profile, pinyinOf, revealed, getAppLocale())
}

/** "本人" or "孩子". */
export function typeWordOf(type: ProfileType): string {
  return t(type === PROFILE_ADULT ? 'learner.adult' : 'learner.child')
}

/** "本人档案" or "孩子档案". */
export function typeLabelOf(type: ProfileType): string {
  return t(type === PROFILE_ADULT ? 'learner.adultProfile' : 'learner.childProfile')
}

export function markOf({ type, gender }: LearnerProfileForm): string {
  return type === PROFILE_ADULT ? '🧑' : gender === MALE ? '👦' : '👧'
}
