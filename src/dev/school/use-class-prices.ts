/*
 * Turns one school and one moment into two reactive lists: the classes with their price rows, and
 * the extra fees. Both are computed from the refs passed in, so replacing the school renews both,
 * while a new moment touches the classes alone. The model functions do the reckoning; here their
 * results are matched by class key, renamed for display and put into the language of the moment.
 */
import { computed, type Ref } from 'vue'
import { getAppLocale } from '@/locale/lookup'
import {
  filterPricedPeriodRows,
  normalizeTuitionByClass,
  periodPayPriceText,
  pickClassTuitionView,
} from '@/model/classes/class-prices'
import { resolveEnrollmentClasses, type EnrollmentClass } from '@/model/classes/class-views'
import type { InstitutionRecord } from '@/model/institution/institution'
import { formatFeeWithCurrency, resolveExtraFeesCurrency, tuitionIncludesExtraFees } from '@/model/tuition/tuition-fees'
import { localizeTuitionPeriodLabel } from '@/model/tuition/tuition-periods'
import { say } from '../look/words'

export interface PricedClass extends EnrollmentClass {
  periods: {
    label: string
    price: string
    was: string
    badge: string
    isBest: boolean
    /** With the fees that the school includes. */
    payPrice: string
  }[]
}

export function useClassPrices(school: Ref<InstitutionRecord | undefined>, moment: Ref<Date>) {
  const classes = computed<PricedClass[]>(() => {
    // The views are made once for the whole school, and a class then picks its own by `key`. The
    // same moment goes to both lists, so that prices and classes are judged at one time.
    const views = normalizeTuitionByClass(school.value, getAppLocale(), moment.value)
    return resolveEnrollmentClasses(school.value, moment.value).map(each => ({
      ...each,
      periods: filterPricedPeriodRows(pickClassTuitionView(views, each.key, school.value).periodRows).map(row => ({
        label: localizeTuitionPeriodLabel(row.label, getAppLocale(), { full: true }),
        price: row.price,
        was: row.priceOriginal,
        badge: row.discountBadge,
        isBest: row.bestValue,
        payPrice: periodPayPriceText(school.value, row),
      })),
    }))
  })

  const fees = computed(() => {
    const currency = resolveExtraFeesCurrency(school.value)
    // With no school yet, `?? {}` leaves the three fees undefined, and the list still has its four
    // rows; an amount that comes out as an empty text is shown as a dash.
    const { registrationFee, bookFee, internationalFee } = school.value ?? {}
    return [
      { name: say('注册费', 'Registration'), amount: formatFeeWithCurrency(registrationFee, currency) || '—' },
      { name: say('书本费', 'Books'), amount: formatFeeWithCurrency(bookFee, currency) || '—' },
      { name: say('国际学员费', 'International'), amount: formatFeeWithCurrency(internationalFee, currency) || '—' },
      {
        name: say('计入学费', 'In the price'),
        amount: tuitionIncludesExtraFees(school.value) ? say('是', 'Yes') : say('否', 'No'),
      },
    ]
  })

  return { classes, fees }
}
