import type { AssistState } from '@/model/arrival-card/answers'
import type { MdacForm } from '@/model/arrival-card/form'
import type { TimedForm } from '@/model/arrival-card/profiles'
import { defineCollection } from '../core/documents'

export interface Traveler extends TimedForm {
  uid: number
  /** Its id on the account's phones. */
  key: string
  label: string
  source: 'self' | 'invite' | 'friend_prefill'
  /** A shared copy is deleted then. */
  expiresAt: number | null
  /** The invitation through which it came. */
  invitationId?: number
  /** As the friend has sent it last, through the invitation. */
  sentForm?: MdacForm
  /** The end of the stay that the family was reminded of for the last time. */
  lastRemindedOf?: string
}

export const Travelers = defineCollection<Traveler>('travelers', ['uid', 'expiresAt'])

/** Keeps a phone that hasn't heard of a deletion from sending the traveler back. */
export const DeletedTravelers = defineCollection<{ uid: number; key: string; deletedAt: number }>('deleted-travelers', [
  'uid',
])

interface SharedLink {
  uid: number
  token: string
  createdAt: number
  expiresAt: number
}

export const Invitations = defineCollection<SharedLink & { filledCount: number }>('mdac-invitations', ['token', 'uid'])

interface PrefillShare extends SharedLink {
  form: MdacForm
  label: string
  /** The first who accepts it; it is good for nobody else then. */
  acceptedBy: number | null
}

export const PrefillShares = defineCollection<PrefillShare>('mdac-prefill-shares', ['token', 'uid'])

export interface AssistRequest {
  uid: number
  label: string
  form: MdacForm
  status: AssistState
  mdacPin: string
  createdAt: number
  settledAt?: number
}

export const AssistRequests = defineCollection<AssistRequest>('mdac-assist-requests', ['uid', 'status'])
