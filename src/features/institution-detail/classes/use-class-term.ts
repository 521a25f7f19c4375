/** The month or the camp for which a school's classes are shown. */
import { computed, ref, shallowRef } from 'vue'
import { getAppLocale, t } from '@/locale/lookup'
import { campPeriods, daySpanText } from '@/model/calendar/school-calendar'
import { upcomingMondayOf } from '@/model/classes/class-choice'
import { campTerm, MAX_MONTHS_AHEAD, monthTerm, offeredTermOf } from '@/model/classes/class-terms'
import { malaysiaToday, startOfWeekMonday } from '@/base/dates'
import { showToast } from '@/phone/layers/feedback'

export function useClassTerm(beforeChange: () => void) {
  const today = shallowRef(malaysiaToday())
  const monthsAhead = ref(0)
  /** Null outside of camp mode. */
  const campIndex = ref<number | null>(null)
  const hasChosen = ref(false)
  /** The week that the seats of sample classes are made up for. */
  const monday = shallowRef(startOfWeekMonday(today.value))

  const monthAfter = (months: number) => new Date(today.value.getFullYear(), today.value.getMonth() + months, 1)
  const month = computed(() => monthAfter(monthsAhead.value))
  const offered = computed(() => campPeriods(today.value))
  const season = computed(() => offered.value.season)
  const camps = computed(() =>
    offered.value.periods.map(({ start, end }) => ({ date: daySpanText(start, end, getAppLocale()) })),
  )
  /** The shown month or camp, as the wish list keeps it; "" until the family has tapped one. */
  const chosen = computed(() => {
    if (!hasChosen.value) return ''
    const camp = offered.value.periods[campIndex.value ?? -1]
    return camp ? campTerm(camp) : monthTerm(month.value)
  })
  const canGoBack = computed(() => monthsAhead.value > 0)
  const canGoOn = computed(() => monthsAhead.value < MAX_MONTHS_AHEAD)

  function stepMonth(by: -1 | 1): void {
    if (by < 0 && !canGoBack.value) return showToast(t('instDetail.calendarCurrentMonth'))
    if (by > 0 && !canGoOn.value) return showToast(t('instDetail.calendarMaxMonth'))
    showMonth(monthsAhead.value + by)
  }

  function showMonth(ahead: number): void {
    beforeChange()
    hasChosen.value = true
    monthsAhead.value = ahead
    campIndex.value = null
    monday.value = upcomingMondayOf(month.value, malaysiaToday())
  }

  /** One that is no longer offered changes nothing. */
  function pickTerm(term: string): void {
    const wanted = offeredTermOf(term, today.value)
    if (wanted === chosen.value) return
    const camp = offered.value.periods.findIndex(each => campTerm(each) === wanted)
    if (camp >= 0) return pickCamp(camp)
    for (let ahead = 0; ahead <= MAX_MONTHS_AHEAD; ahead++) {
      if (monthTerm(monthAfter(ahead)) === wanted) return showMonth(ahead)
    }
  }

  /** Null leaves camp mode. */
  function pickCamp(index: number | null): void {
    beforeChange()
    // Whoever leaves the camps sees the month again that they had tapped before.
    hasChosen.value = index !== null || monthsAhead.value > 0
    campIndex.value = index
    const day = malaysiaToday()
    day.setDate(day.getDate() + (index ?? 0))
    monday.value = startOfWeekMonday(day)
  }

  function reset(): void {
    today.value = malaysiaToday()
    hasChosen.value = false
    monthsAhead.value = 0
    campIndex.value = null
    monday.value = startOfWeekMonday(today.value)
  }

  return { month, monday, season, camps, campIndex, chosen, canGoBack, canGoOn, stepMonth, pickCamp, pickTerm, reset }
}
