/** The stay step: a preset hotel, or an address from which state, city and postcode follow until one is set by hand. */
import { ref, shallowRef, watch } from 'vue'
import { latestOnly } from '@/base/latest'
import { MDAC_ADDRESS_UNRECOGNIZED_NOTICE } from '@/model/arrival-card/address'
import type { PresetHotel } from '@/model/arrival-card/preset-hotels'
import { showToast } from '@/phone/layers/feedback'
import { onPageUnload, usePageTimers } from '@/phone/pages'
import { lookUpAddress } from './address-lookup'
import { bi } from './field-texts'
import type { FormChanges } from './input-rules'
import type { OpenForm } from './use-open-form'

const AFTER_TYPING_MS = 800
const AFTER_LEAVING_MS = 200

export function useStay({ form, generation, edit, pick }: OpenForm) {
  const { later } = usePageTimers()
  const hotel = shallowRef<PresetHotel>()
  const addressResolving = ref(false)
  const addressHint = ref('')
  const addressResolveNotice = ref('')
  let isLocked = false
  const latest = latestOnly()
  let cancelScheduled = () => {}

  /** Also drops the answer of a lookup that is under way. */
  function stopLookup(): void {
    cancelScheduled()
    latest.cancel()
    addressResolving.value = false
  }

  function lock(): void {
    stopLookup()
    isLocked = true
    hotel.value = undefined
    addressResolveNotice.value = ''
  }

  function reset(): void {
    lock()
    isLocked = false
    addressHint.value = ''
  }
  watch(generation, reset, { flush: 'sync' })
  onPageUnload(stopLookup)

  function scheduleLookup(ms: number): void {
    if (isLocked) return
    cancelScheduled()
    cancelScheduled = later(() => void resolveAddress(), ms)
  }

  async function resolveAddress(): Promise<void> {
    const [address1, address2] = [form.address1.trim(), form.address2.trim()]
    if (!address1 && !address2) return reset()
    const isCurrent = latest.begin()
    addressResolving.value = true
    addressResolveNotice.value = ''
    const { changes, hint = '', notice = '' } = await lookUpAddress(address1, address2)
    if (!isCurrent()) return
    addressResolving.value = false
    addressHint.value = hint
    addressResolveNotice.value = notice
    edit(changes)
    if (notice) showToast(MDAC_ADDRESS_UNRECOGNIZED_NOTICE, { duration: 3500 })
  }

  function typeAddress(lines: FormChanges): void {
    hotel.value = undefined
    isLocked = false
    edit(lines)
    scheduleLookup(AFTER_TYPING_MS)
  }

  async function takeScannedAddress(lines: FormChanges): Promise<void> {
    reset()
    edit(lines)
    await resolveAddress()
  }

  function typePostcode(postcode: string): void {
    lock()
    addressHint.value = ''
    edit({ postcode })
  }

  function pickPlace(place: FormChanges): void {
    if (pick(place)) lock()
  }

  function pickAccommodation(accommodation: string): void {
    if (pick({ accommodation })) hotel.value = undefined
  }

  function pickHotel(chosen: PresetHotel): void {
    const { accommodation, address1, postcode, state, city, nameZh, nameEn } = chosen
    if (!pick({ accommodation, address1, address2: '', postcode, state, city })) return
    lock()
    hotel.value = chosen
    addressHint.value = ''
    addressResolveNotice.value = bi(`已填入 ${nameZh}，请核对后提交`, `Filled ${nameEn} — please review`)
    showToast(bi('已自动填写住宿信息', 'Stay info filled'), { icon: 'success', duration: 1600 })
  }

  return {
    hotel,
    addressResolving,
    addressHint,
    addressResolveNotice,
    reset,
    typeAddress,
    takeScannedAddress,
    typePostcode,
    pickPlace,
    pickAccommodation,
    pickHotel,
    onAddressBlur: () => scheduleLookup(AFTER_LEAVING_MS),
  }
}

export type Stay = ReturnType<typeof useStay>
