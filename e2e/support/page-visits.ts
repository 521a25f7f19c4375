/** How each page of the page table can be opened, for the journey through every page and for measurements. */
import { PAGE_TABLE, type PagePath } from '@/routes/page-table'
import type { Account } from './sessions'
import { OWN_SCHOOL } from './school-changes'

export interface PageVisit {
  /** By default the admin on staff pages and the parent on all others. Null is a guest. */
  readonly as?: Extract<Account, string> | null
  /** "id=101" */
  readonly query?: string
  /** Where a page that only forwards ends up. */
  readonly leadsTo?: PagePath
}

/** Only pages that need something have a line. A list opens a page in several ways. */
const SPECIAL_VISITS: Partial<Record<PagePath, PageVisit | readonly PageVisit[]>> = {
  // Home and links
  'pages/share-open/share-open': { leadsTo: 'pages/index/index' },
  'subPkg/common-webview/common-webview': { query: 'url=%2Fterms' },

  // A school's page
  'subPkg/institution-detail/institution-detail': { query: 'id=101' },

  // Signing in
  'subPkg/login/login': { as: null },
  'subPkg/forgot-password/forgot-password': { as: null },
  'subPkg/aliyun-captcha/aliyun-captcha': { as: null },

  // Account
  'subPkg/avatar-crop/avatar-crop': { query: 'src=/covers/art.svg' },
  'subPkg/account-deletion-pending/account-deletion-pending': { as: 'leaving' },

  // Enrollment and orders

  // Chat
  'subPkg/chat-image-preview/chat-image-preview': { leadsTo: 'pages/index/index' },
  'subPkgExtra/institution-cs-chat/institution-cs-chat': { query: `id=${OWN_SCHOOL}` },

  // Messages
  'pages/customer-service/customer-service': [
    {},
    { as: null },
    { as: 'agent' },
    { as: 'merchant' },
    { as: 'promoter' },
    { as: 'admin' },
  ],

  // Chat settings
  'subPkgAdmin/merchant-cs-settings/merchant-cs-settings': { as: 'merchant', query: `id=${OWN_SCHOOL}` },
  'subPkgAdmin/sport-hub-cs-settings/sport-hub-cs-settings': { as: 'admin', query: 'id=531' },
  'subPkg/affiliate-cs-settings/affiliate-cs-settings': { as: 'promoter' },

  // Arrival card
  'subPkgAdmin/admin-mdac-submit/admin-mdac-submit': { leadsTo: 'pages/customer-service/customer-service' },

  // Level test and learners
  'subPkgCefr/cefr-assessment/exam': { query: 'ageKey=5-6' },
  'subPkgCefr/cefr-assessment/result': { leadsTo: 'pages/index/index' },

  // Reviews
  'subPkg/institution-reviews/institution-reviews': { query: 'id=101' },
  'subPkg/hub-reviews/hub-reviews': { query: 'id=511' },
  'subPkg/institution-review-write/institution-review-write': [
    { query: 'id=104' },
    { query: 'id=101&mode=followup' },
    { query: 'id=113&mode=edit' },
  ],
  'subPkg/hub-review-write/hub-review-write': {
    query: 'id=511',
    leadsTo: 'subPkg/institution-review-write/institution-review-write',
  },

  // Services
  'subPkg/hub-detail/hub-detail': [{ query: 'id=531&sub=swim' }, { query: 'id=561' }],

  // Favourites and history

  // Travel
  'subPkgTravel/travel-packing/travel-packing': { leadsTo: 'subPkgTravel/travel-guide/travel-guide' },
  'subPkgTravel/travel-transfer/travel-transfer': [{}, { query: 'type=dropoff' }],

  // Promotion
  'pages/affiliate-promo/affiliate-promo': [{}, { as: null }, { as: 'promoter' }],
  'subPkgExtra/affiliate-apply/affiliate-apply': [{}, { as: 'promoter' }],
  'subPkgAdminExtra/admin-commission/admin-commission': [{}, { query: 'tab=ledger' }, { query: 'tab=payout' }],

  // Workbench and merchants
  'subPkgAdmin/admin-workbench/admin-workbench': { as: 'admin', leadsTo: 'pages/customer-service/customer-service' },
  'subPkgAdmin/merchant-reviews/merchant-reviews': { as: 'merchant', query: `id=${OWN_SCHOOL}` },
  'subPkgAdmin/mine-sport-cs-hubs/mine-sport-cs-hubs': { as: 'sportAgent' },
  'subPkgAdmin/merchant/merchant': { as: 'merchant' },

  // Content admin
  'subPkgAdmin/admin/admin': [{}, { as: 'supervisor', query: 'nav=intl-school' }],
  'subPkgAdmin/hub-edit/hub-edit': [{ query: 'module=travel&sub=weekend' }, { query: 'id=531&module=sport&sub=swim' }],

  // Institution editor
  'subPkgAdmin/institution-edit/institution-edit': [
    { as: 'merchant', query: `id=${OWN_SCHOOL}` },
    { query: 'id=101&admin=1' },
  ],

  // Operations

  // User admin
  'subPkg/account-manage/account-manage': { leadsTo: 'subPkgAdminExtra/user-manage/user-manage' },
}

const wanted = (process.env.PAGES ?? '').split(',')

/** In the order of the page table. The setting PAGES=travel,mdac keeps only the paths that hold one of these words. */
export const PAGE_VISITS = PAGE_TABLE.filter(({ path }) => wanted.some(word => path.includes(word))).flatMap(page => {
  const { path } = page
  const as: PageVisit['as'] = 'for' in page && page.for !== 'users' ? 'admin' : 'parent'
  return [SPECIAL_VISITS[path] ?? {}].flat().map(visit => ({
    as,
    leadsTo: path as PagePath,
    address: visit.query ? `/${path}?${visit.query}` : `/${path}`,
    ...visit,
  }))
})
