/** Teachers as the page of a school shows them. */
import type { MediaValue } from '@/base/media-ref'
import type { AppLocale } from '@/locale/lookup'
import { countryDisplayName } from '../countries/countries'
import { pickByLocale } from '../text/bilingual'
import type { TeacherCertificateCode } from './teacher-certificates'
import { MAX_TEACHERS, resolveTeacherIntroMedia, teacherAchievementsText, type TeacherProfile } from './teachers'
import { TEACHING_YEARS_OPTIONS, teachingYearsTextEn } from './teaching-years'

/** All texts are in the person's language. */
export interface TeacherView {
  /**
   * The position among the teachers shown, not in the stored list: where the third one is
   * nameless, the fourth gets 2.
   */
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
  /**
   * Its kind and src are both null for a teacher without clips.
   */
  intro: ReturnType<typeof resolveTeacherIntroMedia>
}

/** The named ones among the first eight. */
export function buildTeachersForDisplay(teachers: readonly TeacherProfile[] = [], locale: AppLocale): TeacherView[] {
  // The cut comes before the filter, so a nameless teacher among the first eight uses up a place
  // that the ninth does not fill. normalizeTeacherList works the other way round.
  return teachers
    .slice(0, MAX_TEACHERS)
    .filter(({ name, nameEn }) => name || nameEn)
    .map((teacher, idx) => ({
      idx,
      avatar: teacher.avatar,
      name: pickByLocale(teacher.name, teacher.nameEn, locale),
      nationality: teacher.nationality && (countryDisplayName(teacher.nationality, locale) || teacher.nationality),
      ...yearsTexts(teacher.teachingYears, locale),
      specialty: pickByLocale(teacher.specialty, teacher.specialtyEn, locale),
      achievements: teacherAchievementsText(teacher, locale),
      slogan: pickByLocale(teacher.slogan, teacher.sloganEn, locale),
      certificates: teacher.certificates.slice(0, 2),
      intro: resolveTeacherIntroMedia(teacher),
    }))
}

function yearsTexts(years: string, locale: AppLocale): Pick<TeacherView, 'yearsBadge' | 'yearsLabel'> {
  // Without this, the label of an empty value would be the bare suffix.
  if (!years) return { yearsBadge: '', yearsLabel: '' }
  if (locale !== 'en') return { yearsBadge: years, yearsLabel: years.includes('教龄') ? years : `${years}教龄` }
  // Text that is no option has index -1, hence count 0 and an empty result, so the text itself is
  // used. "20+" sits at index 20 and gives 21.
  const yearsBadge = teachingYearsTextEn(TEACHING_YEARS_OPTIONS.indexOf(years) + 1) || years
  // "Senior" mentions no years and becomes "Senior exp.", while "20+ years of teaching EXP" stays.
  return { yearsBadge, yearsLabel: /exp|year|yr/i.test(yearsBadge) ? yearsBadge : `${yearsBadge} exp.` }
}
