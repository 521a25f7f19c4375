/** What the server answers about travelers, invitations, shares and assisted submissions. */
import type { MessagePair } from '@/locale/family'
import type { MdacForm } from './form'
import type { FieldTimes, TimedForm } from './profiles'

export interface MdacCloudTraveler {
  id: string
  /** The same as `id`. */
  profileKey: string
  label: string
  form: MdacForm & { _fieldUpdatedAt: FieldTimes }
  updatedAt: number
  /** Set by the server alone. */
  source?: string
  expiresAt?: string | null
}

export function toCloudTraveler(id: string, label: string, copy: TimedForm): MdacCloudTraveler {
  const form = { ...copy.form, _fieldUpdatedAt: copy.fieldUpdatedAt }
  return { id, profileKey: id, label, form, updatedAt: copy.updatedAt }
}

export interface TravelersAnswer {
  travelers?: MdacCloudTraveler[]
  /** In place of `travelers`, from a server that answers with the bare list. */
  list?: MdacCloudTraveler[]
}

/** An invitation, or a share of a filled form, is open for so long. */
export const SHARE_DAYS = 7
export const SHARED_ARE_DELETED: MessagePair = [
  '好友分享的资料在 7 日后删除，您补充的内容也会一并删除',
  'What friends have shared is deleted after 7 days, with all that you have added to it',
]
/** Whom one invitation can bring. */
export const MAX_INVITED = 10

/** A new invitation, or a new share of a filled form. */
export interface ShareTokenAnswer {
  token?: string
  expiresAt?: string
  ttlDays?: number
}

export interface InviteAnswer {
  inviterNick: string
  filledCount: number
  maxTravelers: number
  expiresAt: string
  canSubmit: boolean
  status: 'open' | 'expired' | 'full'
}

export type InviteSubmitAnswer = Pick<InviteAnswer, 'filledCount'>

export interface AddressLookup {
  state?: string
  city?: string
  postcode?: string
  /** The values are only a guess, and `message` says so. */
  unrecognized?: boolean
  message?: string
  source?: 'extracted' | 'extracted_postcode' | 'pos_match'
  matchedLocation?: string
}

export interface AddressLookupAnswer {
  ok: boolean
  data: AddressLookup
}

export interface StayReminderAnswer {
  day?: string
  created?: boolean
  skipped?: 'ALREADY_TODAY' | 'NO_ARRIVAL'
}

export type AssistState = 'pending' | 'done' | 'cancelled'

/** A card that a user has handed to the platform, for an administrator to submit. */
export interface MdacAssistSubmission {
  id: number
  status: AssistState | 'processing'
  label: string
  userNick: string
  userId: number
  userPhone: string
  /** Older requests name two fields differently. */
  form?: Partial<MdacForm> & { arrival_date?: string; passport?: string }
  createdAt: number | string
  mdacPin?: string
}

export interface AssistListAnswer {
  items?: MdacAssistSubmission[]
  counts?: Record<AssistState, number>
}
