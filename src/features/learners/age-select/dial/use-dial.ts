import { computed, reactive, ref, shallowRef, watch } from 'vue'
import { getAppLocale, t } from '@/locale/lookup'
import { ageLabelOfKey, bandTextByLocale, type CefrBandSlot } from '@/model/level-test/bands'
import { cefrHourToAngle, nearestHourAmong } from '@/model/level-test/dial'
import { showToast } from '@/phone/layers/feedback'
import {
  cefrAgeKeyFromAngle,
  fetchCefrBandList,
  findCefrBandSlot,
  getCefrBandSlots,
  resolveCefrBankKey,
  storeCefrRuntimeBands,
} from '@/records/level-test/bands'
import type { Tour } from './use-tour'

/** The age that a learner's birth date gives. */
export interface LockedAge {
  profileId: string
  hour: number
}

export type Dial = ReturnType<typeof useDial>

const storedAgeLabelOf = (slot: CefrBandSlot) => slot.hourLabel || slot.label

export const bandText = (text: string) => bandTextByLocale(text, getAppLocale())
export const ageLabelOf = (slot: CefrBandSlot) => bandText(storedAgeLabelOf(slot))
/** The notes exist in Chinese alone. */
export function levelWithNoteOf({ cefr, cefrNote }: CefrBandSlot): string {
  return getAppLocale() === 'en' ? bandText(cefr) : [cefr, cefrNote].filter(Boolean).join(' · ')
}

/** The choice of an age and then of a level, each an hour of one clock face. An age suggests the level at its own hour. */
export function useDial(lockedAge: () => LockedAge | undefined, tour: Tour) {
  const slots = shallowRef(getCefrBandSlots())
  const phase = ref<'pick-age' | 'pick-level'>('pick-age')
  /** An angle, since between two hours it can stand for an age of its own. */
  const ageAngle = ref(0)
  const levelHour = ref(12)

  const isLocked = computed(() => lockedAge() !== undefined)
  const slotAt = (hour: number) => slots.value.find(slot => slot.hour === hour) ?? slots.value[0]!
  const ageSlot = computed(() => slotAt(nearestHourAmong(slots.value, ageAngle.value)))
  const levelSlot = computed(() => slotAt(levelHour.value))
  /** As it is stored with a result, which is in Chinese. */
  const age = computed(() => {
    const key = cefrAgeKeyFromAngle(ageAngle.value)
    if (key === ageSlot.value.key || key === '15-plus') return { key, label: storedAgeLabelOf(ageSlot.value) }
    return { key, label: ageLabelOfKey(key) }
  })

  async function loadBandMeta(): Promise<void> {
    storeCefrRuntimeBands(await fetchCefrBandList())
    slots.value = getCefrBandSlots()
  }

  function enterPickAgePhase(): void {
    if (!isLocked.value) phase.value = 'pick-age'
  }

  function enterPickLevelPhase(): void {
    phase.value = 'pick-level'
  }

  /** Also sets the level that is usual at this age. */
  function applyAgeDeg(angle: number): void {
    ageAngle.value = angle
    levelHour.value = ageSlot.value.hour
  }

  function applyAgeHour(hour: number): void {
    applyAgeDeg(cefrHourToAngle(hour))
    enterPickLevelPhase()
  }

  function initDefaultSelection(): void {
    applyAgeDeg(0)
    phase.value = 'pick-age'
  }

  /** A learner's own age stays. */
  function chooseBand(ageKey: string): void {
    const slot = slots.value.find(each => each.key === ageKey)
    if (slot && !isLocked.value) applyAgeHour(slot.hour)
  }

  function matchLevelToAge(): void {
    if (levelHour.value !== ageSlot.value.hour && !tour.isRunning) {
      showToast(t('cefrPage.toastMatchedLevel'), { duration: 1200 })
    }
    levelHour.value = ageSlot.value.hour
    enterPickLevelPhase()
  }

  // Only another learner or age counts, so a level chosen by hand outlasts every reload of the profiles.
  watch(
    () => JSON.stringify(lockedAge()),
    () => isLocked.value && applyAgeHour(lockedAge()!.hour),
    { flush: 'sync', immediate: true },
  )

  /** The test's band follows the chosen level, not the age. */
  function examQuery() {
    const { cefr, cefrNote } = levelSlot.value
    const bankKey = resolveCefrBankKey(age.value.key, cefr)
    const band = findCefrBandSlot(bankKey)
    return {
      ageKey: band && 'key' in band ? band.key : bankKey || age.value.key,
      cefrLevel: cefr,
      cefrNote,
      ageLabel: band?.hourLabel || band?.rangeLabel || age.value.label,
    }
  }

  return reactive({
    slots,
    isLocked,
    picksLevel: computed(() => phase.value === 'pick-level'),
    age,
    ageSlot,
    levelSlot,
    loadBandMeta,
    enterPickAgePhase,
    enterPickLevelPhase,
    applyAgeDeg,
    applyAgeHour,
    applyLevelHour: (hour: number) => void (levelHour.value = hour),
    initDefaultSelection,
    chooseBand,
    matchLevelToAge,
    examQuery,
  })
}
