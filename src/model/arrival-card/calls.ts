/** What phones ask about a family's travelers, invitations to fill in a card, and cards that staff submit. */
import { call, type NoFields } from '@/base/calls'
import type { LooseRecord } from '@/base/fields'
import type {
  AddressLookupAnswer,
  AssistListAnswer,
  AssistState,
  InviteAnswer,
  InviteSubmitAnswer,
  MdacCloudTraveler,
  ShareTokenAnswer,
  TravelersAnswer,
} from './answers'
import type { MdacForm } from './form'

export const listTravelers = call<NoFields, TravelersAnswer>('GET', '/user/mdac/travelers')
/** Adds or updates these; the others stay. */
export const saveTravelers = call<{ travelers: readonly MdacCloudTraveler[] }, TravelersAnswer>(
  'PUT',
  '/user/mdac/travelers',
)
export const removeTraveler = call<{ key: string }>('DELETE', '/user/mdac/travelers/:key')

export const createInvite = call<NoFields, ShareTokenAnswer>('POST', '/user/mdac/invite')
export const readInvite = call<{ token: string }, InviteAnswer>('GET', '/user/mdac/invite/:token')
/** The traveler goes into the list of whoever has sent the invitation. */
export const submitInvite = call<{ token: string; form: MdacForm; label: string }, InviteSubmitAnswer>(
  'POST',
  '/user/mdac/invite/:token/submit',
)
/** Takes over a form that a friend has filled in and shared. */
export const acceptPrefill = call<{ token: string }>('POST', '/user/mdac/prefill-share/:token/accept')

export const requestAssistance = call<{ form: MdacForm; profileKey: string; label: string }>(
  'POST',
  '/user/mdac/admin-submit',
)
export const listAssistRequests = call<{ status: AssistState }, AssistListAnswer>('GET', '/admin/mdac/submits')
export const countAssistRequests = call<NoFields, { pending?: number }>('GET', '/admin/mdac/submits/pending-count')
/** `mdacPin` is what the official site has given out for the card. */
export const settleAssistRequest = call<{ id: number; status: 'done' | 'cancelled'; mdacPin?: string }>(
  'PATCH',
  '/admin/mdac/submits/:id',
)

/** `state` and `city` are sent, too, and always empty. */
export interface PostcodeQuery {
  address1: string
  address2: string
  state: string
  city: string
}
export const lookUpPostcode = call<PostcodeQuery, AddressLookupAnswer>('GET', '/mdac/postcode-lookup')

// --- photos of documents -------------------------------------------------------------------------------------------------

export const RECOGNITION_KINDS = [
  'passport-ocr',
  'idcard-ocr',
  'address-ocr',
  'flight-ticket-ocr',
  'schedule-ocr',
] as const
export type RecognitionKind = (typeof RECOGNITION_KINDS)[number]

interface RecognitionAnswer {
  /** The fields that were found. */
  data: LooseRecord
}
/** A form with the file. */
export const uploadPhotoToRead = (kind: RecognitionKind) => call<NoFields, RecognitionAnswer>('POST', `/mdac/${kind}`)
/** The same photo as a text, for networks that refuse uploads. */
export const sendPhotoToRead = (kind: RecognitionKind) =>
  call<{ imageBase64: string }, RecognitionAnswer>('POST', `/mdac/${kind}-json`)
