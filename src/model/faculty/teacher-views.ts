/** Teachers as the page of a school shows them. */
import { toList } from '@/base/fields'
import type { MediaValue } from '@/base/media-ref'
import type { AppLocale } from '@/locale/lookup'
import { countryDisplayName } from '../countries/countries'
import { pickBilingualField } from '../text/bilingual'
import type { TeacherCertificateCode } from './teacher-certificates'
import { MAX_TEACHERS, normalizeTeacherList, resolveTeacherIntroMedia, teacherAchievementsText } from './teachers'
import { TEACHING_YEARS_OPTIONS, teachingYearsTextEn } from './teaching-years'

/** All texts are in the person's language. */
export interface TeacherView {
  idx: number
  avatar: MediaValue
  name: string
  nationality: string
  /** "5年", "5 Years Of Teaching EXP" */
  yearsBadge: string
  /** "5年教龄" */
  yearsLabel: string
  specialty: string
  achievements: string
  slogan: string
  /** Two at most. */
  certificates: TeacherCertificateCode[]
  intro: ReturnType<typeof resolveTeacherIntroMedia>
}

/** The named ones among the first eight. */
export function buildTeachersForDisplay(teachers: unknown, locale: AppLocale): TeacherView[] {
  const stored = toList(teachers).slice(0, MAX_TEACHERS)
  return stored
    .flatMap(entry => normalizeTeacherList([entry]).map(profile => ({ entry, profile })))
    .map(({ entry, profile }, idx) => ({
      idx,
      avatar: profile.avatar,
      name: pickBilingualField(profile, 'name', locale),
      nationality: profile.nationality && (countryDisplayName(profile.nationality, locale) || profile.nationality),
      ...yearsTexts(profile.teachingYears, locale),
      // From the entry as it is stored: a profile has these cut to the editor's limits.
      specialty: pickBilingualField(entry, 'specialty', locale),
      achievements: teacherAchievementsText(entry, locale),
      slogan: pickBilingualField(profile, 'slogan', locale),
      certificates: profile.certificates.slice(0, 2),
      intro: resolveTeacherIntroMedia(profile),
    }))
}

function yearsTexts(years: string, locale: AppLocale): Pick<TeacherView, 'yearsBadge' | 'yearsLabel'> {
  if (!years) return { yearsBadge: '', yearsLabel: '' }
  if (locale !== 'en') return { yearsBadge: years, yearsLabel: years.includes('教龄') ? years : `${years}教龄` }
  const yearsBadge = teachingYearsTextEn(TEACHING_YEARS_OPTIONS.indexOf(years) + 1) || years
  return { yearsBadge, yearsLabel: /exp|year|yr/i.test(yearsBadge) ? yearsBadge : `${yearsBadge} exp.` }
}
