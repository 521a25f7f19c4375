/*
 * Holds one row for each page, and derives from these rows the types by which other code names a
 * page. `AppRoute` says what a row may contain; `satisfies` checks the rows against it, while `as
 * const` keeps each path as a literal. `PagePath` gathers those literals, limits the keys of
 * `DOCKED_PAGES`, and reaches the phone layer through the module declaration at the end. A new row
 * therefore makes its path known to the types by itself, and removing the row of a docked page
 * stops the compilation at `DOCKED_PAGES`. At run time there are only constants here, with no
 * checks of access.
 */
import type { MessagePair } from '@/locale/family'
import type { MessageKey } from '@/locale/lookup'
import type { PageRoute } from '@/phone/pages'

/** Who a page is for. `session/page-access.ts` knows who belongs to each, and what all others are told. */
export type Audience = 'users' | 'merchants' | 'schools' | 'staff' | 'admins' | 'sportAgents'

/**
 * Fields that rows use but this type doesn't declare, such as `tab`, `ownBar` or `language`, come
 * from `PageRoute`; a misspelt field is refused by `satisfies`. `title` is a key to look up,
 * whereas `refusals` holds the words themselves, Chinese first. The keys of `refusals` need not
 * repeat `for`: institution-edit is for 'schools' but has words for 'staff' and for 'merchants',
 * and none under 'schools'. So a reader has to expect that the entry for the page's own audience
 * is absent. Rows keep their narrow types, so code that reads an optional field across all rows
 * should take them as `AppRoute`.
 */
export interface AppRoute extends PageRoute {
  /** A page sets a title of its own only where that depends on what it shows. */
  readonly title?: MessageKey
  /** Without it the page is open to guests too. */
  readonly for?: Audience
  /** What the page tells those who don't belong to an audience, where it has words of its own for them. */
  readonly refusals?: Readonly<Partial<Record<Audience, MessagePair>>>
}

