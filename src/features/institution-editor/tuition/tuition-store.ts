import { computed, ref, shallowRef } from 'vue'
import type { ClassConfig, EnrollmentConfig } from '@/model/classes/classes'
import type { InstitutionRecord } from '@/model/institution/institution'
import { normalizeDiscountTagLibrary, normalizeOfferTagLibrary, type DiscountTag } from '@/model/tuition/discount-tags'
import { createDefaultTuitionDiscount, normalizeTuitionDiscount } from '@/model/tuition/discounts'
import { normalizeTuitionCurrency, type TuitionCurrency } from '@/model/tuition/price'
import { feeAmountTextOrZero, formatFeeWithCurrency, resolveExtraFeesCurrency } from '@/model/tuition/tuition-fees'
import { composeTuitionTable, splitTuitionTableByKind } from '@/model/tuition/tuition-table'
import { ENROLLMENT_ANCHOR, type ClassesStore } from '../classes/classes-store'
import type { EditorCore } from '../core/editor-core'
import type { EditorStore } from '../core/editor-store'
import type { Discounts } from './discounts/discount-draft'
import { readOwnCardFields, resolveHomepageFieldsFromShowcase } from './home-card-prices'
import { draftItemsOf } from './tuition-draft'

function mapFees(read: (fee: 'registrationFee' | 'bookFee' | 'internationalFee') => string) {
  return {
    registrationFee: read('registrationFee'),
    bookFee: read('bookFee'),
    internationalFee: read('internationalFee'),
  }
}

/** Every price keeps its amount and takes the currency: nothing is converted. */
function applyCurrencyToEnrollmentConfig(config: EnrollmentConfig, currency: TuitionCurrency): EnrollmentConfig {
  const relabel = (each: ClassConfig): ClassConfig => ({
    ...each,
    tuitionTable: each.tuitionTable && composeTuitionTable(splitTuitionTableByKind(each.tuitionTable), currency),
  })
  const classes = Object.entries(config.classes).map(([key, each]) => [key, relabel(each)])
  return { ...config, classes: Object.fromEntries(classes) }
}

/** Currencies, fees and discounts. The prices themselves lie in the classes, and get their currency when they are saved. */
export function createTuitionStore({ edit, editable }: EditorCore, classes: ClassesStore) {
  const currency = ref<TuitionCurrency>('RM')
  const feeCurrency = ref<TuitionCurrency>('RM')
  /** As they are typed. */
  const fees = shallowRef(mapFees(() => '0'))
  const includesFees = ref(true)
  const globalDiscount = shallowRef(createDefaultTuitionDiscount())
  const tagLibraries = { tagId: shallowRef<DiscountTag[]>([]), offerTagId: shallowRef<DiscountTag[]>([]) }
  const ownCardFields = shallowRef(readOwnCardFields({}, classes.enrollmentConfig.value))

  const pricedConfig = computed(() => applyCurrencyToEnrollmentConfig(classes.enrollmentConfig.value, currency.value))

  const store = {
    load(content: InstitutionRecord) {
      currency.value = normalizeTuitionCurrency(content.tuitionCurrency)
      feeCurrency.value = resolveExtraFeesCurrency(content)
      fees.value = mapFees(fee => feeAmountTextOrZero(content[fee]))
      includesFees.value = content.tuitionIncludeExtraFees !== false
      globalDiscount.value = normalizeTuitionDiscount(content.tuitionDiscountGlobal)
      tagLibraries.tagId.value = normalizeDiscountTagLibrary(content.tuitionDiscountTagLibrary)
      tagLibraries.offerTagId.value = normalizeOfferTagLibrary(content.tuitionDiscountOfferTagLibrary)
      ownCardFields.value = readOwnCardFields(
        content,
        classes.enrollmentConfig.value,
        classes.shownShowcaseKeys.value[0],
      )
    },
    content: () => ({
      tuitionCurrency: currency.value,
      extraFeesCurrency: feeCurrency.value,
      ...mapFees(fee => formatFeeWithCurrency(fees.value[fee], feeCurrency.value)),
      tuitionIncludeExtraFees: includesFees.value,
      tuitionDiscountGlobal: globalDiscount.value,
      tuitionDiscountTagLibrary: tagLibraries.tagId.value,
      tuitionDiscountOfferTagLibrary: tagLibraries.offerTagId.value,
      enrollmentConfig: pricedConfig.value,
      ...resolveHomepageFieldsFromShowcase(
        pricedConfig.value,
        classes.shownShowcaseKeys.value[0],
        ownCardFields.value,
        currency.value,
      ),
    }),
    isEmpty: {
      tuition() {
        const shown = classes.classList.value.filter(each => each.showClass)
        return shown.length === 0 || shown.some(each => draftItemsOf(each.tuitionTable).length === 0)
      },
    },
  } satisfies EditorStore

  return {
    ...store,
    currency: editable(ENROLLMENT_ANCHOR, currency),
    feeCurrency: editable(ENROLLMENT_ANCHOR, feeCurrency),
    fees: editable(ENROLLMENT_ANCHOR, fees),
    includesFees: editable(ENROLLMENT_ANCHOR, includesFees),
    globalDiscount: computed(() => globalDiscount.value),
    /** By the field of a discount that names their tags. Only administrators change them, and those are never locked out. */
    tagLibraries,

    setDiscounts({ global, byClass }: Discounts): void {
      edit(ENROLLMENT_ANCHOR, () => (globalDiscount.value = global))
      classes.change(config => {
        for (const [key, each] of Object.entries(config.classes)) each.discount = byClass[key] ?? each.discount
      })
    },
  }
}
