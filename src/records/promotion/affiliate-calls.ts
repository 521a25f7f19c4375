/** What promoters, and those whom they bring, ask the server. */
import { appendQueryParams } from '@/api/query'
import type {
  AffiliateAgentAnswer,
  AffiliateAttributionAnswer,
  AffiliateBindAnswer,
} from '@/model/promotion/affiliate-answers'
import type { AffiliateCommissionsAnswer, AffiliateWithdrawalsAnswer } from '@/model/promotion/ledger-answers'
import { authApiRequest } from '@/session/auth-request'

export function fetchMyAffiliateAgent() {
  return authApiRequest<AffiliateAgentAnswer>({ path: '/user/affiliate/me' })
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
  return authApiRequest<AffiliateCommissionsAnswer>({
    path: appendQueryParams('/user/affiliate/commissions', { status, limit }),
  })
}

export function fetchAffiliateWithdrawals({ limit }: { limit?: number } = {}) {
  return authApiRequest<AffiliateWithdrawalsAnswer>({
    path: appendQueryParams('/user/affiliate/withdrawals', { limit }),
  })
}
