/** The cards of rooms, trips, trainers, ... in the person's language, as far as somebody has given the words. */
import { toText } from '@/base/fields'
import type { AppLocale } from '@/locale/lookup'
import { buildHubCardView, type HubCardView, type HubItem } from '@/model/hub/hub-items'
import { localizePriceText } from '@/model/hub/price-text'
import { lookupBilingualOptionLabel } from '@/model/institution/options'
import { pickByLocale } from '@/model/text/bilingual'
import type { HubAppOptions } from '@/records/hub/hub-options'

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
