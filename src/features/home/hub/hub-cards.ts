/** The cards of rooms, trips, trainers, ... in the person's language, as far as somebody has given the words. */
import { bothTexts, type AppLocale } from '@/locale/lookup'
import type { HubAppOptions } from '@/model/hub/hub-answers'
import { buildHubCardView, type HubCardView, type HubItem } from '@/model/hub/hub-items'
import { localizePriceText } from '@/model/hub/price-text'
import { resolveBilingualOptionLabel } from '@/model/institution/options'
import { pickByLocale } from '@/model/text/bilingual'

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
    displayTitle: pickByLocale(item.title, item.title_en, locale) || card.displayTitle,
    regionDisplay: resolveBilingualOptionLabel(item.region, regionOptions, locale),
    priceText: localizePriceText(card.priceText, locale),
    tagList: card.tagList.map(tag => resolveBilingualOptionLabel(tag, homeSloganTagOptions, locale)),
  }
}

/** All that the card prints, in both languages: a keyword stays when the language changes. */
export function hubCardWords(item: HubItem, options: HubAppOptions): string {
  const words = (['zh-Hans', 'en'] as const).flatMap(locale => {
    const card = buildLocalHubCard(item, 0, locale, options)
    const { displayTitle, displaySubtitle, regionDisplay, tagList, priceText, swimAgeChip, swimOfferBarText } = card
    const { swimPriceRowClassName, swimPriceRowCount, swimPriceRowPrice } = card
    const classWords = [swimAgeChip, swimOfferBarText, swimPriceRowClassName, swimPriceRowCount, swimPriceRowPrice]
    return [displayTitle, displaySubtitle, regionDisplay, ...tagList, priceText, ...classWords]
  })
  const { isRecommended, ratingIsNewListing } = buildHubCardView(item, 0, 'en')
  const marks = [
    ...(isRecommended ? bothTexts('home.recommended') : []),
    ...(ratingIsNewListing ? bothTexts('home.newlyListed') : []),
  ]
  return [...words, ...marks].join('\n').toLowerCase()
}
