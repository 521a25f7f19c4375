/** Reviews of institutions and hub items, as all lists show them. The server names their fields in two ways. */
import {
  firstPresent,
  firstText,
  isRecord,
  scalarTextOrEmpty,
  toFlag,
  toList,
  toNumber,
  toText,
  type LooseRecord,
} from '@/base/fields'
import { coerceMediaValueOrEmpty, isPhoneFile, isWebUrl, type MediaRef, type MediaValue } from '@/base/media-ref'
import { buildRatingStarString } from './ratings'
import { reviewRejectReasonLabel } from './reject-reasons'

/** How far the translation of a text is. The server may send a state that is not known here. */
export type TranslationStatus =
  'pending' | 'ready' | 'failed' | 'skipped' | 'manual' | 'pending_human' | 'quota_paused' | (string & {})

interface TranslatedContent {
  contentLang: string
  contentTranslated: string
  translationStatus: TranslationStatus
  translationProvider: string
  /** A person has corrected the translation, so it is not made anew. */
  translationLocked: boolean
  translationError: string
}

/** What the author added later. It has more fields, as the server sent them. */
export interface ReviewFollowup extends TranslatedContent {
  id?: number | string
  content?: string
  auditStatus?: string
  /** "2025年3月4日 09:05" */
  createdAt: string
}

export interface ReviewRecord extends TranslatedContent {
  id: number | string
  userUid?: number | string
  /** An anonymous author has no name, phone and picture here. */
  nickname: string
  phone: string
  userPhone: string
  avatar: MediaValue
  isAnonymous: boolean
  rating: number
  /** Set when the stars don't count and aren't shown. */
  ratingInAvg?: false
  /** "★★★★⯨" */
  starsDisplay: string
  content: string
  translationAttempts: number
  images: MediaValue[]
  videos: MediaValue[]
  audioUrl: MediaValue
  audioDurationSec: number

  /** "visible", or "pending" while it waits for a moderator */
  status: string
  auditStatus: 'pending' | 'approved' | 'rejected' | (string & {})
  rejectReasonCode: number | null
  /** Typed by the moderator. */
  rejectReasonCustom: string
  rejectReasonLabel: string
  /** How often the author sent it again after a rejection, and whether that has ended. */
  userResubmitCount: number
  permanentRejected: boolean
  userEditedAfterApprove: boolean
  /** Its weight in the rating, when a moderator has set one. */
  adminWeight: number | null
  platformOrderVerified: boolean
  /** By a student of the institution. */
  isStudentReview: boolean

  /** The institution's answer, and a change of it that waits for a moderator ("clear" removes the answer). */
  merchantReply: string
  merchantRepliedAt: string
  merchantReplyPending: string
  merchantReplyPendingAction: string
  merchantReplyAuditStatus: string
  merchantReplyPendingAt: string
  merchantReplyLang: string
  merchantReplyTranslated: string
  merchantReplyTranslationStatus: TranslationStatus | ''
  merchantReplyTranslationProvider: string
  merchantReplyTranslationLocked: boolean
  merchantReplyTranslationError: string
  merchantReplyTranslationAttempts: number
  merchantReplyTranslatedAt: string

  /** "2025年3月4日 09:05" */
  createdAt: string
  updatedAt: string
  followups: ReviewFollowup[]
  followupOpen: boolean
  followupDaysLeft: number
}

/** "2025年3月4日 09:05". A written date keeps its clock time, whatever zone it names. */
export function formatReviewDateText(value: unknown): string {
  const text = scalarTextOrEmpty(value)
  if (/^\d{4}年\d{1,2}月\d{1,2}日/.test(text)) return text
  const written = /^(\d{4})-(\d{1,2})-(\d{1,2})(?:[ T](\d{1,2}):(\d{2}))?/.exec(text)
  if (written) return writeDate(written.slice(1))
  const date = value instanceof Date ? value : new Date(typeof value === 'number' ? value : text)
  if (Number.isNaN(date.getTime())) return text
  return writeDate([date.getFullYear(), date.getMonth() + 1, date.getDate(), date.getHours(), date.getMinutes()])
}

function writeDate([year, month, day, hours, minutes]: readonly (string | number | undefined)[]): string {
  const date = `${year}年${Number(month)}月${Number(day)}日`
  return hours === undefined ? date : `${date} ${[hours, minutes].map(part => String(part).padStart(2, '0')).join(':')}`
}

/** An address or a path; everything else is the key of an object in the media store. */
function readMedia(value: unknown): MediaValue {
  const text = isRecord(value) ? firstText(value, 'url', 'src', 'key') : scalarTextOrEmpty(value)
  return !text || isWebUrl(text) || isPhoneFile(text) || text.startsWith('/') ? text : { key: text, updatedAt: 0 }
}

const readMediaList = (list: unknown) => toList(list).map(readMedia).filter(Boolean)

type Field = keyof ReviewRecord

/** The same field as `merchantReply` and as `merchant_reply`. */
function bothNames(name: Field): [string, string] {
  return [name, name.replace(/[A-Z]/g, letter => `_${letter.toLowerCase()}`)]
}

const textOf = (raw: LooseRecord, name: Field) => firstText(raw, ...bothNames(name))
const dateOf = (raw: LooseRecord, name: Field) =>
  formatReviewDateText(
    bothNames(name)
      .map(key => raw[key])
      .find(value => (value ?? '') !== ''),
  )
