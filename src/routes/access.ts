/** Which pages ask for a signed-in person, and which for a role. Paths as in the page table. */
import type { MessagePair } from '@/locale/family'

/**
 * `page-table.ts` declares the same path, so the two have to change together. It stands in neither
 * collection below: a guest sent here to sign in must not be asked to have done so already.
 */
export const LOGIN_ROUTE = 'subPkg/login/login'

/**
 * Matched by the whole path, without a leading slash or a query. The pages in `ROLE_RULES` stand
 * here too, since a role can only be known of somebody signed in.
 */
export const AUTH_REQUIRED_PAGE_ROUTES: ReadonlySet<string> = new Set([
  'subPkg/mine-settings/mine-settings',
  'subPkg/account-security/account-security',
  'subPkg/account-deletion/account-deletion',
  'subPkg/account-deletion-pending/account-deletion-pending',
  'subPkg/change-password/change-password',
  'subPkg/phone-verify/phone-verify',
  'subPkg/enrollment-info/enrollment-info',
  'subPkg/personal-info/personal-info',
  'subPkg/bind-email/bind-email',
  'subPkg/enrollment-list/enrollment-list',
  'subPkg/avatar-crop/avatar-crop',
  'subPkgCefr/cefr-assessment/learner-profiles',
  'subPkgCefr/cefr-assessment/history',
  'subPkg/institution-review-write/institution-review-write',
  'subPkgExtra/customer-chat/customer-chat',
  'subPkg/mdac-profiles/mdac-profiles',
  'subPkg/my-favorites/my-favorites',
  'subPkg/enrollment-cart-full/enrollment-cart-full',
  'subPkg/my-reviews/my-reviews',
  'subPkg/browse-history/browse-history',
  // Names of earlier versions, which stored links still carry.
  'subPkg/orders/orders',
  'subPkg/travel-packing/travel-packing',
  'subPkgTravel/travel-guide/travel-guide',
  'subPkgAdmin/merchant/merchant',
  'subPkgAdmin/admin/admin',
  'subPkgAdminExtra/admin-packing-list/admin-packing-list',
  'subPkgAdmin/admin-hub/admin-hub',
  'subPkgAdmin/hub-edit/hub-edit',
  'subPkgAdmin/institution-edit/institution-edit',
  'subPkgAdminExtra/user-manage/user-manage',
  'subPkg/account-manage/account-manage',
  'subPkgCefr/cefr-bank-manage/cefr-bank-manage',
  'subPkgAdmin/teaching-material-manage/teaching-material-manage',
])

/**
 * Having one of `roles` is enough. The refusal is a pair, Chinese first and English second.
 */
interface RoleRule {
  readonly roles: readonly string[]
  /** What everybody else is told. */
  readonly refusal: MessagePair
}

const ADMINS: RoleRule = { roles: ['admin'], refusal: ['仅管理员可访问', 'Administrators only'] }
const STAFF: RoleRule = { roles: ['admin', 'supervisor', 'sport_supervisor'], refusal: ['无权限访问', 'No access'] }
/**
 * Overlaps with `STAFF` without containing it: a supervisor passes both, a merchant only this one,
 * a sport_supervisor only the other.
 */
const SCHOOLS: RoleRule = { roles: ['merchant', 'admin', 'supervisor'], refusal: ['仅语言机构可访问', 'Schools only'] }

/**
 * A path that isn't listed gives undefined at run time, although the type promises a rule, so look
 * before reading `roles`. The rule objects are shared: a change to `STAFF` reaches both pages that
 * name it.
 */
export const ROLE_RULES: Readonly<Record<string, RoleRule>> = {
  'subPkgAdminExtra/user-manage/user-manage': ADMINS,
  'subPkg/account-manage/account-manage': ADMINS,
  'subPkgCefr/cefr-bank-manage/cefr-bank-manage': ADMINS,
  'subPkgAdmin/admin/admin': STAFF,
  'subPkgAdmin/teaching-material-manage/teaching-material-manage': STAFF,
  'subPkgAdmin/merchant/merchant': SCHOOLS,
  'subPkgAdmin/institution-edit/institution-edit': SCHOOLS,
}

/** Pages that stand docked in the customer-service tab of staff, with the section that shows them. */
export const DOCKED_PAGES = {
  'subPkgAdmin/admin-workbench/admin-workbench': 'workbench',
  'subPkgAdmin/admin-mdac-submit/admin-mdac-submit': 'mdac',
} as const

/**
 * Comes to 'workbench' | 'mdac'. Without `as const` above it would widen to string.
 */
export type MsgHubSection = (typeof DOCKED_PAGES)[keyof typeof DOCKED_PAGES]
