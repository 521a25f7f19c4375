import { fetchQrPicture } from '@/api/qr-picture'
import { appendQueryParams } from '@/api/query'
import type {
  AffiliateAgent,
  AffiliateAgentAnswer,
  AffiliateAgentsAnswer,
  AffiliateInviteAnswer,
} from '@/model/promotion/affiliate-answers'
import { authApiRequest } from '@/session/auth-request'

export function applyAsAgent(data: Required<Pick<AffiliateAgent, 'tier' | 'parentAgentCode' | 'applyNote'>>) {
  return authApiRequest<AffiliateAgentAnswer>({ path: '/user/affiliate/apply', method: 'POST', data })
}

export function fetchMySubAgents() {
  return authApiRequest<AffiliateAgentsAnswer>({ path: '/user/affiliate/my-subs' })
}

export function fetchInviteLink() {
  return authApiRequest<AffiliateInviteAnswer>({ path: '/user/affiliate/invite-link' })
}

export function fetchInviteQr(code: string): Promise<string> {
  return fetchQrPicture(appendQueryParams('/user/affiliate/invite-qrcode', { code }))
}

/** It names no amount: the server pays the whole balance. */
export function requestWithdrawal() {
  return authApiRequest<unknown>({ path: '/user/affiliate/withdrawals', method: 'POST', data: {} })
}
