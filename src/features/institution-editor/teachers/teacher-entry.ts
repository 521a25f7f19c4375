/** A teacher while being edited: the saved fields, and beside them the clips that lie only on this phone. */
import { toNumber, toRecord, toText } from '@/base/fields'
import { coerceMediaValueOrEmpty, isPhoneFile, type MediaValue } from '@/base/media-ref'
import { normalizeTeacherCertificates, type TeacherCertificateCode } from '@/model/faculty/teacher-certificates'
import {
  firstCaseTagText,
  normalizeTeacher,
  normalizeTeacherAvatar,
  resolveTeacherMediaPreferred,
  type TeacherMediaKind,
  type TeacherProfile,
} from '@/model/faculty/teachers'
import { normalizeDetailTeachingYears } from '@/model/faculty/teaching-years'
import { clipTeacherAchievements, clipTeacherAchievementsEn, clipTeacherSpecialty } from '@/model/text/text-limits'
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
}

/** Where a record keeps each kind of clip. The fields of slot 2 carry "Backup". */
const STORED_AS = {
  audio: { clip: 'introAudio', selected: 'audioActiveSlot' },
  video: { clip: 'introVideo', selected: 'videoActiveSlot' },
} as const

let lastKey = 0

export function toTeacherEntry(teacher: unknown): TeacherEntry {
  const stored = toRecord(teacher)
  const certificates = normalizeTeacherCertificates(stored.certificates)
  return {
    key: ++lastKey,
    name: toText(stored.name),
    nameEn: toText(stored.nameEn),
    nationality: toText(stored.nationality),
    avatar: unlessPhoneFile(normalizeTeacherAvatar(stored.avatar)),
    teachingYears: normalizeDetailTeachingYears(stored.teachingYears),
    certificates,
    specialty: clipTeacherSpecialty(stored.specialty, certificates),
    specialtyEn: toText(stored.specialtyEn),
    achievements: clipTeacherAchievements(
      firstCaseTagText(stored.caseTags) || toText(stored.achievements) || toText(stored.caseStudy),
    ),
    achievementsEn: clipTeacherAchievementsEn(stored.achievementsEn),
    slogan: toText(stored.slogan),
    sloganEn: toText(stored.sloganEn),
    mediaPreferred: resolveTeacherMediaPreferred(stored.mediaPreferred, stored),
    audio: readSlots(stored, 'audio'),
    video: readSlots(stored, 'video'),
  }
}

function readSlots(stored: Record<string, unknown>, kind: TeacherMediaKind): ClipSlots {
  const { clip, selected } = STORED_AS[kind]
  const read = (backup: '' | 'Backup'): ClipSlot => ({
    ...EMPTY_SLOT,
    uploaded: unlessPhoneFile(coerceMediaValueOrEmpty(stored[clip + backup])),
    draft: coerceMediaValueOrEmpty(stored[`${clip}Draft${backup}`]),
    draftSec: toNumber(stored[`${clip}Draft${backup}Sec`]) ?? 0,
  })
  return { 1: read(''), 2: read('Backup'), selected: stored[selected] === 2 ? 2 : 1 }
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
export function toTeacherRecord({ key: _key, audio, video, ...particulars }: TeacherEntry) {
  const record = { ...particulars, ...slotFields(audio, 'audio'), ...slotFields(video, 'video') }
  return { ...record, ...normalizeTeacher(record) }
}

/** A certificate takes room from the Chinese specialty, which is cut to what is left. */
export function withCertificateToggled(entry: TeacherEntry, code: TeacherCertificateCode): Partial<TeacherEntry> {
  const others = entry.certificates.filter(held => held !== code)
  const certificates = others.length < entry.certificates.length ? others : [...others, code]
  return { certificates, specialty: clipTeacherSpecialty(entry.specialty, certificates) }
}
