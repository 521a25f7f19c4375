import { toText, type LooseRecord } from '@/base/fields'
import { localText, t } from '@/locale/lookup'
import { normalizeBirthDate } from '@/model/learners/birth-date'
import { regionFromIdCardNo } from '@/model/learners/id-card-region'
import { DEFAULT_NATIONALITY, mergeIdCardOcrIntoProfile } from '@/model/learners/identity'
import { validateLearnerName } from '@/model/learners/names'
import { PROFILE_CHILD, type LearnerProfile, type LearnerProfileForm } from '@/model/learners/profiles'

/** What to say about the first thing that keeps a form from being saved; "" when there is none. */
export function checkProfileForm(form: LearnerProfileForm): string {
  const name = validateLearnerName(form)
  if (!name.ok) return localText([name.message, 'Enter an English name, or a Chinese one of 2 to 4 characters'])
  if (!form.birthDate) return t('learner.selectBirthDate')
  if (form.type === PROFILE_CHILD && !form.relation.trim()) return t('learner.selectRelation')
  if (!form.gender) return t('learner.selectGender')
  return form.nationality ? '' : t('learner.selectNationality')
}

/** Whether the account's own profile is the one that was sent as this form. */
export function isSameLearner(profile: LearnerProfile, sent: LearnerProfileForm): boolean {
  const isSame = (name: 'type' | 'nameZh' | 'nameEn' | 'birthDate') => profile[name] === sent[name].trim()
  return !profile.readOnly && isSame('type') && isSame('nameZh') && isSame('nameEn') && isSame('birthDate')
}

/** The form with what was read from the photo of an ID card. */
export function fillFromIdCard(form: LearnerProfileForm, card: LooseRecord): LearnerProfileForm {
  const merged = mergeIdCardOcrIntoProfile(form, {
    nameZh: toText(card.nameZh),
    idCardNo: toText(card.idCardNo),
    gender: toText(card.gender),
    birthDate: normalizeBirthDate(card.birthDate),
    nationality: toText(card.nationality),
  })
  const province = regionFromIdCardNo(merged.idCardNo)
  return {
    ...merged,
    nationality: merged.nationality || DEFAULT_NATIONALITY,
    // The number gives only the province, so a city that was chosen within it stays.
    region: merged.region.startsWith(province) ? merged.region : province,
  }
}
