import { getAppLocale } from '@/locale/lookup'
import { productSite } from '@/shell/share/share-links'

/** What people agree to when they sign in. */
export function legalPageUrl(page: 'terms' | 'privacy'): string {
  return `${productSite()}/${page}?from=login${getAppLocale() === 'en' ? '#en' : ''}`
}
