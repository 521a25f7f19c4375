import { openOutside } from '../../../phone/device'
import { pushPage } from '../../../phone/pages'
import { productSite } from '../../../shell/share-links'

/** What people agree to when they sign in. */
export function legalPageUrl(page: 'terms' | 'privacy'): string {
  return `${productSite()}/${page}?from=login`
}

export function openWebPage(url: string): void {
  pushPage(`/subPkg/common-webview/common-webview?url=${encodeURIComponent(url)}`).catch(() => openOutside(url))
}
