/** Where the buttons of the promotion tab lead. Each needs a session. */
import { t } from '@/locale/lookup'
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
  openPlatformCs(t('msg.platformService'), t('affiliatePromo.contactOpsSeed'))
}

export function contactAffiliateAdvisor(): void {
  if (requireLogin(contactAffiliateAdvisor, '')) openAffiliateCs(t('affiliatePromo.contactAdvisorSeed'))
}
