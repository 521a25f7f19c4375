/** The table of a comparison: its rows, the crowns on the best values, and the verdict that follows from them. */
import { firstText, toText } from '@/base/fields'
import { getAppLocale, localText, t, type MessageKey } from '@/locale/lookup'
import { resolveBilingualOptionLabel } from '@/model/institution/options'
import { LEGACY_WEEK_PERIOD_LABELS } from '@/model/tuition/tuition-periods'
import { tuitionPeriodName } from '@/records/enrollment/enrollment-texts'
import { recordSubLabel } from '@/records/favorites/record-categories'
import { getCachedInstitutionAppOptions } from '@/records/institutions/app-options'
import type { ColumnPrice, CompareColumn, HubColumn, InstitutionColumn } from './compare-columns'

interface CompareRow {
  label: string
  /** One for each column. */
  cells: { display: string; isBest: boolean }[]
  /** What the tuition of this row pays for. */
  weeks?: number
}

export interface CompareSection {
  title: string
  rows: CompareRow[]
}

export interface CompareView {
  pageTitle: string
  sections: CompareSection[]
  tagSection: { title: string; lists: (readonly string[])[] }
  verdict: string
}

const UNKNOWN = '—'

/** The first column decides whether schools or services are compared. Null without columns. */
export function buildCompareView(columns: readonly CompareColumn[]): CompareView | null {
  const [first] = columns
  if (!first) return null
  const { sections, tagSection } =
    first.type === 'institution'
      ? compareSchools(columns.filter(column => column.type === 'institution'))
      : compareServices(columns.filter(column => column.type === 'hub'))
  return {
    pageTitle: t('comparePage.title', { kind: recordSubLabel(first.record), n: columns.length }),
    sections: sections
      .map(({ title, rows }) => ({ title, rows: rows.filter(isKnownOfAny) }))
      .filter(({ rows }) => rows.length > 0),
    tagSection,
    verdict: buildCompareVerdict(columns, sections),
  }
}

export function isCompareRowAllSame({ cells }: CompareRow): boolean {
  return cells.length > 1 && cells.every(({ display }) => display === cells[0]!.display)
}

const isKnownOfAny = ({ cells }: CompareRow) => cells.some(({ display }) => display !== UNKNOWN)

interface SchoolRow {
  label: MessageKey
  textOf: (column: InstitutionColumn) => string
  /** For rows in which one school can be the best. */
  amountOf?: (column: InstitutionColumn) => number | null
  /** By default the highest value. */
  best?: typeof Math.max
}

const counted = (key: MessageKey, n: number | null) => (n === null ? '' : t(key, { n }))

const OVERVIEW: readonly SchoolRow[] = [
  { label: 'comparePage.schoolName', textOf: each => each.title },
  { label: 'comparePage.rating', textOf: each => each.ratingText, amountOf: each => each.rating },
  { label: 'comparePage.reviews', textOf: each => each.reviewCountText, amountOf: each => each.reviewCount },
  {
    label: 'comparePage.teachers',
    textOf: each => counted('comparePage.teacherCount', each.teacherCount),
    amountOf: each => each.teacherCount,
  },
  {
    label: 'comparePage.materials',
    textOf: each => counted('comparePage.materialCount', each.materialCount),
    amountOf: each => each.materialCount,
  },
]
const CLASSES: readonly SchoolRow[] = [
  { label: 'comparePage.classSize', textOf: each => each.classLine, amountOf: each => each.classMax, best: Math.min },
  { label: 'comparePage.classAge', textOf: each => each.classAgeProfile },
]
/** What the family has chosen on the wish list. */
const ENROLLMENT: readonly SchoolRow[] = [
  { label: 'comparePage.enrollClass', textOf: ({ record }) => toText(record.classLabel) },
  { label: 'comparePage.enrollTuition', textOf: ({ record }) => tuitionPeriodName(toText(record.tuitionPeriod)) },
  { label: 'comparePage.enrollPrice', textOf: each => each.payable.replace(':', ' ') },
]
const INFO: readonly SchoolRow[] = [
  { label: 'comparePage.schoolRegion', textOf: each => each.region },
  { label: 'comparePage.operatingYears', textOf: each => each.operatingYears },
  { label: 'comparePage.classType', textOf: each => each.classType },
  { label: 'comparePage.certificates', textOf: each => joinNames(each.certTags) },
  { label: 'comparePage.hours', textOf: each => each.businessHours },
  { label: 'comparePage.slogan', textOf: each => each.homeSlogan },
  { label: 'comparePage.schoolIntro', textOf: each => each.intro },
  {
    label: 'comparePage.schoolRecommend',
    textOf: each => (each.isRecommended ? t('comparePage.schoolRecommended') : ''),
  },
]

