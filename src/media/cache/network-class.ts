import { getNetworkType } from '@/phone/network/network'

export type NetworkClass = 'wifi' | 'cellular' | 'unknown'

export function classifyNetworkType(type: string): NetworkClass {
  if (/^(wifi|ethernet)$/i.test(type)) return 'wifi'
  return /^(none|unknown|)$/i.test(type) ? 'unknown' : 'cellular'
}

export function getNetworkClass(): NetworkClass {
  return classifyNetworkType(getNetworkType())
}

/** Whether downloading ahead costs a person nothing, as far as the phone tells. */
export function isFreeNetworkForPrefetch(): boolean {
  return getNetworkClass() !== 'cellular'
}
