/** Who may read and change a learner profile. A spouse reads the children, tests with them and never changes them. */
import { PROFILE_ADULT, PROFILE_CHILD } from '@/model/learners/profiles'
import { requireProvenPhone } from '../account/account-states'
import type { User } from '../account/records'
import type { Documents, Stored } from '../core/documents'
import { ApiProblem, notFound } from '../core/problem'
import { AssessmentResults } from '../level-test/result-records'
import { CoViewRequests, LearnerProfiles, SpouseBindings, type Profile } from './records'

export function spouseUidOf(db: Documents, uid: number): number | undefined {
  return db.collection(SpouseBindings).get(uid)?.spouseUid
}

export function unbindSpouse(db: Documents, uid: number): void {
  db.collection(SpouseBindings).delete({ id: [uid, spouseUidOf(db, uid) ?? uid] })
}

/** The account's own, then the children of the spouse. */
export function profilesSeenBy(db: Documents, uid: number): Stored<Profile>[] {
  const profiles = db.collection(LearnerProfiles)
  const spouseUid = spouseUidOf(db, uid)
  return [...profiles.find({ uid }), ...(spouseUid ? profiles.find({ uid: spouseUid, type: PROFILE_CHILD }) : [])]
}

/** For reading a profile or its results, and for adding one. A stranger's profile is answered like one that doesn't exist. */
export function requireReadableProfile(db: Documents, uid: number, id: number): Stored<Profile> {
  const profile = profilesSeenBy(db, uid).find(each => each.id === id)
  if (!profile) throw notFound()
  return profile
}

/** For changing a profile. */
export function requireOwnProfile(db: Documents, uid: number, id: number): Stored<Profile> {
  const profile = requireReadableProfile(db, uid, id)
  if (profile.uid !== uid) throw new ApiProblem(403, 'READ_ONLY', ['配偶档案仅可查看', 'Spouse profile is view-only'])
  return profile
}

export function adultProfileOf(db: Documents, uid: number): Stored<Profile> | undefined {
  return db.collection(LearnerProfiles).first({ uid, type: PROFILE_ADULT })
}

export function childWithIdCard(db: Documents, idCardNo: string): Stored<Profile> | undefined {
  return db.collection(LearnerProfiles).first({ idCardNo, type: PROFILE_CHILD })
}

/** The child that a request or an appeal of this account is about. */
export function requireOthersChild(db: Documents, user: Stored<User>, idCardNo: string): Stored<Profile> {
  requireProvenPhone(user)
  const child = childWithIdCard(db, idCardNo)
  if (child && child.uid !== user.id) return child
  throw new ApiProblem(404, 'CHILD_NOT_FOUND', [
    '没有其他账号添加过该身份证',
    'No other account has a child with this ID number',
  ])
}

/** The one place where a profile goes. A binding ends with the adult profile that it needs. */
export function deleteProfile(db: Documents, { id, uid, type, idCardNo }: Stored<Profile>): void {
  db.transaction(() => {
    db.collection(LearnerProfiles).delete({ id })
    db.collection(AssessmentResults).delete({ profileId: id })
    if (type === PROFILE_ADULT) unbindSpouse(db, uid)
    else db.collection(CoViewRequests).delete({ holderUid: uid, idCardNo })
  })
}