/** Every page of the app. The paths are fixed: links, stored keys and the server carry them. */
export const PAGE_TABLE = [
  { path: 'pages/index/index', tab: 0, ownBar: true, pullDown: true },
  { path: 'pages/customer-service/customer-service', title: 'tab.messages', tab: 1, ownBar: true },
  { path: 'pages/affiliate-promo/affiliate-promo', title: 'tab.promo', tab: 2, ownBar: true },
  { path: 'pages/enrollment-cart/enrollment-cart', title: 'cart.title', tab: 3, ownBar: true },
  { path: 'pages/mine/mine', title: 'tab.profile', tab: 4, ownBar: true },
  { path: 'pages/share-open/share-open', background: '#F5F7FA' },

  { path: 'subPkg/enrollment-cart-full/enrollment-cart-full', title: 'cart.title', for: 'users', ownBar: true },
  { path: 'subPkg/mine-settings/mine-settings', title: 'settings.title', for: 'users' },
  { path: 'subPkg/login/login', title: 'login.passwordLoginBtn', ownBar: true },
  { path: 'subPkg/aliyun-captcha/aliyun-captcha', title: 'settings.securityCheck' },
  { path: 'subPkg/forgot-password/forgot-password', title: 'login.forgotPassword' },
  { path: 'subPkg/switch-account/switch-account', title: 'settings.switchAccountTitle', for: 'users' },
  { path: 'subPkg/mine-cache-settings/mine-cache-settings', title: 'settings.cacheSettings', for: 'users' },
  { path: 'subPkg/system-settings/system-settings', title: 'sysSettings.title', for: 'admins' },
  { path: 'subPkg/account-manage/account-manage', for: 'admins' },
  { path: 'subPkg/id-card-appeal/id-card-appeal', title: 'learner.idCardAppeal' },
  { path: 'subPkg/personal-info/personal-info', title: 'personalInfo.title', for: 'users' },
  { path: 'subPkg/bind-email/bind-email', title: 'personalInfo.bindEmailTitle', for: 'users' },
  { path: 'subPkg/enrollment-info/enrollment-info', title: 'settings.studentInfo', for: 'users' },
  { path: 'subPkg/enrollment-list/enrollment-list', title: 'enrollList.title', for: 'users' },
  { path: 'subPkg/avatar-crop/avatar-crop', for: 'users', ownBar: true },
  { path: 'subPkg/change-password/change-password', for: 'users' },
  { path: 'subPkg/phone-verify/phone-verify', title: 'phoneVerify.title', for: 'users', ownBar: true },
  { path: 'subPkg/account-security/account-security', title: 'accountSecurity.title', for: 'users' },
  { path: 'subPkg/account-deletion/account-deletion', title: 'accountDeletion.title', for: 'users' },
  {
    path: 'subPkg/account-deletion-pending/account-deletion-pending',
    title: 'accountDeletion.pendingTitle',
    for: 'users',
  },
  { path: 'subPkg/institution-detail/institution-detail', ownBar: true },
  { path: 'subPkg/chat-image-preview/chat-image-preview', ownBar: true, motion: 'fade-in', background: '#000000' },
  { path: 'subPkg/institution-reviews/institution-reviews', title: 'reviewsPage.studentReviews' },
  { path: 'subPkg/institution-review-write/institution-review-write', title: 'reviewsPage.writeAReview', for: 'users' },
  { path: 'subPkg/hub-review-write/hub-review-write', title: 'reviewsPage.writeAReview' },
  { path: 'subPkg/hub-reviews/hub-reviews', title: 'reviewsPage.allReviews' },
  { path: 'subPkg/mdac-profiles/mdac-profiles', title: 'familyMdac.title', for: 'users', ownBar: true },
  { path: 'subPkg/affiliate-cs-settings/affiliate-cs-settings', title: 'merchantCs.chatSettings', for: 'users' },
  { path: 'subPkg/mdac/mdac', title: 'familyMdac.mdacArriveCard', ownBar: true },
  { path: 'subPkg/mdac-webview/mdac-webview', title: 'familyMdac.mdacRegistration' },
  { path: 'subPkg/mdac-service-notice/mdac-service-notice', title: 'familyMdac.noticeTitle' },
  { path: 'subPkg/common-webview/common-webview', title: 'common.webPage' },
  { path: 'subPkg/hub-detail/hub-detail', title: 'hubDetail.title', ownBar: true },
  { path: 'subPkg/my-favorites/my-favorites', title: 'favoritesPage.title', for: 'users' },
  { path: 'subPkg/favorites-compare/favorites-compare', title: 'cart.toolbarCompare' },
  { path: 'subPkg/my-reviews/my-reviews', title: 'reviewsPage.title', for: 'users', pullDown: true },
  { path: 'subPkg/browse-history/browse-history', title: 'historyPage.title', for: 'users' },

  { path: 'subPkgTravel/travel-guide/travel-guide', title: 'travel.title', for: 'users' },
  { path: 'subPkgTravel/travel-packing/travel-packing', title: 'travel.packingList' },
  { path: 'subPkgTravel/travel-airport/travel-airport', title: 'travel.hubAirportTitle' },
  { path: 'subPkgTravel/travel-study/travel-study', title: 'travel.hubStudyTitle' },
  { path: 'subPkgTravel/travel-abroad/travel-abroad', title: 'travel.hubAfterTitle' },
  { path: 'subPkgTravel/travel-transfer/travel-transfer', title: 'travel.transferService' },
  { path: 'subPkgTravel/durian-group-buy/durian-group-buy', title: 'travel.durianGroupBuy' },
  { path: 'subPkgTravel/travel-departure/travel-departure', title: 'travel.hubDepartureTitle' },
  {
    path: 'subPkgTravel/exchange-rate/exchange-rate',
    title: 'travel.exchangeRate',
    pullDown: true,
    background: '#ebebeb',
  },

  { path: 'subPkgExtra/about-app/about-app', title: 'aboutApp.title' },
  { path: 'subPkgExtra/affiliate-apply/affiliate-apply', title: 'affiliatePromo.applyBadge', for: 'users' },
  { path: 'subPkgExtra/customer-chat/customer-chat', title: 'chat.agentName', for: 'users' },
  { path: 'subPkgExtra/institution-cs-chat/institution-cs-chat', for: 'users', ownBar: true },

  { path: 'subPkgCefr/cefr-assessment/age-select', title: 'cefrPage.navTitle' },
  { path: 'subPkgCefr/cefr-assessment/exam', title: 'cefrPage.examTitle', ownBar: true },
  { path: 'subPkgCefr/cefr-assessment/result', title: 'cefrResult.title' },
  { path: 'subPkgCefr/cefr-assessment/learner-profiles', title: 'cefrPage.myProfiles', for: 'users' },
  { path: 'subPkgCefr/cefr-assessment/history', title: 'cefrResult.historyTitle', for: 'users' },
  { path: 'subPkgCefr/cefr-bank-manage/cefr-bank-manage', title: 'mine.cefrBank', for: 'admins', language: 'zh' },

  { path: 'subPkgAdmin/admin-workbench/admin-workbench', ownBar: true },
  { path: 'subPkgAdmin/merchant-cs-settings/merchant-cs-settings', title: 'merchantCs.supportSettings', for: 'users' },
  { path: 'subPkgAdmin/merchant-reviews/merchant-reviews', title: 'merchantReviews.title', for: 'users', ownBar: true },
  { path: 'subPkgAdmin/sport-hub-cs-settings/sport-hub-cs-settings', title: 'sportCs.pageTitle', for: 'users' },
  {
    path: 'subPkgAdmin/mine-sport-cs-hubs/mine-sport-cs-hubs',
    title: 'mine.sportCsSection',
    for: 'sportAgents',
    refusals: { sportAgents: ['无权限', 'No access'] },
  },
  {
    path: 'subPkgAdmin/mine-staff-hub/mine-staff-hub',
    title: 'workbench.administration',
    for: 'admins',
    refusals: { admins: ['无权限', 'No access'] },
  },
  {
    path: 'subPkgAdmin/merchant/merchant',
    title: 'workbench.ofSchool',
    for: 'schools',
    refusals: { merchants: ['仅语言机构账号可访问', 'Only for accounts of language schools'] },
    language: 'zh',
  },
  { path: 'subPkgAdmin/admin/admin', title: 'dataAdmin.title', for: 'staff', ownBar: true, pullDown: true },
  { path: 'subPkgAdmin/admin-mdac-submit/admin-mdac-submit', title: 'msg.mdacSubmit', for: 'admins', ownBar: true },
  {
    path: 'subPkgAdmin/admin-hub/admin-hub',
    title: 'dataAdmin.homeContent',
    for: 'admins',
    refusals: { admins: ['需要管理员权限', 'This takes an administrator'] },
    language: 'zh',
    ownBar: true,
    pullDown: true,
  },
  { path: 'subPkgAdmin/hub-edit/hub-edit', for: 'staff' },
  {
    path: 'subPkgAdmin/institution-edit/institution-edit',
    for: 'schools',
    refusals: {
      staff: ['无权限编辑', 'You may not edit this'],
      merchants: ['仅语言机构可编辑展示信息', 'Only language schools can edit their page'],
    },
  },
  {
    path: 'subPkgAdmin/teaching-material-manage/teaching-material-manage',
    title: 'mine.materialManage',
    for: 'staff',
    refusals: { staff: ['仅管理员与机构主管可访问', 'Administrators and supervisors only'] },
  },

  {
    path: 'subPkgAdminExtra/admin-packing-list/admin-packing-list',
    title: 'mine.packingList',
    for: 'admins',
    language: 'zh',
    ownBar: true,
  },
  {
    path: 'subPkgAdminExtra/admin-order-manage/admin-order-manage',
    title: 'mine.orderManage',
    for: 'admins',
    language: 'zh',
    ownBar: true,
  },
  {
    path: 'subPkgAdminExtra/admin-app-update/admin-app-update',
    title: 'mine.appUpdate',
    for: 'admins',
    refusals: { admins: ['无权限', 'No access'] },
    language: 'zh',
  },
  {
    path: 'subPkgAdminExtra/admin-commission/admin-commission',
    title: 'mine.commissionManage',
    for: 'admins',
    refusals: { admins: ['无权限', 'No access'] },
    language: 'zh',
  },
  {
    path: 'subPkgAdminExtra/admin-affiliate-agents/admin-affiliate-agents',
    title: 'mine.affiliateAgents',
    for: 'admins',
    refusals: { admins: ['无权限', 'No access'] },
    language: 'zh',
  },
  { path: 'subPkgAdminExtra/user-manage/user-manage', title: 'mine.userManage', for: 'admins', language: 'zh' },
] as const satisfies readonly AppRoute[]

