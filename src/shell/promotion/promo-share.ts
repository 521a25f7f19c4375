/** Passing the app on. Promoters do it with their code, everybody else without. */
import { t } from '@/locale/lookup'
import { showToast } from '@/phone/layers/feedback'
import { openLayer } from '@/phone/layers/open-layers'
import { switchTab } from '@/phone/pages'
import { isShareCancelled, shareFailureText, shareWxMiniProgramCard, type ShareOutcome } from '../share/share-card'
import { buildAffiliateRefSharePath, type ShareTarget } from '../share/share-links'
import { getCachedAffiliateAgent, isActiveAffiliateAgent } from './affiliate-agent'
import PromoShareSheet from './PromoShareSheet.vue'
import {
  buildAffiliateInviteWebUrl,
  isFormalAffiliateAgentCode,
  normalizeAffiliateAgentCode,
  PROMO_TAB,
} from './referral'

/**
 * What one share carries. Title and path are a must; the other fields are filled only when there
 * is a formal code to pass on.
 */
interface AppSharePayload {
  title: string
  summary?: string
  path: string
  webUrl?: string
  agentCode?: string
  card?: ShareTarget
}

/** Null for what is no formal code. */
export function buildAffiliateSharePayload(code: unknown): Required<AppSharePayload> | null {
  // The check normalizes for itself, so `tw-8k26` passes and is shared as `TW8K26`, while
  // `P123456` gives null.
  if (!isFormalAffiliateAgentCode(code)) return null
  const agentCode = normalizeAffiliateAgentCode(code)
  return {
    title: t('affiliatePromo.shareTitle'),
    summary: t('affiliatePromo.shareSummary'),
    path: buildAffiliateRefSharePath(agentCode),
    webUrl: buildAffiliateInviteWebUrl(agentCode),
    agentCode,
    card: { kind: 'ref', code: agentCode },
  }
}

/**
 * An empty code and one that isn't formal end alike: the home page is shared, without any code.
 */
function buildAffiliateShareOrDefault(code: unknown): AppSharePayload {
  return (
    buildAffiliateSharePayload(code) ?? {
      title: t('affiliatePromo.appShareTitle'),
      path: '/pages/index/index',
    }
  )
}

export async function sharePromoCard(): Promise<ShareOutcome> {
  const agent = getCachedAffiliateAgent()
  // An active promoter may still have a code that isn't formal; the share then goes out without
  // it.
  const code = isActiveAffiliateAgent(agent) ? agent.agentCode : ''
  try {
    // Awaited here, since a rejection of a promise that is merely returned would pass by the catch
    // below.
    return await shareWxMiniProgramCard(buildAffiliateShareOrDefault(code))
  } catch (error) {
    // Comes before the toast, so that a person who backs out isn't told of a failure.
    if (isShareCancelled(error)) return { ok: false, cancelled: true }
    const err = shareFailureText(error)
    showToast(err || t('common.operationFailed'))
    return { ok: false, err }
  }
}

/** For somebody who is no active promoter. The tab has the way to apply, or says how the application stands. */
export async function askHowToPromote(): Promise<void> {
  const status = getCachedAffiliateAgent()?.status
  // An agent that is not loaded counts as not applied, because the cache is read without asking
  // the server.
  const hasApplied = status === 'pending' || status === 'disabled'
  const choice = await openLayer<'share' | 'apply'>(PromoShareSheet, { hasApplied })
  // A choice that is neither of the two does nothing. The outcome of the share isn't needed here,
  // as sharePromoCard shows its own failures.
  if (choice === 'share') await sharePromoCard()
  if (choice === 'apply') await switchTab(PROMO_TAB)
}