function compareSchools(columns: readonly InstitutionColumn[]) {
  const rowsOf = (rows: readonly SchoolRow[]) =>
    rows.map(({ label, textOf, amountOf, best = Math.max }) =>
      buildRow(t(label), columns.map(textOf), amountOf && findBest(columns.map(amountOf), best)),
    )
  const tuition = LEGACY_WEEK_PERIOD_LABELS.flatMap((period, index) => {
    const prices = columns.map(({ weekPrices }) => weekPrices[period])
    return countAmounts(prices) > 0
      ? {
          ...buildPriceRow(t('comparePage.tuitionFor', { period: tuitionPeriodName(period) }), prices),
          weeks: index + 1,
        }
      : []
  })
  const hasChoice = columns.some(({ record }) =>
    firstText(record, 'classLabel', 'tuitionPeriod', 'priceText', 'priceLine'),
  )
  const { homeSloganTagOptions } = getCachedInstitutionAppOptions()
  const tagName = (tag: string) => resolveBilingualOptionLabel(tag, homeSloganTagOptions, getAppLocale())
  return {
    sections: [
      { title: t('comparePage.overview'), rows: rowsOf(OVERVIEW) },
      { title: t('comparePage.tuition'), rows: tuition },
      { title: t('comparePage.classes'), rows: rowsOf(CLASSES) },
      { title: t('comparePage.enrollment'), rows: hasChoice ? rowsOf(ENROLLMENT) : [] },
      { title: t('comparePage.schoolInfo'), rows: rowsOf(INFO) },
    ],
    tagSection: { title: t('comparePage.schoolTags'), lists: columns.map(({ tags }) => tags.map(tagName)) },
  }
}

function compareServices(columns: readonly HubColumn[]) {
  const text = (label: string, textOf: (column: HubColumn) => string) => buildRow(label, columns.map(textOf))
  const prices = columns.map(({ price }) => price)
  const captions = new Set(columns.flatMap(({ kvRows }) => kvRows.map(({ k }) => k)))
  const basics = [
    text(t('comparePage.name'), each => each.title),
    text(t('comparePage.region'), each => each.region),
    text(t('comparePage.price'), each => each.price.text),
    text(t('comparePage.intro'), each => each.intro),
    text(t('comparePage.recommend'), each => (each.isRecommended ? t('comparePage.recommended') : '')),
    ...[...captions].map(caption => text(caption, ({ kvRows }) => kvRows.find(({ k }) => k === caption)?.v ?? '')),
  ]
  const priceRows = countAmounts(prices) > 1 ? [buildPriceRow(t('comparePage.referencePrice'), prices)] : []
  return {
    sections: [
      { title: t('comparePage.prices'), rows: priceRows },
      { title: t('comparePage.basics'), rows: basics },
    ],
    tagSection: { title: t('comparePage.serviceTags'), lists: columns.map(({ tags }) => tags) },
  }
}

function buildRow(label: string, texts: readonly string[], bestIndex = -1): CompareRow {
  return { label, cells: texts.map((text, index) => ({ display: text || UNKNOWN, isBest: index === bestIndex })) }
}

/** The first column with the best value; -1 unless there are two different values. */
function findBest(values: readonly (number | null)[], pickBest: typeof Math.max): number {
  const known = values.filter(value => value !== null)
  return new Set(known).size > 1 ? values.indexOf(pickBest(...known)) : -1
}

type Prices = readonly (ColumnPrice | undefined)[]

const centsOf = (price: ColumnPrice | undefined) => price?.sum?.cents || null
const countAmounts = (prices: Prices) => prices.filter(centsOf).length

/** Amounts in different currencies, for a month and a night, or with a note don't tell which is cheaper. */
function buildPriceRow(label: string, prices: Prices): CompareRow {
  const amounts = prices.filter(price => centsOf(price) || /\d/.test(price?.text ?? ''))
  const kinds = new Set(amounts.map(price => `${price?.sum?.currency}${price?.unit}`))
  const shown = prices.map(price => (price?.text ? centsOf(price) : null))
  const best = kinds.size === 1 ? findBest(shown, Math.min) : -1
  return buildRow(
    label,
    prices.map(price => price?.text ?? ''),
    best,
  )
}

function buildCompareVerdict(columns: readonly CompareColumn[], sections: readonly CompareSection[]): string {
  const rows = sections.flatMap(section => section.rows)
  const sentences = columns.flatMap(({ title }, index) => {
    const won = rows.filter(({ cells }) => cells[index]?.isBest)
    return won.length > 0
      ? t('comparePage.isAhead', {
          title,
          rows: localText([joinNames(won.map(({ label }) => label)), winsInEnglish(won)]),
        })
      : []
  })
  if (sentences.length === 0) return t('comparePage.allClose')
  return sentences.join(localText(['；', '; '])) + localText(['。', '.'])
}

/** "costs less for 1, 2 and 4 weeks and is ahead in rating" */
function winsInEnglish(won: readonly CompareRow[]): string {
  const weeks = won.flatMap(row => row.weeks ?? [])
  const others = won.filter(row => !row.weeks).map(({ label }) => label.toLowerCase())
  const parts = [
    weeks.length > 0 && `costs less for ${listInEnglish(weeks)} ${String(weeks) === '1' ? 'week' : 'weeks'}`,
    others.length > 0 && `is ahead in ${listInEnglish(others)}`,
  ]
  return parts.filter(Boolean).join(' and ')
}

const listInEnglish = (words: readonly (string | number)[]) => words.join(', ').replace(/, ([^,]*)$/, ' and $1')
const joinNames = (names: readonly string[]) => names.join(t('comparePage.comma'))
