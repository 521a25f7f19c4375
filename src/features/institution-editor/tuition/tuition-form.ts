/** The tuition tab of the class form, made anew for each opening. It outlives the tab's components. */
import { computed, reactive, ref, shallowRef } from 'vue'
import { t } from '@/locale/lookup'
import type { Currency } from '@/model/money'
import { readTypedAmount } from '@/model/tuition/price'
import {
  findWeekMonthConflict,
  formatMixedPeriodKey,
  formatMonthPeriodKey,
  formatWeekPeriodKey,
  parseMixedPeriodKey,
  parseMonthPeriodCount,
  parseWeekPeriodCount,
  type TuitionPeriodKind,
} from '@/model/tuition/tuition-periods'
import { showToast } from '@/phone/layers/feedback'
import {
  draftItemsOf,
  generateRun,
  isMisspelt,
  tuitionOfDraft,
  withPrices,
  type ClassTuition,
  type TuitionDraftItem,
  type TuitionGenerator,
} from './tuition-draft'

export type TuitionForm = ReturnType<typeof createTuitionForm>

/** Where the mode and the wheels stand. Month mode and mixed mode share the month. */
interface Position {
  mode: TuitionPeriodKind
  week: number
  month: number
  mixedWeek: number
}

const COMMIT_DELAY_MS = 320

function periodKeyAt({ mode, week, month, mixedWeek }: Position): string {
  if (mode === 'mixed') return formatMixedPeriodKey(month, mixedWeek)
  return mode === 'month' ? formatMonthPeriodKey(month) : formatWeekPeriodKey(week)
}

function positionOf({ kind, key }: TuitionDraftItem): Partial<Position> {
  if (kind === 'week') return { mode: kind, week: parseWeekPeriodCount(key) ?? 1 }
  if (kind === 'month') return { mode: kind, month: parseMonthPeriodCount(key) ?? 1 }
  const { month = 1, week = 1 } = parseMixedPeriodKey(key) ?? {}
  return { mode: kind, month, mixedWeek: week }
}

/** `edited` are the prices as an earlier form left them. */
export function createTuitionForm(stored?: ClassTuition, edited?: TuitionDraftItem[]) {
  const items = shallowRef(edited ?? draftItemsOf(stored?.tuitionTable))
  const position = shallowRef<Position>({
    mode: stored?.tuitionPriceDisplayMode ?? 'week',
    week: 1,
    month: 1,
    mixedWeek: 1,
  })
  const periodKey = computed(() => periodKeyAt(position.value))
  const price = ref('')
  const isGenerating = ref(false)
  const generator = reactive<TuitionGenerator>({ calcMode: 'fixed', basePrice: '', step: '', percent: 0, count: 2 })
  const run = computed(() => {
    const { mode } = position.value
    return isGenerating.value && mode !== 'mixed' ? generateRun(generator, mode) : []
  })
  let commitTimer: ReturnType<typeof setTimeout> | undefined

  function showStoredPrice(): void {
    price.value = items.value.find(item => item.key === periodKey.value)?.amount ?? ''
  }
  showStoredPrice()

  /** False, with a toast, when the same length would be priced in weeks and in months. */
  function take(priced: readonly TuitionDraftItem[]): boolean {
    const next = withPrices(items.value, priced)
    const conflict = findWeekMonthConflict(next)
    if (conflict) showToast(conflict.message, { duration: 2800 })
    else items.value = next
    return !conflict
  }

  /** False, with a toast, when what was typed is refused. */
  function commitPrice(): boolean {
    clearTimeout(commitTimer)
    const amount = readTypedAmount(price.value)
    if (amount === null) {
      showToast(t('instEdit.amountInvalid', { text: price.value }), { duration: 2800 })
      return false
    }
    const isTaken = take([{ key: periodKey.value, kind: position.value.mode, amount }])
    if (!isTaken) showStoredPrice()
    return isTaken
  }

  /** What was typed belongs to the period that was shown before the move. */
  function moveTo(changes: Partial<Position>): void {
    commitPrice()
    position.value = { ...position.value, ...changes }
    showStoredPrice()
  }

  return {
    items,
    position,
    periodKey,
    price,
    isGenerating,
    generator,
    /** Only a preview until the form is saved. */
    run,
    commitPrice,
    moveTo,

    typePrice(text: string): void {
      price.value = text
      clearTimeout(commitTimer)
      // Half an amount ("1,") may be no amount yet.
      if (!isMisspelt(text)) commitTimer = setTimeout(commitPrice, COMMIT_DELAY_MS)
    },

    setMode(mode: TuitionPeriodKind): void {
      moveTo(mode === 'mixed' ? { mode, month: 1, mixedWeek: 1 } : { mode })
      if (mode === 'mixed') isGenerating.value = false
    },

    setGenerating(isOn: boolean): void {
      commitPrice()
      isGenerating.value = isOn
      if (isOn) generator.count = 2
    },

    changeGenerator: (changes: Partial<TuitionGenerator>) => void Object.assign(generator, changes),

    editItem(item: TuitionDraftItem): void {
      isGenerating.value = false
      moveTo(positionOf(item))
    },

    removeItem({ key }: TuitionDraftItem): void {
      items.value = items.value.filter(item => item.key !== key)
      if (key === periodKey.value) price.value = ''
    },

    /** The prices to store; null when they were refused. */
    finish(currency: Currency): ClassTuition | null {
      const { calcMode, basePrice, step } = generator
      const text = isGenerating.value && [basePrice, calcMode === 'fixed' ? step : ''].find(isMisspelt)
      if (text) showToast(t('instEdit.amountInvalid', { text }), { duration: 2800 })
      const isTaken = isGenerating.value ? !text && take(run.value) : commitPrice()
      return isTaken ? tuitionOfDraft(items.value, position.value.mode, currency) : null
    },
  }
}
