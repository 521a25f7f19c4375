/*
 * Turns stored teachers into complete profiles, prepares them for saving and decides what a page
 * plays or shows. readTeacher accepts any value and fills every profile field, keeping extra ones.
 * normalizeTeacher runs it again, then completes the names, cuts texts and drops the extras, and
 * normalizeTeacherList does so for a whole list. The clip resolvers share one fallback rule, and
 * readTeacher relies on them to choose a media kind where none is stored.
 */
import { firstText, isRecord, toList, toRecord, toText } from '@/base/fields'
import { coerceMediaValueOrEmpty, type MediaValue } from '@/base/media-ref'
import { SAMPLE_PHOTO_HOST_SETTING } from '@/base/settings'
import type { AppLocale } from '@/locale/lookup'
import { pickByLocale } from '../text/bilingual'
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
  /**
   * A wish, not a promise: resolveTeacherIntroMedia plays the other kind when this one has no
   * clip.
   */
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

/**
 * Applies both when saving and when displaying, so changing it affects both.
 */
export const MAX_TEACHERS = 8

export function normalizeTeacherAvatar(value: unknown): MediaValue {
  const avatar = coerceMediaValueOrEmpty(value)
  // The setting is tested first because includes would find an empty one in every string and blank
  // every picture. A media value that is not a string is kept as it is.
  const isSample = SAMPLE_PHOTO_HOST_SETTING && typeof avatar === 'string' && avatar.includes(SAMPLE_PHOTO_HOST_SETTING)
  return isSample ? '' : avatar
}

/**
 * Gives '' for a missing list, an empty one and a tag without text.
 */
export function firstCaseTagText([tag]: TeacherProfile['caseTags'] = []): string {
  return tag?.text ?? ''
}

/** A stored teacher, whatever version wrote it. What an editor keeps beside the profile stays. */
export function readTeacher(value: unknown): TeacherProfile {
  const stored = toRecord(value)
  // A tag may be a record with a text or the bare text itself.
  const caseTags = toList(stored.caseTags).map(tag => ({
    icon: firstText(tag, 'icon'),
    text: toText(isRecord(tag) ? tag.text : tag),
  }))
  // Gathered beforehand, because the preferred kind below is worked out from these cleaned values.
  const clips = {
    introAudio: coerceMediaValueOrEmpty(stored.introAudio),
    introAudioBackup: coerceMediaValueOrEmpty(stored.introAudioBackup),
    audioActiveSlot: readSlot(stored.audioActiveSlot),
    introVideo: coerceMediaValueOrEmpty(stored.introVideo),
    introVideoBackup: coerceMediaValueOrEmpty(stored.introVideoBackup),
    videoActiveSlot: readSlot(stored.videoActiveSlot),
  }
  // The spread has to come first, so that the cleaned fields replace the stored ones of the same
  // name. Achievements are taken from their own field, else from the first case tag, else from
  // caseStudy.
  return {
    ...stored,
    name: toText(stored.name),
    nameEn: toText(stored.nameEn),
    nationality: toText(stored.nationality),
    avatar: normalizeTeacherAvatar(stored.avatar),
    ...clips,
    mediaPreferred: resolveTeacherMediaPreferred(stored.mediaPreferred, clips),
    teachingYears: normalizeDetailTeachingYears(stored.teachingYears),
    specialty: toText(stored.specialty),
    specialtyEn: toText(stored.specialtyEn),
    certificates: normalizeTeacherCertificates(stored.certificates),
    caseTags,
    achievements: toText(stored.achievements) || firstCaseTagText(caseTags) || toText(stored.caseStudy),
    slogan: toText(stored.slogan),
    achievementsEn: toText(stored.achievementsEn),
    sloganEn: toText(stored.sloganEn),
  }
}

/**
 * The comparison is strict: the string '2', like anything else but the number, gives slot 1.
 */
const readSlot = (slot: unknown): 1 | 2 => (slot === 2 ? 2 : 1)

/** The teachers as the editor saves them. Who has no name is left out. */
export function normalizeTeacherList(teachers: readonly Partial<TeacherProfile>[]): TeacherProfile[] {
  // Filtering before the cut keeps nameless entries from using up places: of twelve with two
  // nameless ones, eight are saved and not six.
  return teachers
    .filter(({ name, nameEn }) => toText(name) || toText(nameEn))
    .slice(0, MAX_TEACHERS)
    .map(normalizeTeacher)
}

