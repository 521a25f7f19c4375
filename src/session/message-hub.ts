/** Which section the customer-service tab of staff shows next. */
import { routePathOf, switchTab } from '@/phone/pages'
import { storage } from '@/phone/storage/storage'
import { DOCKED_PAGES, type MsgHubSection } from '@/routes/page-table'

const MSG_HUB_SECTION_KEY = 'msg_hub_section'
export const MSG_HUB_TAB = '/pages/customer-service/customer-service'

/** The section of a page that stands docked there; undefined for every other page. */
export function dockedSectionOf(route: string): MsgHubSection | undefined {
  const path = routePathOf(route)
  return Object.hasOwn(DOCKED_PAGES, path) ? DOCKED_PAGES[path as keyof typeof DOCKED_PAGES] : undefined
}

export const isMsgHubDockRoute = (route: string): boolean => dockedSectionOf(route) !== undefined

/** Anything but a section forgets the stored one. */
export function setPendingMsgHubSection(section: string): void {
  if (section === 'workbench' || section === 'mdac') storage.set(MSG_HUB_SECTION_KEY, section)
  else storage.remove(MSG_HUB_SECTION_KEY)
}

/** Read once, then forgotten; "cs" when none was set. */
export function consumePendingMsgHubSection(): MsgHubSection | 'cs' {
  const section = storage.get(MSG_HUB_SECTION_KEY)
  storage.remove(MSG_HUB_SECTION_KEY)
  return section === 'workbench' || section === 'mdac' ? section : 'cs'
}

export function redirectToMsgHubWorkbench(): void {
  setPendingMsgHubSection('workbench')
  void switchTab(MSG_HUB_TAB)
}

export function redirectToMsgHubMdac(): void {
  setPendingMsgHubSection('mdac')
  void switchTab(MSG_HUB_TAB)
}
