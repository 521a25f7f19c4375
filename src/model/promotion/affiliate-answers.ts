/** What the server answers about promoters and those whom they bring. */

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

/** Why an application was refused. Not every server sends the code. */
export function asksForProvenPhone(code: string, message: string): boolean {
  return code === 'PHONE_NOT_VERIFIED' || message.includes('手机号验证')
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

export interface AffiliateAgentAnswer {
  /** Null for somebody who never applied. */
  agent?: AffiliateAgent | null
}

export interface AffiliateAgentsAnswer {
  list?: AffiliateAgent[]
}

export interface AffiliateInviteAnswer {
  inviteUrl?: string
}
