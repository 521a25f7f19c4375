import { computed, shallowRef } from 'vue'
import { calendarDateKey } from '@/base/dates'
import { sleepMs } from '@/base/timers'
import { getAppLocale } from '@/locale/lookup'
import { buildHomeInstitutionCard, type InstitutionCard } from '@/model/institution/home/home-card'
import type { InstitutionRecord } from '@/model/institution/institution'
import { onPageShow } from '@/phone/pages'
import { fetchInstitutionAppOptions, getCachedInstitutionAppOptions } from '@/records/institutions/app-options'

/** The cards of rows. Each is made once, and anew for another language, other names of the regions, another day. */
export function useInstitutionCards() {
  const options = shallowRef(getCachedInstitutionAppOptions())
  /** The day whose discounts the cards show. */
  const now = shallowRef(new Date())
  onPageShow(async () => {
    if (calendarDateKey(now.value) !== calendarDateKey()) now.value = new Date()
    // The cards that are about to be drawn come first.
    await sleepMs(0)
    options.value = await fetchInstitutionAppOptions()
  })

  const made = computed(() => ({
    cards: new WeakMap<InstitutionRecord, InstitutionCard>(),
    settings: { locale: getAppLocale(), customOptions: options.value.regionOptions, now: now.value },
  }))

  return function cardOf(row: InstitutionRecord, index: number): InstitutionCard {
    const { cards, settings } = made.value
    const card = cards.get(row) ?? buildHomeInstitutionCard(row, index, settings)!
    cards.set(row, card)
    return card
  }
}
