/** The words by which a language school is found: those of its card and of its introduction, in both languages. */
import { toList, toRecord, toText } from '@/base/fields'
import { hasEachWord } from '@/base/text'
import { bothTexts, type AppLocale } from '@/locale/lookup'
import { readClassRow, type ClassRow } from '@/model/classes/class-list'
import { reviewCountOf } from '@/model/institution/home/home-ranking'
import type { InstitutionRecord } from '@/model/institution/institution'
import { bilingualOptionKey, resolveRegionNames, type InstitutionAppOptions } from '@/model/institution/options'
import { buildRatingSummary } from '@/model/reviews/ratings'
import { discountTagLabel } from '@/model/tuition/discount-tags'
import { resolveActiveTuitionDiscount, SALE_BADGE } from '@/model/tuition/discounts'
import { getCachedInstitutionAppOptions } from '@/records/institutions/app-options'

/**
 * All that is derived from one `options` object. It is replaced as a whole, so no joined words
 * outlive the names they were built from.
 */
interface Index {
  readonly options: InstitutionAppOptions
  /**
   * Filled by `regionNames` as regions come up: region as stored in the row, to its names in both
   * languages.
   */
  readonly regions: Map<string, string>
  readonly tags: ReadonlyMap<string, string>
  /** A row never changes, so its words are put together once. */
  readonly words: WeakMap<InstitutionRecord, string>
}

let index: Index | undefined

/** Starts anew when staff have renamed regions or tags. */
function currentIndex(): Index {
  const options = getCachedInstitutionAppOptions()
  if (index?.options === options) return index
  // A row may hold a tag by its key or by either name, so all three lead to both names: "Small
  // classes" gives "小班教学\nSmall classes". Where key and name are equal, the later entry replaces
  // the same text.
  const tags = options.homeSloganTagOptions.flatMap(({ key, zh, en }) =>
    [key, zh, en].map(name => [name, `${zh}\n${en}`] as const),
  )
  return (index = { options, regions: new Map(), tags: new Map(tags), words: new WeakMap() })
}

function regionNames(region: string, { regions, options }: Index): string {
  const inLocale = (locale: AppLocale) => resolveRegionNames(region, locale, options.regionOptions).regionDisplay
  const names = regions.get(region) ?? `${inLocale('zh-Hans')}\n${inLocale('en')}`
  regions.set(region, names)
  return names
}

/** Their names, and what is said of their discounts. */
function classWords(row: InstitutionRecord): string[] {
  // `readClassRow` has to give every class an entry in `classes`, even one for which the row has
  // no settings; the lookup below relies on it. A hidden class adds nothing, not even its
  // discount.
  const school = readClassRow(toRecord(row))
  const { classDefs, classes } = school.enrollmentConfig
  return classDefs.flatMap(def => {
    const { showClass, label, labelEn } = classes[def.key]!
    if (!showClass) return []
    return [def.label, def.labelEn, label, labelEn, ...discountWords(school, def.key)]
  })
}

/**
 * Words of the discount that is active now. They are kept with the row's other words, so a
 * discount that starts or ends later doesn't change them until the row or the options are
 * replaced.
 */
function discountWords(school: ClassRow, classKey: string): string[] {
  const discount = resolveActiveTuitionDiscount(school, classKey)
  if (!discount) return []
  const season = (locale: AppLocale) => discountTagLabel(discount.tagId, locale, school.tuitionDiscountTagLibrary)
  return [season('zh-Hans'), season('en'), ...(discount.mode === 'zhe' ? [] : Object.values(SALE_BADGE))]
}

function markWords(row: InstitutionRecord): string[] {
  const { homeRecommended, hasGalleryIntroVideo, institutionCsEnabled } = row
  const [video, rest, scene] = (
    ['home.campusVideoChar1', 'home.campusVideoChar2', 'home.campusSceneTitle'] as const
  ).map(bothTexts)
  // `bothTexts` gives a pair, one text per language. Each round joins the two parts of the label
  // without a space, then adds the scene after one.
  const videoWords = [0, 1].map(language => `${video![language]}${rest![language]} ${scene![language]}`)
  return [
    ...(homeRecommended ? bothTexts('home.recommended') : []),
    ...(buildRatingSummary({ count: reviewCountOf(row) }).ratingIsNewListing ? bothTexts('home.newlyListed') : []),
    ...(hasGalleryIntroVideo ? [...videoWords, ...bothTexts('home.campusVideoPillCompact')] : []),
    ...(institutionCsEnabled ? bothTexts('home.institutionCsEnabled') : []),
  ]
}

function wordsOf(row: InstitutionRecord, index: Index): string {
  const { name, nameZh, address, courses, intro, introEn, homeSlogan, homeSloganEn, region, homeSloganTags } = row
  // A tag that the options don't know can still be found by its own text.
  const tags = toList(homeSloganTags).map(bilingualOptionKey)
  const words = [
    ...[name, nameZh, address, courses, intro, introEn, homeSlogan, homeSloganEn].map(toText),
    regionNames(toText(region), index),
    ...tags.map(tag => `${tag}\n${index.tags.get(tag) ?? ''}`),
    ...classWords(row),
    ...markWords(row),
  ]
  // The line breaks keep the end of one field from running into the start of the next. Only the
  // row's side is lowercased here; the case of the keyword is left to `hasEachWord`.
  return words.join('\n').toLowerCase()
}

/**
 * A blank keyword gives back the same array, not a copy. Otherwise the order of `rows` is kept, so
 * a sorted list stays sorted.
 */
export function searchInstitutions(rows: readonly InstitutionRecord[], keyword: string): readonly InstitutionRecord[] {
  if (!keyword.trim()) return rows
  const index = currentIndex()
  return rows.filter(row => {
    const words = index.words.get(row) ?? wordsOf(row, index)
    // Keyed by the row object: a changed row must be a new object, or its old words would go on
    // being found.
    index.words.set(row, words)
    return hasEachWord(words, keyword)
  })
}
