/**
 * Schools and services as favourites, history, the wish list and chats keep them: copies that need no server to be
 * shown. They are stored and sent, so the names of their fields are fixed.
 */
import { atLeastZero, firstText, isRecord, toList, toNumber, toRecord, toText, type LooseRecord } from '@/base/fields'
import { coerceMediaValueOrEmpty, type MediaValue } from '@/base/media-ref'
import type { ContentType } from '@/model/favorites/calls'
import { resolveInstitutionCover } from '@/model/gallery/cover'
import type { HubItem } from '@/model/hub/hub-items'
import { buildHomeInstitutionCard, type InstitutionCard } from '@/model/institution/home/home-card'
import type { InstitutionRecord } from '@/model/institution/institution'
import { readTuitionFields } from '@/model/tuition/read-tuition'
import { formatFirstWeekTuition } from '@/model/tuition/tuition-fees'
import { resolveWeekPriceTable } from '@/model/tuition/tuition-table'
import { getInstitutionDetailCache } from '../institutions/detail-cache'
import { findHomeInstitution } from '../institutions/home-list'

export type ContentId = number | string

const CARD_TEXTS = [
  'nameZh',
  'name',
  'regionDisplay',
  'regionKey',
  'region',
  'ratingDisplay',
  'ratingNum',
  'reviewCountText',
  'classLine',
  'tuitionLabel',
  'tuitionAmount',
  'priceLine',
  'homeSlogan',
  'homeSloganEn',
] as const

/** What a card shows of it; `buildInstitutionCardFromRecord` turns it back into a card. */
export interface KeptCardFields extends Record<(typeof CARD_TEXTS)[number], string> {
  cover: MediaValue
  coverRef: MediaValue
  /** Missing when unknown. */
  reviewCount?: number
  classMinCount: number | null
  classMaxCount: number | null
  homeSloganTags: readonly unknown[]
  homeShowcaseClasses: readonly unknown[]
  homeCoverStyle: LooseRecord | null
  homeCoverImageStyle: LooseRecord | null
  homeCoverImageMode: string
  homeRecommended: boolean
  hasGalleryIntroVideo: boolean
  institutionCsEnabled: boolean
  operatingYears?: unknown
  operatingYearsNameParts: LooseRecord | null
  /** The whole card of a school. */
  card: Partial<InstitutionCard> | null
}

export interface ContentRecord extends KeptCardFields {
  type: ContentType
  id: ContentId
  title: string
  subtitle: string
  /** The section and the kind: "stay" and "share-room"; "english" and "institution" for a school. */
  module: string
  sub: string
  /** Milliseconds, 0 when it is none. */
  favoritedAt: number
  viewedAt: number
}

/** The same for 12 and "12". */
export function contentRecordKey(type: string, id: unknown): string {
  return `${type}:${toText(id)}`
}

const recordOrNull = (value: unknown): LooseRecord | null => (isRecord(value) ? value : null)

const firstMedia = (...values: unknown[]) => values.map(coerceMediaValueOrEmpty).find(Boolean) ?? ''

export function readKeptCardFields(input: unknown): KeptCardFields {
  const record = toRecord(input)
  const texts = CARD_TEXTS.map(name => [name, toText(record[name])])
  return {
    ...(Object.fromEntries(texts) as Record<(typeof CARD_TEXTS)[number], string>),
    cover: coerceMediaValueOrEmpty(record.cover),
    coverRef: coerceMediaValueOrEmpty(record.coverRef),
    ...((record.reviewCount ?? null) !== null && { reviewCount: atLeastZero(record.reviewCount) }),
    classMinCount: toNumber(record.classMinCount),
    classMaxCount: toNumber(record.classMaxCount),
    homeSloganTags: toList(record.homeSloganTags),
    homeShowcaseClasses: toList(record.homeShowcaseClasses),
    homeCoverStyle: recordOrNull(record.homeCoverStyle),
    homeCoverImageStyle: recordOrNull(record.homeCoverImageStyle),
    homeCoverImageMode: toText(record.homeCoverImageMode),
    homeRecommended: Boolean(record.homeRecommended),
    hasGalleryIntroVideo: record.hasGalleryIntroVideo === true,
    institutionCsEnabled: record.institutionCsEnabled === true,
    operatingYears: record.operatingYears,
    operatingYearsNameParts: recordOrNull(record.operatingYearsNameParts),
    card: recordOrNull(record.card),
  }
}

