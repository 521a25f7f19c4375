/** What promoters, and those whom they bring, ask the server. */
import { appendQueryParams } from '@/api/query'
import type { LooseRecord } from '@/base/fields'
import { authApiRequest } from '@/session/auth-request'

/** Milliseconds or a date text. */
type Time = number | string | null

export interface AffiliateAgent {
  id: number
  /** Who applied. */
  userUid: number
  nickName: string
  /** The whole number for staff; other promoters see it masked. */
  phone?: string
  phoneMasked?: string
  /** A master may recruit others, a sub brings customers only. */
  tier: 'master' | 'sub'
  status: 'pending' | 'active' | 'disabled' | 'rejected'
  agentCode: string
  /** The master under whom a sub applied. */
  parentAgentCode?: string
  applyNote?: string
  rejectReason?: string
}

/** The promoter who brought a person, and for how long that counts. */
export interface AffiliateAttribution {
  agentCode: string
  /** A candidate still has to verify their phone number. */
  status: 'candidate' | 'active' | 'expired' | 'released'
  /** It counts now. */
  effective: boolean
  /** No other code can take the person over. */
  locked: boolean
  lockReason?: 'repurchase_permanent' | 'repurchase_window' | string
  repurchaseProtectUntil?: Time
  repurchaseProtectPermanent?: boolean
  bindExpiresAt?: Time
}

export interface AffiliateAttributionAnswer {
  attribution: AffiliateAttribution | null
  phoneVerified: boolean
  settings: { bindWindowDays: number }
}

export interface AffiliateBindAnswer {
  result?: 'bound' | 'already' | 'locked' | 'need_phone' | string
  message?: string
  phoneVerified?: boolean
  attribution?: AffiliateAttribution | null
}

export function fetchMyAffiliateAgent() {
  return authApiRequest<{ agent?: AffiliateAgent | null }>({ path: '/user/affiliate/me' })
}

export function fetchMyAffiliateAttribution() {
  return authApiRequest<AffiliateAttributionAnswer>({ path: '/user/affiliate/attribution' })
}

/** `source` tells where the person came upon the code. */
export function bindAffiliate(agentCode: string, source: string) {
  const data = { agentCode, source }
  return authApiRequest<AffiliateBindAnswer>({ path: '/user/affiliate/bind', method: 'POST', data })
}

/** Makes a candidate's attribution count, once their phone number is verified. */
export function confirmAffiliateBind() {
  return authApiRequest<AffiliateBindAnswer>({ path: '/user/affiliate/bind/confirm', method: 'POST', data: {} })
}

export function fetchAffiliateCommissions({ status, limit }: { status?: string; limit?: number } = {}) {
  return authApiRequest<LooseRecord>({ path: appendQueryParams('/user/affiliate/commissions', { status, limit }) })
}

export function fetchAffiliateWithdrawals({ limit }: { limit?: number } = {}) {
  return authApiRequest<LooseRecord>({ path: appendQueryParams('/user/affiliate/withdrawals', { limit }) })
}
