/** Where the buttons of the promotion tab lead. Each needs a session. */
import { translateMessage } from '@/locale/lookup'
import { pushPage } from '@/phone/pages'
import { requireLogin } from '@/session/login-redirect'
import { openAffiliateCs, openPlatformCs } from '@/shell/links/hand-off'

export function goApply(): void {
  if (requireLogin(goApply, '')) void pushPage('/subPkgExtra/affiliate-apply/affiliate-apply')
}

export function goCsSettings(): void {
  if (requireLogin(goCsSettings, '')) void pushPage('/subPkg/affiliate-cs-settings/affiliate-cs-settings')
}

export function contactPlatformOps(): void {
  if (!requireLogin(contactPlatformOps, '')) return
  openPlatformCs(translateMessage('msg.platformService'), translateMessage('affiliatePromo.contactOpsSeed'))
}

export function contactAffiliateAdvisor(): void {
  if (requireLogin(contactAffiliateAdvisor, '')) openAffiliateCs(translateMessage('affiliatePromo.contactAdvisorSeed'))
}
