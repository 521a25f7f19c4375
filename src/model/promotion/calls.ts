/** What promoters, those whom they bring, and administrators ask about commissions. */
import { call, type NoFields } from '@/base/calls'
import type {
  AffiliateAgent,
  AffiliateAgentAnswer,
  AffiliateAgentsAnswer,
  AffiliateAttributionAnswer,
  AffiliateBindAnswer,
  AffiliateInviteAnswer,
} from './affiliate-answers'
import type { CommissionSettingsAnswer, CommissionSettingsChange } from './commission-settings'
import type { AffiliateCommissionsAnswer, AffiliateWithdrawalsAnswer } from './ledger-answers'

interface ListQuery {
  status?: string
  limit?: number
}

type Tier = AffiliateAgent['tier']

export const readAttribution = call<NoFields, AffiliateAttributionAnswer>('GET', '/user/affiliate/attribution')
/** `source` tells where the person came upon the code. */
export const bindToPromoter = call<{ agentCode: string; source: string }, AffiliateBindAnswer>(
  'POST',
  '/user/affiliate/bind',
)
/** Makes a candidate's attribution count, once their phone number is verified. */
export const confirmPromoter = call<NoFields, AffiliateBindAnswer>('POST', '/user/affiliate/bind/confirm')

export const readOwnAgent = call<NoFields, AffiliateAgentAnswer>('GET', '/user/affiliate/me')
export const applyAsAgent = call<{ tier: Tier; parentAgentCode: string; applyNote: string }, AffiliateAgentAnswer>(
  'POST',
  '/user/affiliate/apply',
)
export const listSubAgents = call<NoFields, AffiliateAgentsAnswer>('GET', '/user/affiliate/my-subs')
export const readInviteLink = call<NoFields, AffiliateInviteAnswer>('GET', '/user/affiliate/invite-link')
/** A PNG picture. */
export const drawInviteQr = call<{ code: string }>('GET', '/user/affiliate/invite-qrcode')

export const listOwnCommissions = call<ListQuery, AffiliateCommissionsAnswer>('GET', '/user/affiliate/commissions')
export const listOwnWithdrawals = call<ListQuery, AffiliateWithdrawalsAnswer>('GET', '/user/affiliate/withdrawals')
/** The server pays the whole balance: of the next currency, unless `currency` names one. */
export const requestWithdrawal = call<{ currency?: string }>('POST', '/user/affiliate/withdrawals')

export const listAgents = call<ListQuery, AffiliateAgentsAnswer>('GET', '/admin/affiliate-agents')
export const approveAgent = call<{ id: number; tier?: Tier }>('POST', '/admin/affiliate-agents/:id/approve')
export const enableAgent = call<{ id: number; tier?: Tier }>('POST', '/admin/affiliate-agents/:id/enable')
export const disableAgent = call<{ id: number }>('POST', '/admin/affiliate-agents/:id/disable')
export const rejectAgent = call<{ id: number; reason?: string }>('POST', '/admin/affiliate-agents/:id/reject')

export const listCommissions = call<ListQuery, AffiliateCommissionsAnswer>('GET', '/admin/affiliate-commissions')
export const releaseCommission = call<{ id: number }>('POST', '/admin/affiliate-commissions/:id/withdrawable')
export const listWithdrawals = call<ListQuery, AffiliateWithdrawalsAnswer>('GET', '/admin/affiliate-withdrawals')
export const markWithdrawalPaid = call<{ id: number }>('POST', '/admin/affiliate-withdrawals/:id/pay')
export const rejectWithdrawal = call<{ id: number; reason?: string }>('POST', '/admin/affiliate-withdrawals/:id/reject')

export const readCommissionSettings = call<NoFields, CommissionSettingsAnswer>('GET', '/admin/affiliate-commission')
export const saveCommissionSettings = call<CommissionSettingsChange & { revision?: number }, CommissionSettingsAnswer>(
  'PUT',
  '/admin/affiliate-commission',
)