/** Both names are filled, and texts are cut to what the editor takes. */
export function normalizeTeacher(teacher: Partial<TeacherProfile>): TeacherProfile {
  // Reading once more lets callers pass partial or raw teachers, and does no harm to one already
  // read.
  const own = readTeacher(teacher)
  // The trim follows the cut because the cut may end on a space. The next reading would drop that
  // space, and saving twice would then change the text.
  const achievements = clipTeacherAchievements(own.achievements).trim()
  // Fields are listed instead of spread, so that whatever readTeacher carried along beside the
  // profile is not saved. The case tags are rebuilt from the achievements, so the two cannot
  // disagree.
  return {
    name: own.name || own.nameEn,
    nameEn: own.nameEn || own.name,
    nationality: own.nationality,
    avatar: own.avatar,
    introAudio: own.introAudio,
    introAudioBackup: own.introAudioBackup,
    audioActiveSlot: own.audioActiveSlot,
    introVideo: own.introVideo,
    introVideoBackup: own.introVideoBackup,
    videoActiveSlot: own.videoActiveSlot,
    mediaPreferred: own.mediaPreferred,
    teachingYears: own.teachingYears,
    specialty: clipTeacherSpecialty(own.specialty, own.certificates),
    specialtyEn: own.specialtyEn,
    certificates: own.certificates,
    caseTags: achievements ? [{ icon: '🏆', text: achievements }] : [],
    achievements,
    slogan: own.slogan,
    achievementsEn: clipTeacherAchievementsEn(own.achievementsEn),
    sloganEn: own.sloganEn,
  }
}

export function teacherAchievementsText(
  { achievements = '', achievementsEn = '' }: Partial<TeacherProfile>,
  locale: AppLocale,
): string {
  return pickByLocale(achievements, achievementsEn, locale)
}

/**
 * The template type spells out introAudio, introAudioBackup, introVideo and introVideoBackup. All
 * are optional, so a caller may pass the clips of one kind only.
 */
type Clips = Partial<
  Pick<TeacherProfile, `intro${'Audio' | 'Video'}${'' | 'Backup'}` | 'audioActiveSlot' | 'videoActiveSlot'>
>

/** The clip of the active slot, else the other one. */
function activeClip(main: MediaValue = '', backup: MediaValue = '', activeSlot: 1 | 2 = 1): MediaValue | null {
  // An empty string counts as no clip on either side. Two empty slots end in null.
  return (activeSlot === 2 ? backup || main : main || backup) || null
}

export function resolveTeacherIntroAudio({ introAudio, introAudioBackup, audioActiveSlot }: Clips): MediaValue | null {
  return activeClip(introAudio, introAudioBackup, audioActiveSlot)
}

export function resolveTeacherIntroVideo({ introVideo, introVideoBackup, videoActiveSlot }: Clips): MediaValue | null {
  return activeClip(introVideo, introVideoBackup, videoActiveSlot)
}

/** The stored wish, else what there is. */
export function resolveTeacherMediaPreferred(stored: unknown, clips: Clips): TeacherMediaKind {
  const wish = toText(stored).toLowerCase()
  if (wish === 'video' || wish === 'audio') return wish
  // Video is chosen only when it is the sole kind there; both kinds or neither give audio.
  return resolveTeacherIntroVideo(clips) && !resolveTeacherIntroAudio(clips) ? 'video' : 'audio'
}

/** What a teacher's page plays: the preferred kind, else the other one. */
export function resolveTeacherIntroMedia(
  teacher: Clips & Pick<TeacherProfile, 'mediaPreferred'>,
): { kind: TeacherMediaKind; src: MediaValue } | { kind: null; src: null } {
  const audio = { kind: 'audio', src: resolveTeacherIntroAudio(teacher) } as const
  const video = { kind: 'video', src: resolveTeacherIntroVideo(teacher) } as const
  // The preferred kind is tried first. When neither has a clip, `audio` merely supplies an object
  // to destructure, and its src is null.
  const { kind, src } =
    (teacher.mediaPreferred === 'video' ? [video, audio] : [audio, video]).find(clip => clip.src) ?? audio
  // Kind and src are null together, so testing one of them is enough.
  return src ? { kind, src } : { kind: null, src: null }
}

export function hasTeacherEntries(teachers: readonly Pick<TeacherProfile, 'name'>[] = []): boolean {
  // Looks at `name` alone, which normalizeTeacher fills from the English name on saving.
  return teachers.some(({ name }) => name)
}

/** A light record leaves its teachers out and says only that there are some. */
export function shouldShowTeachersSection(
  showTeachers: boolean | undefined,
  teachers: readonly Pick<TeacherProfile, 'name'>[] | undefined,
  { hasTeachersContent }: { hasTeachersContent?: boolean } = {},
): boolean {
  // Undefined counts as switched on; only an explicit false hides the section.
  return showTeachers !== false && (hasTeacherEntries(teachers) || hasTeachersContent === true)
}
