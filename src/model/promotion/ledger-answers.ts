/** What the server answers about commissions and withdrawals. */
import { toNumber } from '@/base/fields'
import type { AffiliateLevelTier } from './commission-settings'

export type CommissionStatus = 'pending' | 'withdrawable' | 'voided' | 'paid'
export type WithdrawalStatus = 'pending' | 'paid' | 'rejected' | 'cancelled'

/** `Money` as it is answered. */
export interface AmountAnswer {
  currency: string
  amount: number
}

export interface AffiliateCommissionEntry {
  id: number
  orderId: number
  orderTitle: string
  status: CommissionStatus
  currency: string
  /** What the order earns for all of its promoters together. */
  poolAmount: number
  sharePercent?: number
  agentAmount: number
  baseRatePercent: number
  levelKey: string
  levelAddPercent: number
  ratePercent: number
  agentId: number
  agentCode: string
  /** Only in the list of administrators. */
  agentNickName?: string
  agentTier: 'master' | 'sub'
  /** "master_override" is a master's part of a sub-agent's sale. */
  splitRole: string
  buyerUid: number
  buyerNickName: string
  categoryKey: string
  voidReason: string
}

export interface AffiliateCommissionSummary {
  /** In the currency of the newest entry. */
  pendingAmount?: number
  availableAmount?: number
  availableCurrency?: string
  /** Stands in for a missing `availableAmount`. */
  withdrawableAmount?: number
  /** What there is besides, in other currencies. */
  otherPending?: AmountAnswer[]
  otherAvailable?: AmountAnswer[]
}

export interface AffiliateCommissionLevel {
  enabled: boolean
  tier?: AffiliateLevelTier | null
  /** In yuan, like the levels' thresholds. */
  volume?: number
  periodMonths?: number
}

export interface AffiliateCommissionsAnswer {
  list?: AffiliateCommissionEntry[]
  /** These two only in a promoter's own list. */
  summary?: AffiliateCommissionSummary
  level?: AffiliateCommissionLevel
}

export interface AffiliateWithdrawal extends AmountAnswer {
  id: number
  status: WithdrawalStatus
  /** How many commissions it pays out. */
  ledgerCount: number
  userUid: number
  agentNickName: string
  agentCode: string
  agentPhone: string
  applyNote?: string
  rejectReason: string
}

export interface AffiliateWithdrawalsAnswer {
  list?: AffiliateWithdrawal[]
  /** What the promoter's next withdrawal would pay. */
  balance?: AmountAnswer
}

/** What a payment has booked. */
export interface CommissionResult {
  skipped?: boolean
  /** Why nothing was booked: "no_attribution", "agent_inactive", "self_purchase", "zero_amount", "already_exists", … */
  reason?: string
  ledgers?: AffiliateCommissionEntry[]
  /** Stands in for missing `ledgers`. */
  ledger?: AffiliateCommissionEntry
}

/** "12.50"; `fallback` for what is no number. */
export function formatMoney(value: unknown, fallback = '0.00'): string {
  return toNumber(value)?.toFixed(2) ?? fallback
}