/**
 * The row of this page has no `for`, and has to stay that way: guests are the ones who need it.
 * The constant is written out rather than taken from the table, so renaming the path in the row
 * raises no error on this line. Its type is the literal, though, so it fits wherever a `PagePath`
 * is wanted only as long as the row carries the same text.
 */
export const LOGIN_ROUTE = 'subPkg/login/login'

/** Pages that stand docked in the customer-service tab of staff, with the section that shows them. */
export const DOCKED_PAGES = {
  'subPkgAdmin/admin-workbench/admin-workbench': 'workbench',
  'subPkgAdmin/admin-mdac-submit/admin-mdac-submit': 'mdac',
} as const satisfies Partial<Record<PagePath, string>>

/**
 * The inner `keyof` gives the two paths, and indexing with them gives their values, so this is
 * 'workbench' | 'mdac'. Another docked page with a new section widens it without an edit here.
 * `Partial` in the check above lets a few paths stand alone, while a key that isn't in the table
 * is still refused. `as const` keeps the sections from becoming plain strings.
 */
export type MsgHubSection = (typeof DOCKED_PAGES)[keyof typeof DOCKED_PAGES]

/**
 * Indexing the tuple with `number` gives the union of all rows, and 'path' then the union of their
 * paths. 'pages/mine/mine' belongs to it; '/pages/mine/mine', or the same path with a query, does
 * not. Annotating the table as `readonly AppRoute[]` instead of using `satisfies` would lose the
 * literals, and with them this check. `DOCKED_PAGES` may use the type before this line because
 * types, unlike constants, don't depend on the order of declarations.
 */
export type PagePath = (typeof PAGE_TABLE)[number]['path']

/**
 * Adds to the types of the phone layer from outside, so that layer can know the app's paths
 * without importing this table. It extends the named module only because this file is a module
 * itself, which its imports and exports make it; otherwise it would declare a module of its own.
 * Nothing of it remains at run time. The specifier has to lead to the module that is extended, so
 * it must follow if that one moves.
 */
declare module '@/phone/pages/types' {
  // Merges with the interface of the same name, so the members here join those declared there.
  // `app` follows the table by itself. `dev` is a pattern, not a list: 'dev/colors' fits and so
  // does any other text after 'dev/', so a misspelt path there goes unnoticed by the compiler.
  interface PagePaths {
    app: PagePath
    /** The pages of `src/dev/` stand in no table. */
    dev: `dev/${string}`
  }
}
