import type { AffiliateAttribution as AttributionView } from '@/model/promotion/affiliate-answers'
import type { Documents, Stored } from '../core/documents'
import { AffiliateAgents, Commissions, type AffiliateAttribution } from './records'

/**
 * An attribution as it stands now. Protection is read from the ledger, so that it ends with the refund of its order. It
 * rests while its promoter is switched off, and another code can take the customer over.
 */
export function attributionView(db: Documents, attribution: Stored<AffiliateAttribution>): AttributionView {
  const { id: buyerUid, agentCode, status, bindExpiresAt } = attribution
  const sales = db.collection(Commissions).find({ buyerUid, agentCode, splitRole: 'seller', isRefunded: false })
  const protectedUntil = Math.max(0, ...sales.map(({ protectsUntil }) => protectsUntil ?? Infinity))
  const isPermanent = protectedUntil === Infinity
  const isProtected = protectedUntil > Date.now()
  const hasPromoter = db.collection(AffiliateAgents).count({ agentCode, status: 'active' }) > 0
  const isCurrent = hasPromoter && status !== 'released' && (isProtected || bindExpiresAt > Date.now())
  const protectionReason = isPermanent ? 'repurchase_permanent' : 'repurchase_window'
  return {
    agentCode,
    status: isCurrent || status === 'released' ? status : 'expired',
    effective: isCurrent && status === 'active',
    locked: isCurrent,
    lockReason: isCurrent ? (isProtected ? protectionReason : 'bind_window') : '',
    repurchaseProtectUntil: isProtected && !isPermanent ? protectedUntil : null,
    repurchaseProtectPermanent: isPermanent,
    bindExpiresAt,
  }
}
