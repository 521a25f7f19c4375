import type { MessageKey } from '@/locale/lookup'
import type { PageRoute } from '@/phone/pages'

interface AppRoute extends PageRoute {
  /** The message that titles the page in the language of the moment. */
  readonly titleKey?: MessageKey
}

/**
 * Every page of the app. The paths are fixed: links, stored keys and the server carry them.
 * The titles are what a page shows until it sets its own.
 */
export const PAGE_TABLE = [
  { path: 'pages/index/index', tab: 0, ownBar: true, pullDown: true },
  { path: 'pages/customer-service/customer-service', titleKey: 'tab.messages', title: '', tab: 1, ownBar: true },
  { path: 'pages/affiliate-promo/affiliate-promo', titleKey: 'tab.promo', title: '分享', tab: 2, ownBar: true },
  { path: 'pages/enrollment-cart/enrollment-cart', titleKey: 'cart.title', title: '愿望清单', tab: 3, ownBar: true },
  { path: 'pages/mine/mine', titleKey: 'tab.profile', title: '我的', tab: 4, ownBar: true },
  { path: 'pages/share-open/share-open', title: 'Tarnwell', background: '#F5F7FA' },

  { path: 'subPkg/enrollment-cart-full/enrollment-cart-full', titleKey: 'cart.title', title: '愿望清单', ownBar: true },
  { path: 'subPkg/mine-settings/mine-settings', titleKey: 'settings.title', title: '设置' },
  { path: 'subPkg/login/login', title: '登录', ownBar: true },
  { path: 'subPkg/aliyun-captcha/aliyun-captcha', title: '安全验证' },
  { path: 'subPkg/forgot-password/forgot-password', titleKey: 'login.forgotPassword', title: '找回密码' },
  { path: 'subPkg/switch-account/switch-account', titleKey: 'settings.switchAccountTitle', title: '切换账号' },
  { path: 'subPkg/mine-cache-settings/mine-cache-settings', titleKey: 'settings.cacheSettings', title: '缓存设置' },
  { path: 'subPkg/system-settings/system-settings', titleKey: 'sysSettings.title', title: '系统设置' },
  { path: 'subPkg/account-manage/account-manage', title: '账号管理' },
  { path: 'subPkg/id-card-appeal/id-card-appeal', title: '身份证申诉' },
  { path: 'subPkg/personal-info/personal-info', titleKey: 'personalInfo.title', title: '个人信息' },
  { path: 'subPkg/bind-email/bind-email', titleKey: 'personalInfo.bindEmailTitle', title: '请输入要绑定的邮箱' },
  { path: 'subPkg/enrollment-info/enrollment-info', titleKey: 'settings.studentInfo', title: '学员信息' },
  { path: 'subPkg/enrollment-list/enrollment-list', titleKey: 'enrollList.title', title: '我的订单' },
  { path: 'subPkg/avatar-crop/avatar-crop', title: '裁剪头像', ownBar: true },
  { path: 'subPkg/change-password/change-password', title: '修改密码' },
  { path: 'subPkg/phone-verify/phone-verify', titleKey: 'phoneVerify.title', title: '手机号验证', ownBar: true },
  { path: 'subPkg/account-security/account-security', titleKey: 'accountSecurity.title', title: '账号安全' },
  { path: 'subPkg/account-deletion/account-deletion', titleKey: 'accountDeletion.title', title: '注销账号' },
  {
    path: 'subPkg/account-deletion-pending/account-deletion-pending',
    titleKey: 'accountDeletion.pendingTitle',
    title: '注销冷静期',
  },
  { path: 'subPkg/institution-detail/institution-detail', ownBar: true },
  {
    path: 'subPkg/chat-image-preview/chat-image-preview',
    title: '',
    ownBar: true,
    motion: 'fade-in',
    background: '#000000',
  },
  { path: 'subPkg/institution-reviews/institution-reviews', title: '学员评价' },
  { path: 'subPkg/institution-review-write/institution-review-write', title: '写评价' },
  { path: 'subPkg/hub-review-write/hub-review-write', title: '写评价' },
  { path: 'subPkg/hub-reviews/hub-reviews', title: '全部评价' },
  { path: 'subPkg/mdac-profiles/mdac-profiles', title: '入境信息', ownBar: true },
  { path: 'subPkg/affiliate-cs-settings/affiliate-cs-settings', title: '推广客服设置' },
  { path: 'subPkg/mdac/mdac', title: 'MDAC 入境卡', ownBar: true },
  { path: 'subPkg/mdac-webview/mdac-webview', title: 'MDAC 登记' },
  { path: 'subPkg/mdac-service-notice/mdac-service-notice', title: 'MDAC 服务说明' },
  { path: 'subPkg/common-webview/common-webview', title: '网页' },
  { path: 'subPkg/hub-detail/hub-detail', title: '详情', ownBar: true },
  { path: 'subPkg/my-favorites/my-favorites', titleKey: 'favoritesPage.title', title: '我的收藏' },
  { path: 'subPkg/favorites-compare/favorites-compare', title: '' },
  { path: 'subPkg/my-reviews/my-reviews', titleKey: 'reviewsPage.title', title: '我的评价', pullDown: true },
  { path: 'subPkg/browse-history/browse-history', titleKey: 'historyPage.title', title: '历史浏览' },

  { path: 'subPkgTravel/travel-guide/travel-guide', titleKey: 'travel.title', title: '出行指南' },
  { path: 'subPkgTravel/travel-packing/travel-packing', title: '行李清单' },
  { path: 'subPkgTravel/travel-airport/travel-airport', title: '机场环节' },
  { path: 'subPkgTravel/travel-study/travel-study', title: '游学' },
  { path: 'subPkgTravel/travel-abroad/travel-abroad', title: '当地指南' },
  { path: 'subPkgTravel/travel-transfer/travel-transfer', title: '接送机服务' },
  { path: 'subPkgTravel/durian-group-buy/durian-group-buy', title: '榴莲拼团' },
  { path: 'subPkgTravel/travel-departure/travel-departure', title: '离境准备' },
  { path: 'subPkgTravel/exchange-rate/exchange-rate', title: '汇率换算', pullDown: true, background: '#ebebeb' },

  { path: 'subPkgExtra/about-app/about-app', titleKey: 'aboutApp.title', title: '关于Tarnwell' },
  { path: 'subPkgExtra/affiliate-apply/affiliate-apply', title: '申请成为推广员' },
  { path: 'subPkgExtra/customer-chat/customer-chat', title: '在线客服' },
  { path: 'subPkgExtra/institution-cs-chat/institution-cs-chat', ownBar: true },

  { path: 'subPkgCefr/cefr-assessment/age-select', title: '英语分级评测' },
  { path: 'subPkgCefr/cefr-assessment/exam', titleKey: 'cefrPage.examTitle', title: '正在答题', ownBar: true },
  { path: 'subPkgCefr/cefr-assessment/result', title: '评测结果' },
  { path: 'subPkgCefr/cefr-assessment/learner-profiles', title: '我的档案' },
  { path: 'subPkgCefr/cefr-assessment/history', title: '评测记录' },
  { path: 'subPkgCefr/cefr-bank-manage/cefr-bank-manage', title: '题库管理' },

  { path: 'subPkgAdmin/admin-workbench/admin-workbench', title: '', ownBar: true },
  { path: 'subPkgAdmin/merchant-cs-settings/merchant-cs-settings', title: '机构客服设置' },
  { path: 'subPkgAdmin/merchant-reviews/merchant-reviews', title: '机构评价', ownBar: true },
  { path: 'subPkgAdmin/sport-hub-cs-settings/sport-hub-cs-settings', title: '体能客服设置' },
  { path: 'subPkgAdmin/mine-sport-cs-hubs/mine-sport-cs-hubs', title: '体能客服' },
  { path: 'subPkgAdmin/mine-staff-hub/mine-staff-hub', title: '管理与服务' },
  { path: 'subPkgAdmin/merchant/merchant', title: '语言机构工作台' },
  { path: 'subPkgAdmin/admin/admin', title: '数据管理', ownBar: true, pullDown: true },
  { path: 'subPkgAdmin/admin-mdac-submit/admin-mdac-submit', title: '协助填写', ownBar: true },
  { path: 'subPkgAdmin/admin-hub/admin-hub', title: '首页内容管理', ownBar: true, pullDown: true },
  { path: 'subPkgAdmin/hub-edit/hub-edit', title: '编辑内容' },
  { path: 'subPkgAdmin/institution-edit/institution-edit', title: '展示信息编辑' },
  {
    path: 'subPkgAdmin/teaching-material-manage/teaching-material-manage',
    titleKey: 'mine.materialManage',
    title: '教材管理',
  },

  { path: 'subPkgAdminExtra/admin-packing-list/admin-packing-list', title: '出行清单', ownBar: true },
  { path: 'subPkgAdminExtra/admin-order-manage/admin-order-manage', title: '订单管理', ownBar: true },
  { path: 'subPkgAdminExtra/admin-app-update/admin-app-update', title: '版本更新' },
  { path: 'subPkgAdminExtra/admin-commission/admin-commission', title: '分佣管理' },
  { path: 'subPkgAdminExtra/admin-affiliate-agents/admin-affiliate-agents', title: '代理审核' },
  { path: 'subPkgAdminExtra/user-manage/user-manage', title: '用户权限' },
] as const satisfies readonly AppRoute[]

export type PagePath = (typeof PAGE_TABLE)[number]['path']

declare module '@/phone/pages/types' {
  interface PagePaths {
    app: PagePath
    /** The pages of `src/dev/` stand in no table. */
    dev: `dev/${string}`
  }
}
