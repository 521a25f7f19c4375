/** What families ask about learner profiles, their spouse and their ID-card appeals, and what administrators do with those. */
import { call, type NoFields } from '@/base/calls'
import type {
  AppealCountAnswer,
  AppealListAnswer,
  AppealState,
  IdCardAppealForm,
  LearnerProfileAnswer,
  LearnerProfileListAnswer,
  SpouseInvite,
  SpouseStatus,
} from './learner-answers'
import type { LearnerProfileForm } from './profiles'

type Id = number | string

/** With the children that the spouse shares. */
export const listProfiles = call<NoFields, LearnerProfileListAnswer>('GET', '/cefr/profiles')
/** Like a change it may be refused with the code "ID_CARD_CONFLICT". */
export const createProfile = call<LearnerProfileForm, LearnerProfileAnswer>('POST', '/cefr/profiles')
/** The form of an edited profile brings along what else the server has told of it, its `id` for one. */
export const changeProfile = call<LearnerProfileForm & { profileId: Id }>('PATCH', '/cefr/profiles/:profileId')

export const readSpouseStatus = call<NoFields, SpouseStatus>('GET', '/user/spouse/status')
export const inviteSpouse = call<NoFields, SpouseInvite>('POST', '/user/spouse/invite')
/** A PNG picture. */
export const drawSpouseInviteQr = call<{ code: string }>('GET', '/user/spouse/invite-qrcode')
export const redeemSpouseInvite = call<{ code: string }>('POST', '/user/spouse/redeem')
export const unbindFromSpouse = call('DELETE', '/user/spouse/unbind')

/** Asks the account that has the child of this number to share it. */
export const requestCoView = call<{ idCardNo: string }>('POST', '/user/spouse/co-view-request')
export const acceptCoView = call<{ id: Id }>('POST', '/user/spouse/co-view-request/:id/accept')
export const rejectCoView = call<{ id: Id }>('POST', '/user/spouse/co-view-request/:id/reject')

/** A form with the file. */
export const uploadAppealPhoto = call<NoFields, { url: string }>('POST', '/user/spouse/appeal/upload')
export const submitAppeal = call<IdCardAppealForm>('POST', '/user/spouse/appeal')

export const listAppeals = call<{ filter: AppealState | 'all' }, AppealListAnswer>('GET', '/admin/id-card-appeals')
export const countWaitingAppeals = call<NoFields, AppealCountAnswer>('GET', '/admin/id-card-appeals/pending-count')
/** `seenHolder` is the account from which the administrator means to take the child. */
export const approveAppeal = call<{ id: number; seenHolder?: number }>('POST', '/admin/id-card-appeals/:id/approve')
export const rejectAppeal = call<{ id: number; adminNote: string }>('POST', '/admin/id-card-appeals/:id/reject')

export const listProfilesOf = call<{ uid: Id }, LearnerProfileListAnswer>('GET', '/admin/users/:uid/learner-profiles')
export const changeProfileOf = call<LearnerProfileForm & { uid: Id; profileId: Id }>(
  'PATCH',
  '/admin/users/:uid/learner-profiles/:profileId',
)
export const deleteProfileOf = call<{ uid: Id; profileId: Id }>(
  'DELETE',
  '/admin/users/:uid/learner-profiles/:profileId',
)
