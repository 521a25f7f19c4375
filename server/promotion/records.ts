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
  /** From then on another code can take the customer over. */
  bindExpiresAt: number
}

export const AffiliateAttributions = defineCollection<AffiliateAttribution>('affiliate-attributions', ['agentCode'])

export const AffiliateSettings = defineSetting('affiliate-settings', {
  /** How long the first code keeps a customer who has not ordered yet. */
  bindWindowDays: 30,
})