/** What a favourite or a view lacks itself comes from its card. */
function readFieldsOrCard(record: LooseRecord): KeptCardFields {
  const own = readKeptCardFields(record)
  const card = readKeptCardFields(record.card)
  return {
    ...own,
    cover: firstMedia(own.cover, record.cover_image, own.coverRef, card.coverRef, card.cover),
    coverRef: own.coverRef || card.coverRef,
    homeShowcaseClasses: (Array.isArray(record.homeShowcaseClasses) ? own : card).homeShowcaseClasses,
    homeCoverImageStyle: own.homeCoverImageStyle ?? card.homeCoverImageStyle,
    homeCoverImageMode: own.homeCoverImageMode || card.homeCoverImageMode,
    hasGalleryIntroVideo: own.hasGalleryIntroVideo || card.hasGalleryIntroVideo,
    institutionCsEnabled: own.institutionCsEnabled || card.institutionCsEnabled,
    operatingYears: own.operatingYears ?? card.operatingYears,
    operatingYearsNameParts: own.operatingYearsNameParts ?? card.operatingYearsNameParts,
  }
}

/** Null for what has no id. A school that comes without its cover gets the one that its page or the home list has shown. */
export function normalizeContentRecord(input: unknown): ContentRecord | null {
  const record = toRecord(input)
  if (!toText(record.id)) return null
  const id = record.id as ContentId
  const type = record.type === 'hub' ? 'hub' : 'institution'
  const fields = readFieldsOrCard(record)
  const cover = fields.cover || (type === 'institution' ? findKnownCover(id) : '')
  return {
    ...fields,
    type,
    id,
    title: firstText(record, 'title', 'nameZh') || (type === 'hub' ? '内容' : '语言机构'),
    subtitle: toText(record.subtitle),
    nameZh: firstText(record, 'nameZh', 'title'),
    cover,
    coverRef: fields.coverRef || (typeof cover === 'string' ? '' : cover),
    module: toText(record.module),
    sub: firstText(record, 'sub', 'sub_category'),
    favoritedAt: atLeastZero(record.favoritedAt),
    viewedAt: atLeastZero(record.viewedAt),
  }
}

export function normalizeContentRecords(records: unknown): ContentRecord[] {
  return toList(records)
    .map(normalizeContentRecord)
    .filter(record => record !== null)
}

/** The cover of a school that its page or the home list has shown. */
function findKnownCover(id: ContentId): MediaValue {
  const shown = getInstitutionDetailCache(id)?.inst
  const { coverRef, rawImg } = resolveInstitutionCover(shown)
  if (coverRef || rawImg) return coverRef ?? rawImg
  const listed = resolveInstitutionCover(findHomeInstitution(toNumber(id)))
  return listed.coverRef ?? listed.rawImg
}

export function institutionToContentRecord(institution: InstitutionRecord | null | undefined): ContentRecord | null {
  const card = buildHomeInstitutionCard(institution, 0, { locale: 'zh-Hans' })
  if (!institution || !card) return null
  const { id, address, operatingYears, homeSloganEn } = institution
  const prices = readTuitionFields(toRecord(institution))
  const region = toText(institution.region)
  const headline = card.tuitionLabel && card.tuitionAmount && `${card.tuitionLabel} ${card.tuitionAmount}`
  return normalizeContentRecord({
    ...card,
    card,
    type: 'institution',
    id,
    title: card.nameZh || card.name,
    subtitle: card.homeSlogan || region || address,
    homeSloganEn,
    region: region || card.regionKey,
    priceLine:
      headline ||
      formatFirstWeekTuition(resolveWeekPriceTable(prices), prices.tuition ?? '', prices.tuitionCurrency ?? 'RM'),
    operatingYears,
    module: 'english',
    sub: 'institution',
  })
}

export function hubItemToContentRecord(item: Partial<HubItem> | null | undefined): ContentRecord | null {
  return normalizeContentRecord({
    type: 'hub',
    id: item?.id,
    title: item?.title,
    name: item?.title_en,
    subtitle: firstText(item, 'subtitle', 'region'),
    region: item?.region,
    cover: coerceMediaValueOrEmpty(item?.cover_image) || toRecord(item).coverImage,
    sub: firstText(item, 'sub_category', 'sub'),
    module: item?.module,
  })
}
