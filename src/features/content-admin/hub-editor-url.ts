import { pageUrl, type PageUrl } from '@/phone/pages'

/** Without an id the editor begins a new service. */
export function hubEditorUrl(module: string, sub: string, id?: number): PageUrl {
  return pageUrl('/subPkgAdmin/hub-edit/hub-edit', { id, module, sub })
}
