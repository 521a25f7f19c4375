/** The stay step: a preset hotel, or an address from which state, city and postcode follow where no person has set them. */
import { ref, shallowRef, watch } from 'vue'
import { latestOnly } from '@/base/latest'
import {
  MDAC_ADDRESS_UNRECOGNIZED_NOTICE,
  MDAC_PLACE_FIELDS,
  isSameAddress,
  placeToFill,
  type MdacPlace,
  type MdacPlaceField,
} from '@/model/arrival-card/address'
import type { PresetHotel } from '@/model/arrival-card/preset-hotels'
import { localText, t } from '@/locale/lookup'
import { showToast } from '@/phone/layers/feedback'
import { onPageUnload, usePageTimers } from '@/phone/pages'
import { lookUpAddress, type AddressFinding } from './address-lookup'
import type { FormChanges } from './input-rules'
import type { OpenForm } from './use-open-form'

const AFTER_TYPING_MS = 800
const AFTER_LEAVING_MS = 200

type AddressLines = [address1: string, address2: string]

/** In the language of the moment. */
type Note = () => string

const PLACE_WAS_GUESSED: Note = () => localText(MDAC_ADDRESS_UNRECOGNIZED_NOTICE)
const PLEASE_CHECK: Note = () => t('arrivalForm.placeUnknown')

export function useStay({ form, generation, edit }: OpenForm) {
  const { later } = usePageTimers()
  const hotel = shallowRef<PresetHotel>()
  const addressResolving = ref(false)
  const addressHint = shallowRef<Note>()
  const addressResolveNotice = shallowRef<Note>()
  /** What was set by hand, with the address as it stood then: typing on leaves it that address. */
  const byHand = new Map<MdacPlaceField, string>()
  /** What an address here has told last. */
  let told: MdacPlace = {}
  /** The address before it was edited, while a look-up is due. State, city and postcode still belong to it. */
  let origin: { lines: AddressLines; finding?: AddressFinding } | undefined
  const latest = latestOnly()
  let cancelScheduled = () => {}

  const linesOf = (): AddressLines => [form.address1.trim(), form.address2.trim()]
  const addressOf = (lines = linesOf()) => lines.join('\n').trim()

  /** Also drops the answer of a lookup that is under way. */
  function stopLookup(): void {
    cancelScheduled()
    latest.cancel()
    addressResolving.value = false
  }

  function showNotes(notes: { hint?: Note; notice?: Note } = {}): void {
    addressHint.value = notes.hint
    addressResolveNotice.value = notes.notice
  }

  /** What stands in the form belongs together. */
  function settle(): void {
    stopLookup()
    hotel.value = undefined
    byHand.clear()
    told = {}
    showNotes()
    origin = undefined
  }
  watch(generation, settle, { flush: 'sync' })
  onPageUnload(stopLookup)

  function scheduleLookup(ms: number): void {
    cancelScheduled()
    if (origin) cancelScheduled = later(() => void resolveAddress(), ms)
  }

  /** Another address lets go what was set by hand for the one before, a correction only when it tells a new state. */
  function moveTo({ place, isGuess }: AddressFinding): void {
    const address = addressOf()
    const isElsewhere = !isGuess && told.state && place.state && ![told.state, form.state].includes(place.state)
    for (const [field, earlier] of byHand) {
      // What is left in the midst of a correction, or the first letters of another address, say nothing yet.
      if (earlier.includes(address)) continue
      if (address.includes(earlier) || (!isElsewhere && isSameAddress(earlier, address))) byHand.set(field, address)
      else if (!isGuess) byHand.delete(field)
    }
    if (!isGuess) told = place
  }

  async function resolveAddress(): Promise<void> {
    const lines = linesOf()
    if (!lines.some(Boolean)) return settle()
    const isCurrent = latest.begin()
    addressResolving.value = true
    showNotes()
    const { lines: oldLines, finding } = origin ?? { lines: ['', ''] }
    const [before, found] = await Promise.all([finding ?? lookUpAddress(...oldLines), lookUpAddress(...lines)])
    if (!isCurrent()) return
    addressResolving.value = false
    const hasTypedOn = linesOf().join('\n') !== lines.join('\n')
    origin = hasTypedOn ? { lines, finding: found } : undefined
    const { place, hint, isGuess = false } = found
    if (!before.isGuess) told = { ...before.place, ...told }
    moveTo(found)
    const isCorrected = !before.isGuess && isSameAddress(addressOf(oldLines), addressOf(lines))
    const changes = placeToFill(form, place, { before: isCorrected ? before.place : {}, isGuess, byHand })
    const isFilled = MDAC_PLACE_FIELDS.some(field => changes[field] && changes[field] !== form[field])
    const isChecked = MDAC_PLACE_FIELDS.every(field => byHand.get(field) === addressOf() && form[field])
    const notice = isFilled ? PLACE_WAS_GUESSED : isChecked ? undefined : PLEASE_CHECK
    edit(changes)
    const isAsFound = MDAC_PLACE_FIELDS.every(field => !place[field] || form[field] === place[field])
    showNotes({ hint: isAsFound ? hint : undefined, notice: isGuess ? notice : undefined })
    if (isGuess && isFilled) showToast(PLACE_WAS_GUESSED(), { duration: 3500 })
  }

  function typeAddress(lines: FormChanges): void {
    hotel.value = undefined
    origin ??= { lines: linesOf() }
    edit(lines)
    scheduleLookup(AFTER_TYPING_MS)
  }

  async function takeScannedAddress(lines: FormChanges): Promise<void> {
    settle()
    origin = { lines: linesOf() }
    edit(lines)
    await resolveAddress()
  }

  function setPlace(field: MdacPlaceField, value: string): void {
    byHand.set(field, addressOf())
    hotel.value = undefined
    showNotes()
    edit({ [field]: value })
  }

  function pickAccommodation(accommodation: string): void {
    hotel.value = undefined
    edit({ accommodation })
  }

  function pickHotel(chosen: PresetHotel): void {
    const { accommodation, address1, postcode, state, city, nameZh, nameEn } = chosen
    edit({ accommodation, address1, address2: '', postcode, state, city })
    settle()
    hotel.value = chosen
    showNotes({ notice: () => t('arrivalForm.hotelFilled', { hotel: localText([nameZh, nameEn]) }) })
    showToast(t('arrivalForm.stayInfoFilled'), { icon: 'success', duration: 1600 })
  }

  return {
    hotel,
    addressResolving,
    addressHint,
    addressResolveNotice,
    settle,
    typeAddress,
    takeScannedAddress,
    setPlace,
    pickAccommodation,
    pickHotel,
    onAddressBlur: () => scheduleLookup(AFTER_LEAVING_MS),
  }
}

export type Stay = ReturnType<typeof useStay>
