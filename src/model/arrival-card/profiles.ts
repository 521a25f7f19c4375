/** A family's travelers as a phone keeps them, and how they are shown. */
import { atLeastZero, isRecord, toList, toRecord, toText, type LooseRecord } from '@/base/fields'
import { parsePhoneCodeValue } from '../countries/dial-codes'
import { isMdacArrivalPast, MDAC_FIELDS, normalizeProfileForm, type MdacField, type MdacForm } from './form'
import { isMdacPersonalComplete } from './form-checks'

/** When each field last got a value (ms). An emptied field keeps its time. */
export type FieldTimes = Partial<Record<MdacField, number>>

export interface TimedForm {
  form: MdacForm
  fieldUpdatedAt: FieldTimes
  updatedAt: number
}

export interface MdacProfile extends TimedForm {
  /** Also its key on the server. */
  id: string
  label: string
  /** Changed since the server last got it. */
  dirty: boolean
  /** The server has it. */
  cloud: boolean
  /** "invite" or "friend_prefill"; absent for those that the user has entered. */
  source?: string
  /** Until when a shared traveler is valid. */
  expiresAt: string | null
  /** Keys under which the server holds further copies of this person. They are deleted together. */
  formerIds?: string[]
}

export interface MdacProfileStore {
  /** Who was on the form page last. They may be in no list yet. */
  activeId: string | null
  /** A new card on the form page, until something is entered on it. */
  blank?: MdacProfile
  profiles: MdacProfile[]
  /** A card on the form page that is in no list yet. It joins `profiles` under the id that it has from the start. */
  begun?: MdacProfile
}

type Language = 'zh' | 'en'

export function readFieldTimes(value: unknown): FieldTimes {
  const times = MDAC_FIELDS.map(field => [field, atLeastZero(toRecord(value)[field])] as const)
  return Object.fromEntries(times.filter(([, time]) => time > 0))
}

function readProfile(entry: LooseRecord, index = 0): MdacProfile {
  const form = normalizeProfileForm(entry.form)
  return {
    id: toText(entry.id),
    label: resolveProfileLabel(form, index),
    form,
    fieldUpdatedAt: {
      ...readFieldTimes(entry.fieldUpdatedAt),
      ...readFieldTimes(toRecord(entry.form)._fieldUpdatedAt),
    },
    updatedAt: atLeastZero(entry.updatedAt),
    dirty: Boolean(entry.dirty),
    cloud: Boolean(entry.cloud),
    source: toText(entry.source) || undefined,
    expiresAt: toText(entry.expiresAt) || null,
    formerIds: toList(entry.formerIds).map(toText),
  }
}

export function readProfileStore(stored: unknown): MdacProfileStore {
  const { activeId, blank, profiles, begun } = toRecord(stored)
  return {
    activeId: toText(activeId) || null,
    profiles: toList(profiles).filter(isRecord).map(readProfile),
    ...(isRecord(begun) && { begun: readProfile(begun) }),
    ...(isRecord(blank) && { blank: readProfile(blank) }),
  }
}

export function getProfileById({ profiles }: MdacProfileStore, id: string | null): MdacProfile | null {
  return profiles.find(profile => profile.id === id) ?? null
}

/** In the list or only begun, also after a sync has given it another id. */
export function findCard({ profiles, begun }: MdacProfileStore, id: string | null): MdacProfile | undefined {
  const cards = begun ? [begun, ...profiles] : profiles
  return cards.find(card => card.id === id) ?? cards.find(({ formerIds }) => id && formerIds?.includes(id))
}

/** When the active one is gone, the first one takes its place. */
export function getActiveProfile(store: MdacProfileStore): MdacProfile | null {
  return getProfileById(store, store.activeId) ?? store.profiles[0] ?? null
}

// --- labels ------------------------------------------------------------------------------------------------------------

export function defaultTravelerLabel(index = 0, lang: Language = 'zh'): string {
  return `${lang === 'en' ? 'Traveller' : '入境人'} ${index + 1}`
}

export function resolveProfileLabel(form: MdacForm, index = 0, lang: Language = 'zh'): string {
  return form.name.trim() || defaultTravelerLabel(index, lang)
}

export function profileNameLines(form: MdacForm): { nameZh: string; nameEn: string } {
  const name = form.name.trim()
  const isChinese = /[\u4E00-\u9FFF]/.test(name)
  return {
    nameZh: form.nameZh.trim() || (isChinese ? name : ''),
    nameEn: (form.nameEn.trim() || (isChinese ? '' : name)).toUpperCase(),
  }
}

export function maskPassportNo(passportNo: string): string {
  const number = passportNo.trim().toUpperCase()
  return number && `${number.slice(0, 2)}****${number.length > 4 ? number.slice(-2) : ''}`
}

export function maskMobileDisplay(phoneCode: string, mobile: string): string {
  const digits = mobile.replace(/\D/g, '')
  const dial = parsePhoneCodeValue(phoneCode).dial || '86'
  return digits && `+${dial} ${digits.slice(0, 3)}****${digits.slice(digits.length > 7 ? -4 : 3)}`
}

const SUMMARY_WORDS = {
  zh: { passport: '护照', arrival: '抵达', nothing: '未填写' },
  en: { passport: 'Passport', arrival: 'Arrives', nothing: 'Not filled in' },
}

export function profileSummary(form: MdacForm, lang: Language = 'zh'): string {
  const words = SUMMARY_WORDS[lang]
  const passport = maskPassportNo(form.passportNo)
  const parts = [
    passport && `${words.passport} ${passport}`,
    maskMobileDisplay(form.phoneCode, form.mobile),
    form.arrivalDate && !isMdacArrivalPast(form) && `${words.arrival} ${form.arrivalDate}`,
  ]
  return parts.filter(Boolean).join(' · ') || words.nothing
}

/** The active traveler's personal part comes first. `form` is what the page shows of them, if that is newer. */
export function canAddAnotherMdacProfile(
  store: MdacProfileStore,
  form: MdacForm | null = null,
  lang: Language = 'zh',
): { ok: true } | { ok: false; label: string; message: string } {
  const active = getActiveProfile(store)
  if (!active) return { ok: true }
  const tested = form ?? active.form
  if (isMdacPersonalComplete(tested, { strictCn: tested.nationality === 'CHN' })) return { ok: true }
  const label = resolveProfileLabel(tested, store.profiles.indexOf(active), lang)
  const message =
    lang === 'en'
      ? `Please complete ${label}'s personal info first before adding another traveller`
      : `请先完整填写${label}的个人信息（护照识别下方）后再新增入境人`
  return { ok: false, label, message }
}
