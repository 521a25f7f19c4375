/** What the server answers about learner profiles, the binding of spouses and appeals. */
import type { LearnerProfileForm } from './profiles'

export interface LearnerProfileAnswer extends LearnerProfileForm {
  id: number | string
  sharedFromSpouse?: boolean
  readOnly?: boolean
}

export interface LearnerProfileListAnswer {
  list: LearnerProfileAnswer[]
}

/** Comes with the code "ID_CARD_CONFLICT": another account has a child with this number. */
export interface IdCardConflict {
  ownerNick: string
  childName: string
}

export const INVITE_CODE_LENGTH = 6
export const INVITE_MINUTES = 10
/** A code can be replaced once no more than this is left of it. */
export const INVITE_RENEWABLE_SECONDS = 300

export interface SpouseInvite {
  code: string
  expiresAt: number
}

export interface CoViewRequest {
  id: number | string
  requesterNick: string
  idCardNo: string
}

export interface SpouseStatus {
  hasAdultProfile: boolean
  bound: boolean
  spouse: { nickName: string } | null
  activeInvite: SpouseInvite | null
  pendingCoViewRequests: CoViewRequest[]
}

/** The photos are private paths: see `resolvePrivateMediaTemps`. */
export interface IdCardAppealForm {
  idCardNo: string
  childPhotoUrl: string
  idFrontUrl: string
  idBackUrl: string
  birthCertUrl?: string
}

export const APPEAL_STATES = ['pending', 'approved', 'rejected'] as const
export type AppealState = (typeof APPEAL_STATES)[number]

interface AppealParty {
  userId: number
  userNick: string
  userPhone: string
}

export interface IdCardAppeal extends IdCardAppealForm, AppealParty {
  id: number
  /** Whose child it is; after an approval, whose it was. */
  holder?: AppealParty
  status: AppealState
  createdAt: number
  adminNote: string
}

export interface AppealListAnswer {
  list: IdCardAppeal[]
}

export interface AppealCountAnswer {
  pending: number
}
