/** What cards and lists read of an institution's record. */
import { toNumber, toRecord, toText } from '@/base/fields'
import { clamp, roundHalfUp } from '@/base/numbers'
import type { AppLocale } from '@/locale/lookup'
import { hasActiveGalleryVideo } from '../../gallery/gallery-video'
import type { InstitutionRecord } from '../institution'

/** Tags that older records carry for their video. The card has a mark of its own for it. */
const INTRO_VIDEO_TAG_LABELS: readonly string[] = ['机构视频', 'Institution video']

const MAX_TAGS = 6

/** A light record leaves its videos out and says only whether there is one. */
export function hasGalleryIntroVideo({
  galleryTagVideos = {},
  hasGalleryIntroVideo: isAnnounced = false,
}: Pick<InstitutionRecord, 'galleryTagVideos' | 'hasGalleryIntroVideo'>): boolean {
  const videos = Object.values(galleryTagVideos)
  return videos.length ? videos.some(hasActiveGalleryVideo) : isAnnounced
}

/** The tags of a card, no more than 6. */
export function stripIntroVideoTags(tags: readonly string[]): string[] {
  return tags.filter(tag => tag && !INTRO_VIDEO_TAG_LABELS.includes(tag)).slice(0, MAX_TAGS)
}

/** The digits of a text as one number: "RM 1,200" is 1200. Words count 0, and null stands for nothing at all. */
export function parseNumberFromText(value: unknown): number | null {
  if (value === null || value === undefined) return null
  return toNumber(Number(toText(value).replace(/[^\d.]/g, '')))
}

/** The first of these that is neither missing nor a blank text. */
export function firstPresentValue(...values: readonly unknown[]): unknown {
  return values.find(value => value !== null && value !== undefined && !(typeof value === 'string' && !value.trim()))
}

export function resolveCardRating(item: unknown): number | null {
  const { rating, displayRating, score, stars } = toRecord(item)
  const value = parseNumberFromText(firstPresentValue(rating, displayRating, score, stars))
  return value && clamp(value, 0, 5)
}

export interface InstitutionNames {
  name?: string
  nameZh?: string
}

/** The name that stands over the school's door, in both languages. */
export function institutionDisplayName({ name, nameZh }: InstitutionNames, unnamed = '语言机构'): string {
  return toText(name) || toText(nameZh) || unnamed
}

/** Small under the heading, for those who read Chinese: some lists go by the one name, some by the other. Else "". */
export function institutionSecondName({ name, nameZh }: InstitutionNames, heading: string, locale: AppLocale): string {
  if (locale === 'en') return ''
  return [nameZh, name].map(toText).find(text => text && text !== heading) ?? ''
}

/** The rating that staff have set: 0 to 5 with one decimal. */
export function normalizeContentRating(value: unknown, fallback = 4.8): number {
  const rating = value === null || value === '' ? 0 : toNumber(value)
  return rating === null ? fallback : clamp(roundHalfUp(rating, 1), 0, 5)
}

const INSTITUTION_STATUS_LABELS = {
  draft: '草稿',
  pending: '审核中',
  approved: '已上线',
  offline: '已下架',
  rejected: '已驳回',
  update_pending: '更新审核中',
  deleted: '已删除',
} as const

interface InstitutionStanding {
  status?: string
  hasPendingUpdate?: boolean
}

/** The status of an institution; one that is online may have changes that wait for a review. */
export function effectiveInstitutionStatus({ status, hasPendingUpdate }: InstitutionStanding): string {
  return status === 'approved' && hasPendingUpdate ? 'update_pending' : status || 'draft'
}

export function institutionStatusText(item: InstitutionStanding): string {
  const status = effectiveInstitutionStatus(item)
  return Object.entries(INSTITUTION_STATUS_LABELS).find(([key]) => key === status)?.[1] ?? status
}
