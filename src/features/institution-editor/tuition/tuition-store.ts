/*
 * Holds the editor's currencies, extra fees, global discount and tag libraries, and joins them
 * with the classes' prices into the content to be saved. `load` fills the refs from a record, the
 * returned fields and methods change them, mostly through the core's `edit` and `editable`, and
 * `content` reads them all again. Fees are kept as amounts and get their currency only on the way
 * out, and the class prices are relabelled in a computed copy. `refuseSave`, `refuseRelease` and
 * `lacking` answer with a message, or with an empty text when they have nothing to object to.
 */
import { computed, ref, shallowRef } from 'vue'
import { getAppLocale, localText, t } from '@/locale/lookup'
import { classEnrollmentLabel } from '@/model/classes/class-list'
import type { ClassConfig, EnrollmentConfig } from '@/model/classes/classes'
import { findPriceFault, unpricedClasses } from '@/model/classes/own-prices'
import type { InstitutionRecord } from '@/model/institution/institution'
import type { Currency } from '@/model/money'
import type { DiscountTag } from '@/model/tuition/discount-tags'
import { createDefaultTuitionDiscount } from '@/model/tuition/discounts'
import { readTypedAmount } from '@/model/tuition/price'
import { feeAmountTextOrZero, formatFeeWithCurrency, resolveExtraFeesCurrency } from '@/model/tuition/tuition-fees'
import { amountsByKind, composeTuitionTable } from '@/model/tuition/tuition-table'
import { showToast } from '@/phone/layers/feedback'
import { ENROLLMENT_ANCHOR, type ClassesStore } from '../classes/classes-store'
import type { EditorCore } from '../core/editor-core'
import type { EditorStore } from '../core/editor-store'
import type { Discounts } from './discounts/discount-draft'
import { readOwnCardFields, resolveHomepageFieldsFromShowcase } from './home-card-prices'
import { draftItemsOf, isMisspelt } from './tuition-draft'

type Fee = 'registrationFee' | 'bookFee' | 'internationalFee'

/**
 * Calls `read` once for each fee, so the zero start, `load` and `content` all cover the same three
 * fields.
 */
function mapFees(read: (fee: Fee) => string) {
  return {
    registrationFee: read('registrationFee'),
    bookFee: read('bookFee'),
    internationalFee: read('internationalFee'),
  }
}

/** Every price keeps its amount and takes the currency: nothing is converted. */
function applyCurrencyToEnrollmentConfig(config: EnrollmentConfig, currency: Currency): EnrollmentConfig {
  // With USD chosen, "RM 900" becomes "USD 900". A class without a table keeps it undefined, since
  // `&&` stops before composing.
  const relabel = (each: ClassConfig): ClassConfig => ({
    ...each,
    tuitionTable: each.tuitionTable && composeTuitionTable(amountsByKind(each.tuitionTable), currency),
  })
  // New objects are built all the way down to the table, so the config passed in keeps its own
  // labels.
  const classes = Object.entries(config.classes).map(([key, each]) => [key, relabel(each)])
  return { ...config, classes: Object.fromEntries(classes) }
}

