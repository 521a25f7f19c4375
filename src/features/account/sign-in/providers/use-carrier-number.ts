import { onUnmounted, shallowRef } from 'vue'
import { onNetworkChange } from '@/phone/network/network'
import { usePage, usePageTimers } from '@/phone/pages'
import { askCarrierForNumber, canAskCarrier, type CarrierNumber } from './carrier-sign-in'

const CHECK_MS = 700

/** Null as long as the carrier can't vouch for a number. No phone tells when that changes, so it is asked again. */
export function useCarrierNumber() {
  const carrierNumber = shallowRef<CarrierNumber | null>(null)
  const { look } = usePage()
  let asking = false

  async function check(): Promise<void> {
    if (!look.front || asking) return
    if (!canAskCarrier()) carrierNumber.value = null
    if (!canAskCarrier() || carrierNumber.value) return
    asking = true
    const answer = await askCarrierForNumber().catch(() => null)
    carrierNumber.value = canAskCarrier() ? answer : null
    asking = false
  }

  void check()
  usePageTimers().every(() => void check(), CHECK_MS)
  onUnmounted(onNetworkChange(() => void check()))
  return carrierNumber
}
