/** The ways into the back office, for the profile tab and the staff hub. */
import { pageUrl, pushPage, type PageUrl } from '@/phone/pages'

/**
 * `satisfies` checks each path as a PageUrl, while `as const` keeps the exact texts. Three entries
 * lead to the commission page and differ in the `tab` query: none, "ledger" or "payout".
 */
const ADMIN_ENTRY_ROUTES = {
  admin: '/subPkgAdmin/admin/admin',
  'user-manage': '/subPkgAdminExtra/user-manage/user-manage',
  'order-manage': '/subPkgAdminExtra/admin-order-manage/admin-order-manage',
  'cefr-bank': '/subPkgCefr/cefr-bank-manage/cefr-bank-manage',
  'teaching-material': '/subPkgAdmin/teaching-material-manage/teaching-material-manage',
  'packing-list': '/subPkgAdminExtra/admin-packing-list/admin-packing-list',
  'system-settings': '/subPkg/system-settings/system-settings',
  'app-update': '/subPkgAdminExtra/admin-app-update/admin-app-update',
  commission: '/subPkgAdminExtra/admin-commission/admin-commission',
  'affiliate-agents': '/subPkgAdminExtra/admin-affiliate-agents/admin-affiliate-agents',
  'affiliate-commissions': '/subPkgAdminExtra/admin-commission/admin-commission?tab=ledger',
  'affiliate-withdrawals': '/subPkgAdminExtra/admin-commission/admin-commission?tab=payout',
  'mdac-submit': '/subPkgAdmin/admin-mdac-submit/admin-mdac-submit',
} as const satisfies Record<string, PageUrl>

/**
 * Follows the table, so a new row there is accepted by openAdminEntry at once.
 */
export type AdminEntry = keyof typeof ADMIN_ENTRY_ROUTES

/** `initNav` is the list on which the data page ("admin") opens. */
export function openAdminEntry(entry: AdminEntry, { initNav = '' } = {}): void {
  // `initNav` becomes the query `nav` for "admin" and is ignored for other entries. The promise is
  // dropped, so a caller doesn't learn how the navigation ended.
  void pushPage(entry === 'admin' ? pageUrl(ADMIN_ENTRY_ROUTES.admin, { nav: initNav }) : ADMIN_ENTRY_ROUTES[entry])
}
