import { appEventBus } from '@/base/event-bus'
import { getNetworkType, onNetworkChange } from '@/phone/network/network'

/** A network that has just come up often goes once more before it stays. */
const SETTLING_MS = 1200

/** Tells the app once the network is back. */
export function watchNetworkRecovery(): void {
  let wasOnline = getNetworkType() !== 'none'
  let timer: ReturnType<typeof setTimeout> | undefined
  onNetworkChange(type => {
    const isOnline = type !== 'none'
    if (isOnline && !wasOnline) {
      clearTimeout(timer)
      timer = setTimeout(() => appEventBus.emit('home_network_recovered'), SETTLING_MS)
    }
    wasOnline = isOnline
  })
}
