/** Web pages that the app opens inside of itself. */
import { toNumber } from '@/base/fields'
import { getAppLocale, t } from '@/locale/lookup'
import { buildMapSearchUrl } from '@/model/institution/map-links'
import { openOutside } from '@/phone/device/device'
import { showActionSheet, showToast } from '@/phone/layers/feedback'
import { pageUrl, pushPage } from '@/phone/pages'
import { storage } from '@/phone/storage/storage'
import { productSite } from '../share/share-links'

/** By the index that the phone remembers as its choice. */
const MAP_APPS = ['instDetail.googleMaps', 'instDetail.amap', 'instDetail.baiduMaps', 'instDetail.tencentMaps'] as const

export function openWebPage(url: string): void {
  pushPage(pageUrl('/subPkg/common-webview/common-webview', { url })).catch(() => openOutside(url))
}

/** What people agree to. The page begins in the language of the app. */
export function legalPageUrl(page: 'terms' | 'privacy', from?: 'login'): string {
  return `${productSite()}/${page}${from ? `?from=${from}` : ''}${getAppLocale() === 'en' ? '#en' : ''}`
}

function openMapSearch(index: number, address: string): void {
  openWebPage(buildMapSearchUrl(index, address))
}

/** Shows an address in the map app of the person's choice. `onCopy` is what the last entry of the choice does. */
export async function openAddressInMaps(address: string, { onCopy }: { onCopy?: () => unknown } = {}): Promise<void> {
  const place = address.trim()
  if (!place) return showToast(t('instDetail.noAddress'))
  // No page sets it: a phone may come with one.
  const usual = toNumber(storage.get('defaultNavApp')) ?? -1
  if (usual in MAP_APPS) return openMapSearch(usual, place)
  const choice = [...MAP_APPS.map(key => t(key)), t('instDetail.copyAddress')]
  const chosen = await showActionSheet(choice).catch(() => -1)
  if (chosen in MAP_APPS) openMapSearch(chosen, place)
  else if (chosen >= 0) await onCopy?.()
}
