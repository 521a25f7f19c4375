import type { Component } from 'vue'
import { devPages, loadDevPage } from '@/dev/pages'
import { inChinese, t } from '@/locale/lookup'
import type { PageRoute } from '@/phone/pages'
import { PAGE_TABLE, type PagePath } from '@/routes/page-table'

/** The component of each page by feature, loaded on first use. */
const pageComponents: Record<PagePath, () => Promise<{ default: Component }>> = {
  // home
  'pages/index/index': () => import('@/features/home/HomePage.vue'),
  'pages/share-open/share-open': () => import('@/features/home/ShareOpenPage.vue'),

  // institution-detail
  'subPkg/institution-detail/institution-detail': () =>
    import('@/features/institution-detail/InstitutionDetailPage.vue'),

  // enrollment
  'pages/enrollment-cart/enrollment-cart': () => import('@/features/enrollment/EnrollmentCartPage.vue'),
  'subPkg/enrollment-cart-full/enrollment-cart-full': () => import('@/features/enrollment/EnrollmentCartFullPage.vue'),
  'subPkg/enrollment-list/enrollment-list': () => import('@/features/enrollment/EnrollmentListPage.vue'),

  // chat
  'subPkg/chat-image-preview/chat-image-preview': () => import('@/features/chat/ChatImagePreviewPage.vue'),
  'subPkgExtra/customer-chat/customer-chat': () => import('@/features/chat/CustomerChatPage.vue'),
  'subPkgExtra/institution-cs-chat/institution-cs-chat': () => import('@/features/chat/InstitutionCsChatPage.vue'),

  // messages
  'pages/customer-service/customer-service': () => import('@/features/messages/MessageHubPage.vue'),

  // chat-settings
  'subPkgAdmin/merchant-cs-settings/merchant-cs-settings': () =>
    import('@/features/chat-settings/MerchantCsSettingsPage.vue'),
  'subPkgAdmin/sport-hub-cs-settings/sport-hub-cs-settings': () =>
    import('@/features/chat-settings/SportHubCsSettingsPage.vue'),
  'subPkg/affiliate-cs-settings/affiliate-cs-settings': () =>
    import('@/features/chat-settings/AffiliateCsSettingsPage.vue'),

  // account
  'pages/mine/mine': () => import('@/features/account/MinePage.vue'),
  'subPkg/mine-settings/mine-settings': () => import('@/features/account/settings/MineSettingsPage.vue'),
  'subPkgExtra/about-app/about-app': () => import('@/features/account/settings/AboutPage.vue'),
  'subPkg/account-security/account-security': () => import('@/features/account/security/AccountSecurityPage.vue'),
  'subPkg/change-password/change-password': () => import('@/features/account/security/ChangePasswordPage.vue'),
  'subPkg/phone-verify/phone-verify': () => import('@/features/account/security/PhoneVerifyPage.vue'),
  'subPkg/account-deletion/account-deletion': () => import('@/features/account/deletion/AccountDeletionPage.vue'),
  'subPkg/account-deletion-pending/account-deletion-pending': () =>
    import('@/features/account/deletion/AccountDeletionPendingPage.vue'),
  'subPkg/login/login': () => import('@/features/account/sign-in/LoginPage.vue'),
  'subPkg/avatar-crop/avatar-crop': () => import('@/features/account/avatar-crop/ImageCropPage.vue'),
  'subPkg/personal-info/personal-info': () => import('@/features/account/profile/PersonalInfoPage.vue'),
  'subPkg/bind-email/bind-email': () => import('@/features/account/profile/BindEmailPage.vue'),
  'subPkg/enrollment-info/enrollment-info': () => import('@/features/account/profile/EnrollmentInfoPage.vue'),
  'subPkg/aliyun-captcha/aliyun-captcha': () => import('@/features/account/CaptchaPage.vue'),
  'subPkg/forgot-password/forgot-password': () =>
    import('@/features/account/sign-in/forgot-password/ForgotPasswordPage.vue'),
  'subPkg/switch-account/switch-account': () => import('@/features/account/remembered/SwitchAccountPage.vue'),
  'subPkg/mine-cache-settings/mine-cache-settings': () => import('@/features/account/CacheSettingsPage.vue'),

  // arrival-card
  'subPkg/mdac/mdac': () => import('@/features/arrival-card/MdacFormPage.vue'),
  'subPkg/mdac-profiles/mdac-profiles': () => import('@/features/arrival-card/TravelersPage.vue'),
  'subPkg/mdac-webview/mdac-webview': () => import('@/features/arrival-card/OfficialFormPage.vue'),
  'subPkg/mdac-service-notice/mdac-service-notice': () => import('@/features/arrival-card/ServiceNoticePage.vue'),
  'subPkgAdmin/admin-mdac-submit/admin-mdac-submit': () => import('@/features/arrival-card/AdminMdacSubmit.vue'),

  // level-test
  'subPkgCefr/cefr-assessment/exam': () => import('@/features/level-test/ExamPage.vue'),
  'subPkgCefr/cefr-assessment/result': () => import('@/features/level-test/ResultPage.vue'),
  'subPkgCefr/cefr-assessment/history': () => import('@/features/level-test/HistoryPage.vue'),

  // learners
  'subPkgCefr/cefr-assessment/age-select': () => import('@/features/learners/AgeSelectPage.vue'),
  'subPkgCefr/cefr-assessment/learner-profiles': () => import('@/features/learners/LearnerProfilesPage.vue'),
  'subPkg/id-card-appeal/id-card-appeal': () => import('@/features/learners/IdCardAppealPage.vue'),

  // reviews
  'subPkg/institution-reviews/institution-reviews': () => import('@/features/reviews/InstitutionReviewsPage.vue'),
  'subPkg/hub-reviews/hub-reviews': () => import('@/features/reviews/HubReviewsPage.vue'),
  'subPkg/institution-review-write/institution-review-write': () => import('@/features/reviews/ReviewWritePage.vue'),
  'subPkg/hub-review-write/hub-review-write': () => import('@/features/reviews/HubReviewWriteRedirectPage.vue'),
  'subPkg/my-reviews/my-reviews': () => import('@/features/reviews/MyReviewsPage.vue'),

  // hub
  'subPkg/hub-detail/hub-detail': () => import('@/features/hub/HubDetailPage.vue'),

  // favorites
  'subPkg/my-favorites/my-favorites': () => import('@/features/favorites/MyFavoritesPage.vue'),
  'subPkg/browse-history/browse-history': () => import('@/features/favorites/BrowseHistoryPage.vue'),
  'subPkg/favorites-compare/favorites-compare': () => import('@/features/favorites/FavoritesComparePage.vue'),

  // travel
  'subPkgTravel/travel-guide/travel-guide': () => import('@/features/travel/TravelGuidePage.vue'),
  'subPkgTravel/travel-packing/travel-packing': () => import('@/features/travel/TravelPackingPage.vue'),
  'subPkgTravel/travel-airport/travel-airport': () => import('@/features/travel/TravelAirportPage.vue'),
  'subPkgTravel/travel-study/travel-study': () => import('@/features/travel/TravelStudyPage.vue'),
  'subPkgTravel/travel-abroad/travel-abroad': () => import('@/features/travel/TravelAbroadPage.vue'),
  'subPkgTravel/travel-departure/travel-departure': () => import('@/features/travel/TravelDeparturePage.vue'),
  'subPkgTravel/travel-transfer/travel-transfer': () => import('@/features/travel/TravelTransferPage.vue'),
  'subPkgTravel/durian-group-buy/durian-group-buy': () => import('@/features/travel/DurianGroupBuyPage.vue'),
  'subPkgTravel/exchange-rate/exchange-rate': () => import('@/features/travel/ExchangeRatePage.vue'),

  // promotion
  'pages/affiliate-promo/affiliate-promo': () => import('@/features/promotion/AffiliatePromoPage.vue'),
  'subPkgExtra/affiliate-apply/affiliate-apply': () => import('@/features/promotion/AffiliateApplyPage.vue'),
  'subPkgAdminExtra/admin-commission/admin-commission': () => import('@/features/promotion/AdminCommissionPage.vue'),
  'subPkgAdminExtra/admin-affiliate-agents/admin-affiliate-agents': () =>
    import('@/features/promotion/AdminAffiliateAgentsPage.vue'),

  // workbench
  'subPkgAdmin/admin-workbench/admin-workbench': () => import('@/features/workbench/WorkbenchForwardPage.vue'),
  'subPkgAdmin/merchant-reviews/merchant-reviews': () => import('@/features/workbench/MerchantReviewsPage.vue'),
  'subPkgAdmin/merchant/merchant': () => import('@/features/workbench/MerchantWorkbenchPage.vue'),
  'subPkgAdmin/mine-staff-hub/mine-staff-hub': () => import('@/features/workbench/StaffHubPage.vue'),
  'subPkgAdmin/mine-sport-cs-hubs/mine-sport-cs-hubs': () => import('@/features/workbench/SportCsHubsPage.vue'),

  // content-admin
  'subPkgAdmin/admin/admin': () => import('@/features/content-admin/AdminDataPage.vue'),
  'subPkgAdmin/admin-hub/admin-hub': () => import('@/features/content-admin/AdminHubPage.vue'),
  'subPkgAdmin/hub-edit/hub-edit': () => import('@/features/content-admin/hub-editor/HubEditPage.vue'),

  // institution-editor
  'subPkgAdmin/institution-edit/institution-edit': () =>
    import('@/features/institution-editor/InstitutionEditPage.vue'),

  // operations
  'subPkgAdminExtra/admin-order-manage/admin-order-manage': () =>
    import('@/features/operations/orders/AdminOrderManagePage.vue'),
  'subPkgAdminExtra/admin-app-update/admin-app-update': () =>
    import('@/features/operations/app-update/AdminAppUpdatePage.vue'),
  'subPkgAdmin/teaching-material-manage/teaching-material-manage': () =>
    import('@/features/operations/teaching-materials/TeachingMaterialManagePage.vue'),
  'subPkgAdminExtra/admin-packing-list/admin-packing-list': () =>
    import('@/features/operations/packing/AdminPackingListPage.vue'),
  'subPkgCefr/cefr-bank-manage/cefr-bank-manage': () =>
    import('@/features/operations/question-banks/CefrBankManagePage.vue'),

  // user-admin
  'subPkg/account-manage/account-manage': () => import('@/features/user-admin/AccountManagePage.vue'),
  'subPkgAdminExtra/user-manage/user-manage': () => import('@/features/user-admin/AdminUserManagePage.vue'),
  'subPkg/system-settings/system-settings': () => import('@/features/user-admin/settings/SystemSettingsPage.vue'),

  // shared by all features
  'subPkg/common-webview/common-webview': () => import('@/ui/WebPage.vue'),
}

export const pageRoutes: readonly PageRoute[] = [...PAGE_TABLE, ...devPages]

/** By path. The browser takes its time even over code that it has loaded before. */
const loads = new Map<string, Promise<Component>>()

export function loadPageComponent(path: string): Promise<Component> {
  const load = loads.get(path) ?? importPage(path)
  loads.set(path, load)
  load.catch(() => loads.delete(path))
  return load
}

async function importPage(path: string): Promise<Component> {
  if (devPages.some(page => page.path === path)) return loadDevPage(path)
  return (await pageComponents[path as PagePath]()).default
}

/** The title of a page that has set none of its own, in the language of the moment. */
export function pageTitle(path: string): string {
  const page = PAGE_TABLE.find(each => each.path === path)
  if (!page) return devPages.find(each => each.path === path)?.title ?? ''
  if (!('title' in page)) return ''
  return 'language' in page ? inChinese(() => t(page.title)) : t(page.title)
}
