import { firstText, isRecord, toList, toRecord, toText } from '@/base/fields'
import { coerceMediaValueOrEmpty, type MediaValue } from '@/base/media-ref'
import { SAMPLE_PHOTO_HOST_SETTING } from '@/base/settings'
import { pickBilingualField } from '../text/bilingual'
import { clipTeacherAchievements, clipTeacherAchievementsEn, clipTeacherSpecialty } from '../text/text-limits'
import { normalizeTeacherCertificates, type TeacherCertificateCode } from './teacher-certificates'
import { normalizeDetailTeachingYears } from './teaching-years'

export type TeacherMediaKind = 'audio' | 'video'

/** A teacher as an institution saves them. */
export interface TeacherProfile {
  name: string
  nameEn: string
  /** A code or a name of the country table. */
  nationality: string
  avatar: MediaValue
  introAudio: MediaValue
  introAudioBackup: MediaValue
  /** 2: the backup is the one to play. */
  audioActiveSlot: 1 | 2
  introVideo: MediaValue
  introVideoBackup: MediaValue
  videoActiveSlot: 1 | 2
  mediaPreferred: TeacherMediaKind
  /** "3年", "20+" */
  teachingYears: string
  specialty: string
  specialtyEn: string
  certificates: TeacherCertificateCode[]
  /** The achievements once more, in the form that older versions show. */
  caseTags: { icon: string; text: string }[]
  achievements: string
  slogan: string
  achievementsEn: string
  sloganEn: string
}

export const MAX_TEACHERS = 8

export function normalizeTeacherAvatar(value: unknown): MediaValue {
  const avatar = coerceMediaValueOrEmpty(value)
  const isSample = SAMPLE_PHOTO_HOST_SETTING && typeof avatar === 'string' && avatar.includes(SAMPLE_PHOTO_HOST_SETTING)
  return isSample ? '' : avatar
}

export function firstCaseTagText(caseTags: unknown): string {
  const tag = toList(caseTags)[0]
  return toText(isRecord(tag) ? tag.text : tag)
}

export function normalizeTeacherList(teachers: unknown): TeacherProfile[] {
  return toList(teachers)
    .filter(teacher => firstText(teacher, 'name', 'nameEn'))
    .slice(0, MAX_TEACHERS)
    .map(normalizeTeacher)
}

export function normalizeTeacher(teacher: unknown): TeacherProfile {
  const stored = toRecord(teacher)
  const certificates = normalizeTeacherCertificates(stored.certificates)
  const achievements = clipTeacherAchievements(ownAchievements(stored)).trim()
  const profile: TeacherProfile = {
    name: firstText(stored, 'name', 'nameEn'),
    nameEn: firstText(stored, 'nameEn', 'name'),
    nationality: toText(stored.nationality),
    avatar: normalizeTeacherAvatar(stored.avatar),
    introAudio: coerceMediaValueOrEmpty(stored.introAudio),
    introAudioBackup: coerceMediaValueOrEmpty(stored.introAudioBackup),
    audioActiveSlot: stored.audioActiveSlot === 2 ? 2 : 1,
    introVideo: coerceMediaValueOrEmpty(stored.introVideo),
    introVideoBackup: coerceMediaValueOrEmpty(stored.introVideoBackup),
    videoActiveSlot: stored.videoActiveSlot === 2 ? 2 : 1,
    mediaPreferred: 'audio',
    teachingYears: normalizeDetailTeachingYears(stored.teachingYears),
    specialty: clipTeacherSpecialty(stored.specialty, certificates),
    specialtyEn: toText(stored.specialtyEn),
    certificates,
    caseTags: achievements ? [{ icon: '🏆', text: achievements }] : [],
    achievements,
    slogan: toText(stored.slogan),
    achievementsEn: clipTeacherAchievementsEn(stored.achievementsEn),
    sloganEn: toText(stored.sloganEn),
  }
  return { ...profile, mediaPreferred: resolveTeacherMediaPreferred(stored.mediaPreferred, profile) }
}

function ownAchievements(teacher: unknown): string {
  const { achievements, caseTags, caseStudy } = toRecord(teacher)
  return toText(achievements) || firstCaseTagText(caseTags) || toText(caseStudy)
}

export function teacherAchievementsText(teacher: unknown, locale?: unknown): string {
  return pickBilingualField(teacher, 'achievements', locale) || ownAchievements(teacher)
}

/** The clip of the active slot, else the other one. */
function activeClip(teacher: unknown, field: 'introAudio' | 'introVideo', slotField: string): MediaValue | null {
  const stored = toRecord(teacher)
  const main = coerceMediaValueOrEmpty(stored[field])
  const backup = coerceMediaValueOrEmpty(stored[`${field}Backup`])
  return (stored[slotField] === 2 ? backup || main : main || backup) || null
}

export function resolveTeacherIntroAudio(teacher: unknown): MediaValue | null {
  return activeClip(teacher, 'introAudio', 'audioActiveSlot')
}

function resolveTeacherIntroVideo(teacher: unknown): MediaValue | null {
  return activeClip(teacher, 'introVideo', 'videoActiveSlot')
}

/** The stored wish, else what there is. */
export function resolveTeacherMediaPreferred(stored: unknown, teacher: unknown): TeacherMediaKind {
  const wish = toText(stored).toLowerCase()
  if (wish === 'video' || wish === 'audio') return wish
  return resolveTeacherIntroVideo(teacher) && !resolveTeacherIntroAudio(teacher) ? 'video' : 'audio'
}

/** What a teacher's page plays: the preferred kind, else the other one. */
export function resolveTeacherIntroMedia(
  teacher: unknown,
): { kind: TeacherMediaKind; src: MediaValue } | { kind: null; src: null } {
  const audio = { kind: 'audio', src: resolveTeacherIntroAudio(teacher) } as const
  const video = { kind: 'video', src: resolveTeacherIntroVideo(teacher) } as const
  const preferred = resolveTeacherMediaPreferred(toRecord(teacher).mediaPreferred, teacher)
  const { kind, src } = (preferred === 'video' ? [video, audio] : [audio, video]).find(clip => clip.src) ?? audio
  return src ? { kind, src } : { kind: null, src: null }
}

export function hasTeacherEntries(teachers: unknown): boolean {
  return toList(teachers).some(teacher => firstText(teacher, 'name'))
}

/** A light record leaves its teachers out and says only that there are some. */
export function shouldShowTeachersSection(
  showTeachers: unknown,
  teachers: unknown,
  { hasTeachersContent }: { hasTeachersContent?: unknown } = {},
): boolean {
  return showTeachers !== false && (hasTeacherEntries(teachers) || hasTeachersContent === true)
}
