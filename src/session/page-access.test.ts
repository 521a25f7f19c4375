/*
 * Tries every page of the table with seven kinds of account and groups the pages by who gets in.
 * The real guard, session store and audience rules decide, while the phone modules they use are
 * mocked. For each pair, `outcome` sets the session, goes back to the index page, pushes the path
 * and reads from `navigations` what came of it. The session is shared by all these runs, so they
 * must go one after the other.
 */
import { expect, test, vi } from 'vitest'
import type { PageUrl } from '@/phone/pages'
import { navigations, openAt, pushPage } from '@/phone/testing/pages'
import { PAGE_TABLE } from '@/routes/page-table'
import { setupAuthInterceptor } from './route-guards'
import { setSession } from './session-store'

vi.mock('@/phone/pages', () => import('@/phone/testing/pages'))
vi.mock('@/phone/layers/feedback', () => ({ showToast: () => {} }))
vi.mock('@/phone/storage/protected-key', () => import('@/phone/testing/protected-key'))
vi.mock('@/phone/device/device', () => ({ setIconBadge: () => {} }))
vi.mock('@/phone/device/system', () => import('@/phone/testing/system'))

// One registration serves the whole run, since the guard asks for the current session at each
// navigation.
setupAuthInterceptor()

/**
 * The names end up in the snapshot, in this order. "parent" and "sport agent" have the same role
 * and differ only in the flag, which shows that `sportAgents` pages go by the flag and not by the
 * role.
 */
const ACCOUNTS = {
  guest: null,
  parent: { role: 'user' },
  merchant: { role: 'merchant' },
  supervisor: { role: 'supervisor' },
  'sport supervisor': { role: 'sport_supervisor' },
  admin: { role: 'admin' },
  'sport agent': { role: 'user', isSportCsAgent: true },
}

async function outcome(path: string, account: object | null): Promise<string> {
  // The `exp` of a JWT counts seconds, but this gives it milliseconds, so the token ends thousands
  // of years from now. No run therefore has to renew it first.
  const token = `a.${btoa(JSON.stringify({ exp: Date.now() }))}.sig`
  // A guest's null goes through as null and signs out. The others replace the user record even
  // when two tokens made in the same millisecond are equal, because `setSession` keeps a given
  // user whether or not the token is new.
  setSession(account && { token, refreshToken: 'r', user: { uid: '1', ...account } })
  openAt('/pages/index/index')
  await pushPage(`/${path}` as PageUrl)
  // A signed-in person outside the audience gets only a toast, so nothing was navigated.
  if (navigations.length === 0) return 'refused'
  // The first navigation decides: the path itself means the guard let it pass, another target
  // counts as the way to the login.
  return navigations[0] === `push /${path}` ? 'opens' : 'login'
}

test('who may open which page', async () => {
  // Keys join the guest's result and the accounts that get in. A page that sends guests to the
  // login and opens for admin alone goes under "login: admin". Paths lose their first segment, so
  // "pages/index/index" is listed as "index/index".
  const pages: Record<string, string[]> = {}
  for (const { path } of PAGE_TABLE) {
    const openTo = []
    let guest = ''
    for (const [name, account] of Object.entries(ACCOUNTS)) {
      const result = await outcome(path, account)
      // The guest's result is kept apart to head the key; another account is listed only when the
      // page opens, however it was turned away.
      if (name === 'guest') guest = result
      else if (result === 'opens') openTo.push(name)
    }
    ;(pages[`${guest}: ${openTo.join(', ')}`] ??= []).push(path.split('/').slice(1).join('/'))
  }
  // A new page in the table, or a changed audience, fails here until the snapshot is updated, so a
  // change in who gets in can't pass unnoticed.
  expect(pages).toMatchInlineSnapshot(`
    {
      "login: admin": [
        "system-settings/system-settings",
        "account-manage/account-manage",
        "cefr-bank-manage/cefr-bank-manage",
        "mine-staff-hub/mine-staff-hub",
        "admin-mdac-submit/admin-mdac-submit",
        "admin-hub/admin-hub",
        "admin-packing-list/admin-packing-list",
        "admin-order-manage/admin-order-manage",
        "admin-app-update/admin-app-update",
        "admin-commission/admin-commission",
        "admin-affiliate-agents/admin-affiliate-agents",
        "user-manage/user-manage",
      ],
      "login: merchant, supervisor, admin": [
        "merchant/merchant",
        "institution-edit/institution-edit",
      ],
      "login: parent, merchant, supervisor, sport supervisor, admin, sport agent": [
        "enrollment-cart-full/enrollment-cart-full",
        "mine-settings/mine-settings",
        "switch-account/switch-account",
        "mine-cache-settings/mine-cache-settings",
        "personal-info/personal-info",
        "bind-email/bind-email",
        "enrollment-info/enrollment-info",
        "enrollment-list/enrollment-list",
        "avatar-crop/avatar-crop",
        "change-password/change-password",
        "phone-verify/phone-verify",
        "account-security/account-security",
        "account-deletion/account-deletion",
        "account-deletion-pending/account-deletion-pending",
        "institution-review-write/institution-review-write",
        "mdac-profiles/mdac-profiles",
        "affiliate-cs-settings/affiliate-cs-settings",
        "my-favorites/my-favorites",
        "my-reviews/my-reviews",
        "browse-history/browse-history",
        "travel-guide/travel-guide",
        "affiliate-apply/affiliate-apply",
        "customer-chat/customer-chat",
        "institution-cs-chat/institution-cs-chat",
        "cefr-assessment/learner-profiles",
        "cefr-assessment/history",
        "admin-workbench/admin-workbench",
        "merchant-cs-settings/merchant-cs-settings",
        "merchant-reviews/merchant-reviews",
        "sport-hub-cs-settings/sport-hub-cs-settings",
      ],
      "login: sport agent": [
        "mine-sport-cs-hubs/mine-sport-cs-hubs",
      ],
      "login: supervisor, sport supervisor, admin": [
        "admin/admin",
        "hub-edit/hub-edit",
        "teaching-material-manage/teaching-material-manage",
      ],
      "opens: parent, merchant, supervisor, sport supervisor, admin, sport agent": [
        "index/index",
        "customer-service/customer-service",
        "affiliate-promo/affiliate-promo",
        "enrollment-cart/enrollment-cart",
        "mine/mine",
        "share-open/share-open",
        "login/login",
        "aliyun-captcha/aliyun-captcha",
        "forgot-password/forgot-password",
        "id-card-appeal/id-card-appeal",
        "institution-detail/institution-detail",
        "chat-image-preview/chat-image-preview",
        "institution-reviews/institution-reviews",
        "hub-review-write/hub-review-write",
        "hub-reviews/hub-reviews",
        "mdac/mdac",
        "mdac-webview/mdac-webview",
        "mdac-service-notice/mdac-service-notice",
        "common-webview/common-webview",
        "hub-detail/hub-detail",
        "favorites-compare/favorites-compare",
        "travel-packing/travel-packing",
        "travel-airport/travel-airport",
        "travel-study/travel-study",
        "travel-abroad/travel-abroad",
        "travel-transfer/travel-transfer",
        "durian-group-buy/durian-group-buy",
        "travel-departure/travel-departure",
        "exchange-rate/exchange-rate",
        "about-app/about-app",
        "cefr-assessment/age-select",
        "cefr-assessment/exam",
        "cefr-assessment/result",
      ],
    }
  `)
})