/** Currencies, fees and discounts. The prices themselves lie in the classes, and get their currency when they are saved. */
export function createTuitionStore(core: EditorCore, classes: ClassesStore) {
  const { edit, editable } = core
  const currency = ref<Currency>('RM')
  const feeCurrency = ref<Currency>('RM')
  // The last amounts that could be read, and the ones `content` saves. The objects in here are
  // replaced whole, since a shallow ref doesn't notice a change inside them.
  const fees = shallowRef(mapFees(() => '0'))
  /** A text that is no amount stays here until it is corrected, and leaves the fee as it was. */
  const typedFees = shallowRef(fees.value)
  const includesFees = ref(true)
  const globalDiscount = shallowRef(createDefaultTuitionDiscount())
  const tagLibraries = { tagId: shallowRef<DiscountTag[]>([]), offerTagId: shallowRef<DiscountTag[]>([]) }
  const ownCardFields = shallowRef(readOwnCardFields({}, classes.enrollmentConfig.value))

  // Follows both the classes and the currency, so choosing another currency relabels every price
  // without writing to the classes.
  const pricedConfig = computed(() => applyCurrencyToEnrollmentConfig(classes.storedConfig.value, currency.value))

  /** Each one scrolls to the prices. */
  const refusals = ref(0)

  // A counter rather than a flag, so a second refusal in a row is still a change that can be
  // watched.
  function leadToPrices(): void {
    refusals.value++
    core.openTabsOf(ENROLLMENT_ANCHOR)
    if (core.guide.isOn.value) core.guide.field.value = 'tuition'
  }

  // Named before it is returned, because `refuseRelease`, `lacking` and `pricedSchool` call
  // `store.content()` themselves.
  const store = {
    load(content: InstitutionRecord) {
      currency.value = content.tuitionCurrency ?? 'RM'
      feeCurrency.value = resolveExtraFeesCurrency(content)
      fees.value = mapFees(fee => feeAmountTextOrZero(content[fee] ?? ''))
      // Drops any misspelt text left from before the load, which would otherwise go on blocking
      // the save.
      typedFees.value = fees.value
      // Only an explicit false switches this off. A record without the field includes the fees.
      includesFees.value = content.tuitionIncludeExtraFees !== false
      globalDiscount.value = content.tuitionDiscountGlobal ?? createDefaultTuitionDiscount()
      tagLibraries.tagId.value = content.tuitionDiscountTagLibrary ?? []
      tagLibraries.offerTagId.value = content.tuitionDiscountOfferTagLibrary ?? []
      // Read once here and not followed afterwards, so the classes must already hold this record's
      // config and showcase keys.
      ownCardFields.value = readOwnCardFields(
        content,
        classes.enrollmentConfig.value,
        classes.shownShowcaseKeys.value[0],
      )
    },
    // Takes the fees from `fees`, not from `typedFees`, so a half-typed text never gets into the
    // content.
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
    // A misspelt fee blocks the save only while the fees are included. Otherwise the last readable
    // amount is saved. With several misspelt, the message quotes the first in the order of
    // `mapFees`.
    refuseSave() {
      const text = includesFees.value && Object.values(typedFees.value).find(isMisspelt)
      if (!text) return ''
      leadToPrices()
      return t('instEdit.amountInvalid', { text })
    },
    refuseRelease() {
      const fault = findPriceFault(store.content())
      if (!fault) return ''
      // Done before the tabs open, so the prices shown are those of the first class at fault. A
      // fault that names no class leaves the selection alone.
      if (fault.classKeys[0]) classes.selectClass(fault.classKeys[0])
      leadToPrices()
      return localText(fault.reason)
    },
    // Only reports: unlike the two refusals, it leaves the tabs, the selection and the counter as
    // they are.
    lacking(): string {
      const names = unpricedClasses(store.content()).map(def => classEnrollmentLabel(def, getAppLocale()))
      if (names.length === 0) return ''
      return t('instEdit.noTuitionFor', { names: names.join(localText(['、', ', '])) })
    },
    isEmpty: {
      tuition() {
        const shown = classes.classList.value.filter(each => each.showClass)
        // `some` is false for an empty list, so the case of no shown class needs its own check.
        // One shown class without prices is enough to count as empty; hidden classes don't matter.
        return shown.length === 0 || shown.some(each => draftItemsOf(each.tuitionTable).length === 0)
      },
    },
  } satisfies EditorStore

  return {
    ...store,
    currency: editable(ENROLLMENT_ANCHOR, currency),
    feeCurrency: editable(ENROLLMENT_ANCHOR, feeCurrency),
    typedFees: computed(() => typedFees.value),
    refusals,
    /** What the pages for families read the prices from. Each class has its own here, and no other ones stand in. */
    pricedSchool: computed(() => ({ ...store.content(), tuitionTable: undefined, tuitionWeekPrices: undefined })),
    includesFees: editable(ENROLLMENT_ANCHOR, includesFees),
    globalDiscount: computed(() => globalDiscount.value),
    /** By the field of a discount that names their tags. Only administrators change them, and those are never locked out. */
    tagLibraries,

    // "2 400" updates both the text and the fee, to 2400. "8.000,50" is no amount, so only the
    // text changes. An emptied field is not refused but stores "0".
    typeFee(fee: Fee, text: string): void {
      edit(ENROLLMENT_ANCHOR, () => {
        typedFees.value = { ...typedFees.value, [fee]: text }
        const amount = readTypedAmount(text)
        if (amount !== null) fees.value = { ...fees.value, [fee]: amount || '0' }
      })
    },

    // Replaces a readable text by the stored amount, so "2 400" turns into "2400". A misspelt one
    // stays in the field to be corrected, and `refuseSave` will still find it.
    finishFee(fee: Fee): void {
      const text = typedFees.value[fee]
      if (!isMisspelt(text)) typedFees.value = { ...typedFees.value, [fee]: fees.value[fee] }
      else showToast(t('instEdit.amountInvalid', { text }), { duration: 2800 })
    },

    setDiscounts({ global, byClass }: Discounts): void {
      edit(ENROLLMENT_ANCHOR, () => (globalDiscount.value = global))
      classes.change(config => {
        // A class that `byClass` doesn't name keeps the discount it has.
        for (const [key, each] of Object.entries(config.classes)) each.discount = byClass[key] ?? each.discount
      })
    },
  }
}
