/** The bands in force: the list last received from the server, else the built-in table. It outlives every account. */
import type { BandListAnswer } from '@/model/level-test/bank-answers'
import {
  CEFR_BAND_TABLE,
  CEFR_BUILTIN_BAND_SLOTS,
  displayLevelOf,
  normalizeCefrLevelText,
  toCefrBands,
  toCefrBandSlots,
  type CefrBand,
  type CefrBandSlot,
  type CefrLevelSlot,
} from '@/model/level-test/bands'
import { listBands } from '@/model/level-test/calls'
import { isBetweenHoursOf, nearestHourAmong } from '@/model/level-test/dial'
import { storage } from '@/phone/storage/storage'
import { cefrPublicGet } from './public-reads'

const STORAGE_KEY = 'cefr_band_runtime_v1'
const DEFAULT_TIME_LIMIT_MIN = 20

/**
 * Empty until bands have been stored or read from storage in this run.
 */
let received: readonly CefrBand[] = []

/** Empty after any failure. */
export function fetchCefrBandList(): Promise<CefrBand[]> {
  // A failure becomes an empty list, which `storeCefrRuntimeBands` ignores, so passing it on does
  // not wipe the bands in force.
  return cefrPublicGet<BandListAnswer>(listBands.path).then(
    answer => toCefrBands(answer.list),
    () => [],
  )
}

/** Never empty. */
function getCefrRuntimeBands(): readonly CefrBand[] {
  // What comes from storage passes through the same conversion as a server answer. While nothing
  // usable is there, each call looks again.
  if (!received.length) received = toCefrBands(storage.get(STORAGE_KEY))
  return received.length ? received : CEFR_BAND_TABLE
}

export function storeCefrRuntimeBands(bands: readonly CefrBand[]): void {
  if (!bands.length) return
  received = bands
  storage.set(STORAGE_KEY, bands)
}

export function findRuntimeCefrBand(key: string): CefrBand | undefined {
  // Accepts an age key or a bank key; an empty key finds nothing.
  return key ? getCefrRuntimeBands().find(band => band.ageKey === key || band.bankKey === key) : undefined
}

function findCefrBand(key: string): CefrBand | undefined {
  // A key that the bands in force lack may still be in the built-in table, which is searched by
  // age key alone.
  return findRuntimeCefrBand(key) ?? CEFR_BAND_TABLE.find(band => band.ageKey === key.trim())
}

/** The twelve standard keys are answered from the built-in table, whatever the server says. */
export function findCefrBandSlot(key: string): CefrBandSlot | CefrBand | undefined {
  return CEFR_BUILTIN_BAND_SLOTS.find(slot => slot.key === key) ?? findCefrBand(key)
}

export function cefrTimeLimitSec(key: string): number {
  // In seconds. A missing limit or one of 0 becomes 20 minutes, so 1200.
  return 60 * (findCefrBand(key)?.timeLimitMin || DEFAULT_TIME_LIMIT_MIN)
}

export function getCefrBandSlots(): CefrBandSlot[] {
  return toCefrBandSlots(getCefrRuntimeBands())
}

function slotAtHour<Slot extends CefrLevelSlot>(slots: readonly Slot[], hour?: number): Slot {
  // No hour, or 0, means 12 o'clock. An hour without a slot gives the first one, so the list must
  // not be empty.
  return slots.find(slot => slot.hour === (hour || 12)) ?? slots[0]!
}

function cefrBandAtHour(hour?: number): CefrBandSlot {
  return slotAtHour(getCefrBandSlots(), hour)
}

function nearestCefrHour(angle: number): number {
  return nearestHourAmong(getCefrRuntimeBands(), angle)
}

function isBetweenCefrHours(angle: number): boolean {
  return isBetweenHoursOf(getCefrRuntimeBands(), angle)
}

/**
 * On an hour the slot's own key is the answer. Between hours the key is built from the nearest
 * slot: `ageYears` 7 gives "7-8", while hour 12 gives "5-below" and hour 11 "15-plus". A slot
 * without years counts as 5, which gives "5-6".
 */
export function cefrAgeKeyFromAngle(angle: number): string {
  const hour = nearestCefrHour(angle)
  const slot = cefrBandAtHour(hour)
  if (!isBetweenCefrHours(angle)) return slot.key
  if (hour === 12) return '5-below'
  const years = slot.ageYears || 5
  return hour === 11 ? '15-plus' : `${years}-${years + 1}`
}

/**
 * A key that no band knows comes back unchanged.
 */
export function cefrBankKeyForAge(key: string): string {
  return findCefrBand(key)?.bankKey || key
}

/**
 * Both sides are normalized before they are compared. The result is "" for an unknown level, and
 * `resolveCefrBankKey` relies on that to fall back to the age.
 */
export function cefrBankKeyForLevel(levelText: string): string {
  const level = normalizeCefrLevelText(levelText)
  if (!level) return ''
  return getCefrRuntimeBands().find(band => normalizeCefrLevelText(displayLevelOf(band)) === level)?.bankKey ?? ''
}

/** A chosen level wins over the age. */
export function resolveCefrBankKey(ageKey: string, levelText = ''): string {
  return cefrBankKeyForLevel(levelText) || cefrBankKeyForAge(ageKey)
}
