/** The stay step: a preset hotel, or an address from which state, city and postcode follow where no person has set them. */
import { ref, shallowRef, watch } from 'vue'
import { latestOnly } from '@/base/latest'
import {
  MDAC_ADDRESS_UNRECOGNIZED_NOTICE,
  MDAC_PLACE_FIELDS,
  placeToFill,
  type MdacPlace,
  type MdacPlaceField,
} from '@/model/arrival-card/address'
import type { PresetHotel } from '@/model/arrival-card/preset-hotels'
import { localText, t } from '@/locale/lookup'
import { showToast } from '@/phone/layers/feedback'
import { onPageUnload, usePageTimers } from '@/phone/pages'
import { lookUpAddress } from './address-lookup'
import { createHandSetPlace } from './hand-set-place'
import type { FormChanges } from './input-rules'
import type { OpenForm } from './use-open-form'

const AFTER_TYPING_MS = 800
const AFTER_LEAVING_MS = 200
/** A slow line holds nobody up for longer. */
const PATIENCE_MS = 5000

type AddressLines = [address1: string, address2: string]

/** In the language of the moment. */
type Note = () => string

const PLACE_WAS_GUESSED: Note = () => localText(MDAC_ADDRESS_UNRECOGNIZED_NOTICE)
const PLEASE_CHECK: Note = () => t('arrivalForm.placeUnknown')
const seemsToBeIn =
  ({ postcode, city, state }: MdacPlace): Note =>
  () =>
    t('arrivalForm.placeElsewhere', { place: [postcode, city, state].filter(Boolean).join(', ') })

export function useStay({ form, generation, edit }: OpenForm) {
  const { later } = usePageTimers()
  const hotel = shallowRef<PresetHotel>()
  const addressResolving = ref(false)
  const addressHint = shallowRef<Note>()
  const addressResolveNotice = shallowRef<Note>()
  const latest = latestOnly()
  let cancelScheduled = () => {}
  /** The address has changed since it was last looked up. */
  let isLookupDue = false
  let changedAt = 0

  const linesOf = (): AddressLines => [form.address1.trim(), form.address2.trim()]

  const byHand = createHandSetPlace(form)
  /** The address before it was edited here, until a look-up has told what a person had set for it. */
  let stored: AddressLines | undefined = linesOf()
  let isEdited = false
  /** Set by hand since the notes came up. */
  const checked = new Set<MdacPlaceField>()

  /** Also drops the answer of a lookup that is under way. */
  function stopLookup(): void {
    cancelScheduled()
    latest.cancel()
    addressResolving.value = false
  }

  function showNotes(notes: { hint?: Note; notice?: Note } = {}): void {
    addressHint.value = notes.hint
    addressResolveNotice.value = notes.notice
    checked.clear()
  }

  /** What stands in the form belongs together. */
  function settle(): void {
    stopLookup()
    hotel.value = undefined
    showNotes()
    byHand.clear()
    stored = linesOf()
    isEdited = isLookupDue = false
  }
  watch(generation, settle, { flush: 'sync' })
  onPageUnload(stopLookup)

  function scheduleLookup(ms: number): void {
    cancelScheduled()
    if (isLookupDue) cancelScheduled = later(() => void resolveAddress(), ms)
  }

  async function resolveAddress(): Promise<void> {
    const [line1, line2] = linesOf()
    const { postcode } = form
    showNotes()
    isLookupDue = Boolean(line1 || line2)
    if (!isLookupDue) return stopLookup()
    const isCurrent = latest.begin()
    addressResolving.value = true
    const byItself = lookUpAddress(line1, line2)
    const [told, toldWithPostcode, toldBefore] = await Promise.all([
      byItself,
      postcode ? lookUpAddress(line1, `${line2} ${postcode}`.trim()) : byItself,
      stored && lookUpAddress(...stored),
    ])
    if (!isCurrent()) return
    addressResolving.value = false
    isLookupDue = linesOf().join() !== [line1, line2].join()
    scheduleLookup(AFTER_TYPING_MS)
    if (stored && toldBefore) byHand.recognizeStored(stored[0], toldBefore.place)
    stored = undefined
    const found = byHand.moveTo(line1, told, postcode === form.postcode ? toldWithPostcode : told)
    const changes = placeToFill(form, found, byHand)
    const isFilled = MDAC_PLACE_FIELDS.some(field => changes[field] && changes[field] !== form[field])
    edit(changes)

    const { place, hint } = told.isGuess ? found : told
    const isNamed = Boolean(place.postcode && `${line1} ${line2}`.includes(place.postcode))
    if (found.isGuess) {
      const isChecked = MDAC_PLACE_FIELDS.every(field => form[field] && byHand.isFor(line1, field))
      showNotes({ notice: isFilled ? PLACE_WAS_GUESSED : isChecked ? undefined : PLEASE_CHECK })
      if (isFilled) showToast(PLACE_WAS_GUESSED(), { duration: 3500 })
    } else if ((place.state && place.state !== form.state) || (isNamed && place.postcode !== form.postcode)) {
      showNotes({ notice: seemsToBeIn({ ...place, postcode: isNamed ? place.postcode : '' }) })
    } else if (MDAC_PLACE_FIELDS.every(field => !place[field] || place[field] === form[field])) {
      showNotes({ hint })
    }
  }

  function changeAddress(lines: FormChanges): void {
    if (!isEdited) stored = linesOf()
    isEdited = isLookupDue = true
    changedAt = Date.now()
    edit(lines)
  }

  function typeAddress(lines: FormChanges): void {
    hotel.value = undefined
    changeAddress(lines)
    scheduleLookup(AFTER_TYPING_MS)
  }

  async function takeScannedAddress(lines: FormChanges): Promise<void> {
    settle()
    changeAddress(lines)
    await resolveAddress()
  }

  function leaveHotel(): void {
    if (hotel.value) showNotes()
    hotel.value = undefined
  }

  function setPlace(field: MdacPlaceField, value: string): void {
    if (value) byHand.set(field, stored ? '' : form.address1.trim())
    else byHand.delete(field)
    checked.add(field)
    addressHint.value = undefined
    // A note about the address stays until all three have been seen to.
    if (checked.size === MDAC_PLACE_FIELDS.length) showNotes()
    leaveHotel()
    edit({ [field]: value })
  }

  function pickAccommodation(accommodation: string): void {
    leaveHotel()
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
    isPlaceComing: () => isLookupDue && linesOf().some(Boolean) && Date.now() - changedAt < PATIENCE_MS,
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
