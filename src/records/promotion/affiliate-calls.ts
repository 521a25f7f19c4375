/** What promoters, and those whom they bring, ask the server. */
import {
  bindToPromoter,
  confirmPromoter,
  listOwnCommissions,
  listOwnWithdrawals,
  readAttribution,
  readOwnAgent,
} from '@/model/promotion/calls'
import { send } from '@/session/auth-request'

export const fetchMyAffiliateAgent = () => send(readOwnAgent)

export const fetchMyAffiliateAttribution = () => send(readAttribution)

export const bindAffiliate = (agentCode: string, source: string) => send(bindToPromoter, { agentCode, source })

export const confirmAffiliateBind = () => send(confirmPromoter)

export const fetchAffiliateCommissions = (query: { status?: string; limit?: number } = {}) =>
  send(listOwnCommissions, query)

export const fetchAffiliateWithdrawals = (query: { limit?: number } = {}) => send(listOwnWithdrawals, query)
