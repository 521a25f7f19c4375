import type { IdCardAppeal, IdCardAppealForm, SpouseInvite } from '@/model/learners/learner-answers'
import type { LearnerProfileForm } from '@/model/learners/profiles'
import { defineCollection } from '../core/documents'

/** An approved appeal changes `uid`, so what belongs to a learner is kept under the profile's id. */
export interface Profile extends LearnerProfileForm {
  uid: number
}

export const LearnerProfiles = defineCollection<Profile>('learner-profiles', ['uid', 'idCardNo'])

/** Under the uid: a couple has two. */
export const SpouseBindings = defineCollection<{ spouseUid: number }>('spouse-bindings')

/** An account's latest code, under its uid. */
export const SpouseInvites = defineCollection<SpouseInvite & { isUsed: boolean }>('spouse-invites', ['code'])

/** Kept until it is answered. */
interface WaitingCoViewRequest {
  requesterUid: number
  holderUid: number
  idCardNo: string
}

export const CoViewRequests = defineCollection<WaitingCoViewRequest>('co-view-requests', ['holderUid'])

export interface Appeal extends IdCardAppealForm, Pick<IdCardAppeal, 'status' | 'createdAt' | 'adminNote'> {
  uid: number
  decidedAt?: number
  /** From whom an approval has taken the profile. */
  holderUid?: number
}

export const IdCardAppeals = defineCollection<Appeal>('id-card-appeals', ['uid', 'status'])

/** A photo that was uploaded for an appeal, whether or not the appeal was sent. */
interface AppealPhoto {
  uid: number
  key: string
  /** The private path by which the app reads it. */
  url: string
}

export const AppealPhotos = defineCollection<AppealPhoto>('appeal-photos', ['uid', 'url'])
