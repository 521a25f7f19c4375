/** Where the buttons of the promotion tab lead. Each needs a session. */
import { translateMessage } from '@/locale/lookup'
import { pushPage } from '@/phone/pages'
import { ensureLogin } from '@/session/login-redirect'
import { openAffiliateCs, openPlatformCs } from '@/shell/links/hand-off'
import { PROMO_TAB } from '@/shell/promotion/referral'

export function goApply(): void {
  if (ensureLogin(PROMO_TAB)) void pushPage('/subPkgExtra/affiliate-apply/affiliate-apply')
}

export function goCsSettings(): void {
  if (ensureLogin(PROMO_TAB)) void pushPage('/subPkg/affiliate-cs-settings/affiliate-cs-settings')
}

export function contactPlatformOps(): void {
  if (!ensureLogin(PROMO_TAB)) return
  openPlatformCs(translateMessage('msg.platformService'), translateMessage('affiliatePromo.contactOpsSeed'))
}

export function contactAffiliateAdvisor(): void {
  if (ensureLogin(PROMO_TAB)) openAffiliateCs(translateMessage('affiliatePromo.contactAdvisorSeed'))
}
