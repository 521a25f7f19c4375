/** A teacher while being edited: the saved fields, and beside them the clips that lie only on this phone. */
import { isPhoneFile, type MediaValue } from '@/base/media-ref'
import type { TeacherCertificateCode } from '@/model/faculty/teacher-certificates'
import {
  firstCaseTagText,
  normalizeTeacher,
  type TeacherMediaKind,
  type TeacherProfile,
} from '@/model/faculty/teachers'
import { hasHanCharacter } from '@/model/text/han'
import { clipTeacherAchievements, clipTeacherAchievementsEn, clipTeacherSpecialty } from '@/model/text/text-limits'
import type { BilingualText, Language } from '@/ui/editing/bilingual-text'
import { EMPTY_SLOT, type ClipSlot, type ClipSlots } from './clip-slots'

type Particulars = Pick<
  TeacherProfile,
  TeacherText | `${TeacherText}En` | 'nationality' | 'avatar' | 'teachingYears' | 'certificates' | 'mediaPreferred'
>

/** The texts that exist in both languages, by the name of the Chinese one. */
export type TeacherText = 'name' | 'specialty' | 'achievements' | 'slogan'

export interface TeacherEntry extends Particulars, Record<TeacherMediaKind, ClipSlots> {
  /** Finds the teacher again after a wait, during which the list may have changed. */
  key: number
  /** What was saved as the name in both languages; "" when there are two names, or none. */
  onlyName: string
}

/** Where a record keeps each kind of clip. The fields of slot 2 carry "Backup". */
const STORED_AS = {
  audio: { clip: 'introAudio', selected: 'audioActiveSlot' },
  video: { clip: 'introVideo', selected: 'videoActiveSlot' },
} as const

type Draft = `intro${'Audio' | 'Video'}Draft${'' | 'Backup'}`

/** A teacher of a record. Unsaved edits have the clips of this phone in it, too. */
type KeptTeacher = Partial<TeacherProfile & Record<Draft, MediaValue> & Record<`${Draft}Sec`, number>>

let lastKey = 0

export function toTeacherEntry(teacher: KeptTeacher): TeacherEntry {
  const { name = '', nameEn = '', avatar = '', certificates = [] } = teacher
  return {
    key: ++lastKey,
    onlyName: name === nameEn ? name : '',
    name,
    nameEn,
    nationality: teacher.nationality ?? '',
    avatar: unlessPhoneFile(avatar),
    teachingYears: teacher.teachingYears ?? '',
    certificates,
    specialty: clipTeacherSpecialty(teacher.specialty, certificates),
    specialtyEn: teacher.specialtyEn ?? '',
    achievements: clipTeacherAchievements(firstCaseTagText(teacher.caseTags) || teacher.achievements),
    achievementsEn: clipTeacherAchievementsEn(teacher.achievementsEn),
    slogan: teacher.slogan ?? '',
    sloganEn: teacher.sloganEn ?? '',
    mediaPreferred: teacher.mediaPreferred ?? 'audio',
    audio: slotsOf(teacher, 'audio'),
    video: slotsOf(teacher, 'video'),
  }
}

function slotsOf(teacher: KeptTeacher, kind: TeacherMediaKind): ClipSlots {
  const { clip, selected } = STORED_AS[kind]
  const slotOf = (backup: '' | 'Backup'): ClipSlot => ({
    ...EMPTY_SLOT,
    uploaded: unlessPhoneFile(teacher[`${clip}${backup}`] ?? ''),
    draft: teacher[`${clip}Draft${backup}`] ?? '',
    draftSec: teacher[`${clip}Draft${backup}Sec`] ?? 0,
  })
  return { 1: slotOf(''), 2: slotOf('Backup'), selected: teacher[selected] ?? 1 }
}

function unlessPhoneFile(value: MediaValue): MediaValue {
  return typeof value === 'string' && isPhoneFile(value) ? '' : value
}

function slotFields(slots: ClipSlots, kind: TeacherMediaKind) {
  const { clip, selected } = STORED_AS[kind]
  const write = ({ uploaded, draft, draftSec }: ClipSlot, backup: '' | 'Backup') => ({
    [clip + backup]: uploaded,
    [`${clip}Draft${backup}`]: draft,
    [`${clip}Draft${backup}Sec`]: draftSec,
  })
  return { ...write(slots[1], ''), ...write(slots[2], 'Backup'), [selected]: slots.selected }
}

/** What `toTeacherEntry` reads back, drafts included. For the server it goes through `normalizeTeacherList`. */
export function toTeacherRecord({ key: _key, onlyName: _onlyName, audio, video, ...particulars }: TeacherEntry) {
  const record = { ...particulars, ...slotFields(audio, 'audio'), ...slotFields(video, 'video') }
  return { ...record, ...normalizeTeacher(record) }
}

/**
 * For whoever sees the name in one language alone. A corrected single name is corrected in both; one in the other script
 * is the second name.
 */
export function withNameTyped(teacher: TeacherEntry, typed: BilingualText, language: Language): BilingualText {
  const { onlyName, name: nameZh, nameEn } = teacher
  const name = typed[language]
  const [before, other] = language === 'zh' ? [nameZh, nameEn] : [nameEn, nameZh]
  // Whoever changes the language while writing has both names by now.
  if (!onlyName || ![onlyName, before].includes(other)) return typed
  const isCorrection = name !== '' && hasHanCharacter(name) === hasHanCharacter(onlyName)
  return { zh: isCorrection ? name : onlyName, en: isCorrection ? name : onlyName, [language]: name }
}

/** A certificate takes room from the Chinese specialty, which is cut to what is left. */
export function withCertificateToggled(entry: TeacherEntry, code: TeacherCertificateCode): Partial<TeacherEntry> {
  const others = entry.certificates.filter(held => held !== code)
  const certificates = others.length < entry.certificates.length ? others : [...others, code]
  return { certificates, specialty: clipTeacherSpecialty(entry.specialty, certificates) }
}
