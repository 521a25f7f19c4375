/** The cards of rooms, trips, trainers, ... in the person's language, as far as somebody has given the words. */
import { toText } from '@/base/fields'
import type { AppLocale } from '@/locale/lookup'
import { buildHubCardView, type HubCardView, type HubItem } from '@/model/hub/hub-items'
import { lookupBilingualOptionLabel } from '@/model/institution/options'
import { pickByLocale } from '@/model/text/bilingual'
import type { HubAppOptions } from '@/records/hub/hub-options'

/** What staff write behind an amount. */
const PRICE_UNITS: Readonly<Record<string, string>> = {
  床位: 'bed',
  小时: 'hour',
  两周: '2 weeks',
  周: 'week',
  月: 'month',
  年: 'year',
  期: 'term',
  节: 'lesson',
  人: 'person',
  次: 'visit',
  趟: 'trip',
  台: 'unit',
  箱: 'box',
  公斤: 'kg',
  个: 'pcs',
  块: 'pcs',
}

/** "RM 600/床位/月" is "RM 600/bed/month", "RM 98/人起" is "from RM 98/person". Other words leave a text as it is. */
export function localizePriceText(text: string, locale: AppLocale): string {
  if (locale !== 'en') return text
  const [, price = '', from] = /^(.*?)(起?)$/.exec(text.trim()) ?? []
  const english = price.replace(/\p{Script=Han}+/gu, unit => PRICE_UNITS[unit] ?? unit)
  if (/\p{Script=Han}/u.test(english)) return text
  return from ? `from ${english}` : english
}

/** `options` are those of its section, `index` is its place in the list. */
export function buildLocalHubCard(
  item: HubItem,
  index: number,
  locale: AppLocale,
  { regionOptions, homeSloganTagOptions }: HubAppOptions,
): HubCardView {
  const card = buildHubCardView(item, index, locale)
  return {
    ...card,
    displayTitle: pickByLocale(toText(item.title), toText(item.title_en), locale) || card.displayTitle,
    regionDisplay: lookupBilingualOptionLabel(item.region, regionOptions, locale),
    priceText: localizePriceText(card.priceText, locale),
    tagList: card.tagList.map(tag => lookupBilingualOptionLabel(tag, homeSloganTagOptions, locale)),
  }
}

/** Searches both languages: a keyword stays when the language changes. */
export function matchesKeyword(card: HubCardView, keyword: string): boolean {
  const { title, title_en, displaySubtitle, region, regionDisplay, tagList } = card
  const words = [title, title_en, displaySubtitle, region, regionDisplay, ...tagList]
  return words.join('\n').toLowerCase().includes(keyword.trim().toLowerCase())
}
