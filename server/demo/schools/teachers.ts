/*
 * Builds the teacher list of a school from compact plans. Each pair of texts is split into a
 * Chinese and an English field, names of portraits, voices and clips become media references, and
 * normalizeTeacherList has the last word on the result.
 */
import type { TeacherCertificateCode } from '@/model/faculty/teacher-certificates'
import { normalizeTeacherList, type TeacherProfile } from '@/model/faculty/teachers'
import type { Texts } from '../../core/problem'
import { clip, voice, type Clip, type Voice } from './pictures'
import { portrait, type Portrait } from './portraits'

interface TeacherPlan {
  readonly names: Texts
  /** Code of the country table. */
  readonly from: string
  readonly portrait?: Portrait
  readonly years: string
  /**
   * Readonly here, so teachers copies it into a new array for the profile.
   */
  readonly certificates?: readonly TeacherCertificateCode[]
  readonly specialty: Texts
  readonly achievements: Texts
  readonly slogan: Texts
  readonly voice?: Voice
  readonly video?: Clip
}

export function teachers(...plans: readonly TeacherPlan[]): TeacherProfile[] {
  // Portrait, certificates, voice and video may be left out: the && then passes undefined on to
  // the normalizer instead of calling a helper without a name.
  return normalizeTeacherList(
    plans.map(plan => ({
      name: plan.names[0],
      nameEn: plan.names[1],
      nationality: plan.from,
      avatar: plan.portrait && portrait(plan.portrait),
      teachingYears: plan.years,
      certificates: plan.certificates && [...plan.certificates],
      specialty: plan.specialty[0],
      specialtyEn: plan.specialty[1],
      achievements: plan.achievements[0],
      achievementsEn: plan.achievements[1],
      slogan: plan.slogan[0],
      sloganEn: plan.slogan[1],
      introAudio: plan.voice && voice(plan.voice),
      introVideo: plan.video && clip(plan.video),
    })),
  )
}