const flagOf = (raw: LooseRecord, name: Field) => toFlag(firstPresent(raw, ...bothNames(name))) ?? false
const numberOf = (raw: LooseRecord, name: Field) => {
  const [camelCase, snakeCase] = bothNames(name)
  return toNumber(raw[camelCase]) ?? toNumber(raw[snakeCase])
}
const countOf = (raw: LooseRecord, name: Field) => numberOf(raw, name) ?? 0

/** A text with the blanks and line breaks that its author gave it. */
function originalTextOf(raw: LooseRecord, name: Field): string {
  const value = firstPresent(raw, ...bothNames(name))
  return typeof value === 'string' ? value : toText(value)
}

function readTranslation(raw: LooseRecord): TranslatedContent {
  return {
    contentLang: textOf(raw, 'contentLang'),
    contentTranslated: originalTextOf(raw, 'contentTranslated'),
    translationStatus: textOf(raw, 'translationStatus') || 'pending',
    translationProvider: textOf(raw, 'translationProvider'),
    translationLocked: flagOf(raw, 'translationLocked'),
    translationError: textOf(raw, 'translationError'),
  }
}

function readAuthor(raw: LooseRecord): Pick<ReviewRecord, 'nickname' | 'phone' | 'userPhone' | 'avatar'> {
  const uid = numberOf(raw, 'userUid') ?? 0
  const phone = firstText(raw, 'phone', 'userPhone', 'user_phone')
  return {
    nickname: firstText(raw, 'nickname', 'nickName', 'user_nick') || `用户${uid > 0 ? uid : ''}`,
    phone,
    userPhone: phone,
    avatar: coerceMediaValueOrEmpty(raw.avatar),
  }
}

const ANONYMOUS = { nickname: '匿名用户', phone: '', userPhone: '', avatar: '' }

export function normalizeReviewRecord(value: unknown): ReviewRecord | null {
  if (!isRecord(value)) return null
  const raw: Partial<Record<Field, unknown>> = value
  const isAnonymous = raw.isAnonymous === true || value.is_anonymous === true
  const rating = toNumber(raw.rating) ?? 5
  const rejectReasonCode = toNumber(raw.rejectReasonCode)
  const rejectReasonCustom = toText(raw.rejectReasonCustom)
  const audio = firstPresent(raw, ...bothNames('audioUrl'))
  return {
    id: raw.id as ReviewRecord['id'],
    userUid: firstPresent(raw, ...bothNames('userUid')) as ReviewRecord['userUid'],
    isAnonymous,
    ...(isAnonymous ? ANONYMOUS : readAuthor(raw)),
    rating,
    ...(raw.ratingInAvg === false && { ratingInAvg: false }),
    starsDisplay: buildRatingStarString(rating),
    content: originalTextOf(raw, 'content'),
    ...readTranslation(raw),
    translationAttempts: toNumber(raw.translationAttempts) || toNumber(value.translation_attempts) || 0,
    images: readMediaList(raw.images),
    videos: readMediaList(raw.videos),
    audioUrl: isRecord(audio) ? (audio as object as MediaRef) : readMedia(audio),
    audioDurationSec: countOf(raw, 'audioDurationSec'),
    status: toText(raw.status) || 'visible',
    auditStatus: toText(raw.auditStatus) || 'approved',
    rejectReasonCode,
    rejectReasonCustom,
    rejectReasonLabel: toText(raw.rejectReasonLabel) || reviewRejectReasonLabel(rejectReasonCode, rejectReasonCustom),
    userResubmitCount: countOf(raw, 'userResubmitCount'),
    permanentRejected: flagOf(raw, 'permanentRejected'),
    userEditedAfterApprove: flagOf(raw, 'userEditedAfterApprove'),
    adminWeight: numberOf(raw, 'adminWeight'),
    platformOrderVerified: flagOf(raw, 'platformOrderVerified'),
    isStudentReview: flagOf(raw, 'isStudentReview'),
    merchantReply: textOf(raw, 'merchantReply'),
    merchantRepliedAt: dateOf(raw, 'merchantRepliedAt'),
    merchantReplyPending: textOf(raw, 'merchantReplyPending'),
    merchantReplyPendingAction: textOf(raw, 'merchantReplyPendingAction'),
    merchantReplyAuditStatus: textOf(raw, 'merchantReplyAuditStatus'),
    merchantReplyPendingAt: dateOf(raw, 'merchantReplyPendingAt'),
    merchantReplyLang: textOf(raw, 'merchantReplyLang'),
    merchantReplyTranslated: textOf(raw, 'merchantReplyTranslated'),
    merchantReplyTranslationStatus: textOf(raw, 'merchantReplyTranslationStatus'),
    merchantReplyTranslationProvider: textOf(raw, 'merchantReplyTranslationProvider'),
    merchantReplyTranslationLocked: flagOf(raw, 'merchantReplyTranslationLocked'),
    merchantReplyTranslationError: textOf(raw, 'merchantReplyTranslationError'),
    merchantReplyTranslationAttempts: countOf(raw, 'merchantReplyTranslationAttempts'),
    merchantReplyTranslatedAt: dateOf(raw, 'merchantReplyTranslatedAt'),
    createdAt: dateOf(raw, 'createdAt'),
    updatedAt: dateOf(raw, 'updatedAt'),
    followups: toList(raw.followups).filter(isRecord).map(normalizeFollowup),
    followupOpen: raw.followupOpen !== false,
    followupDaysLeft: countOf(raw, 'followupDaysLeft'),
  }
}

function normalizeFollowup(raw: LooseRecord): ReviewFollowup {
  return { ...raw, ...readTranslation(raw), createdAt: dateOf(raw, 'createdAt') }
}
