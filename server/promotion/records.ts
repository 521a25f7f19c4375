import { HUB_SUB_META } from '@/model/hub/hub-tables'
import { COMMISSION_DEFAULTS, type AffiliateCommissionSettings } from '@/model/promotion/commission-settings'
import type { CommissionStatus, WithdrawalStatus } from '@/model/promotion/ledger-answers'
import { defineCollection, defineSetting } from '../core/documents'

/** Somebody who brings customers, or has asked to. */
export interface AffiliateAgent {
  userUid: number
  /** A master may recruit others, a sub brings customers only. */
  tier: 'master' | 'sub'
  status: 'pending' | 'active' | 'disabled' | 'rejected'
  /** Six to sixteen capital letters and digits; empty until the application is approved. */
  agentCode: string
  parentAgentCode: string
  applyNote: string
  rejectReason: string
  createdAt: number
}

export const AffiliateAgents = defineCollection<AffiliateAgent>('affiliate-agents', ['userUid', 'agentCode'])

/** Under the uid of the customer: who has brought them. */
export interface AffiliateAttribution {
  agentCode: string
  /** Where the customer came upon the code. */
  source: string
  /** A candidate has yet to prove their phone number. */
  status: 'candidate' | 'active' | 'released'
  createdAt: number
  /** From then on another code can take the customer over, unless a paid order protects them. */
  bindExpiresAt: number
}

export const AffiliateAttributions = defineCollection<AffiliateAttribution>('affiliate-attributions', ['agentCode'])

/** One promoter's part of one order, at the rates of the day on which it was booked. Amounts are whole cents. */
export interface Commission {
  orderId: number
  orderTitle: string
  categoryKey: string
  buyerUid: number
  agentId: number
  agentCode: string
  agentTier: AffiliateAgent['tier']
  splitRole: 'seller' | 'master_override'
  status: CommissionStatus
  /** That of the order. Amounts in different currencies are never added. */
  currency: string
  poolCents: number
  sharePercent: number
  /** Below 0 in the entry that takes back a commission that was paid out before its order was refunded. */
  agentCents: number
  baseRatePercent: number
  levelKey: string
  levelAddPercent: number
  ratePercent: number
  /** The order's price in ringgit, which counts towards the seller's level. */
  volumeCents: number
  /** Until then no other code can take the buyer over; null is for good. */
  protectsUntil: number | null
  isRefunded: boolean
  voidReason: string
  /** The withdrawal that waits to pay it, or has paid it. */
  withdrawalId: number | null
  createdAt: number
  observedUntil: number
}

export const Commissions = defineCollection<Commission>('affiliate-commissions', [
  'agentId',
  'orderId',
  'buyerUid',
  'status',
])

export interface Withdrawal {
  agentId: number
  agentCode: string
  userUid: number
  status: WithdrawalStatus
  currency: string
  cents: number
  ledgerCount: number
  rejectReason: string
  createdAt: number
}

export const Withdrawals = defineCollection<Withdrawal>('affiliate-withdrawals', ['agentId', 'status'])

export const AffiliateSettings = defineSetting<AffiliateCommissionSettings>('affiliate-settings', {
  ...COMMISSION_DEFAULTS,
  categoryRates: [{ key: 'institution', label: '语言机构' }, ...Object.values(HUB_SUB_META)].map(({ key, label }) => ({
    key,
    labelZh: label,
    ratePercent: COMMISSION_DEFAULTS.defaultRatePercent,
  })),
  levelTiers: [
    { key: 'bronze', nameZh: '铜牌', nameEn: 'Bronze', minAmount: 0, addPercent: 0 },
    { key: 'silver', nameZh: '银牌', nameEn: 'Silver', minAmount: 10_000, addPercent: 1 },
    { key: 'gold', nameZh: '金牌', nameEn: 'Gold', minAmount: 50_000, addPercent: 2 },
  ],
})
