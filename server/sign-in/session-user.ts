import { readGuardianPassport } from '@/model/account/calls'
import { phoneStateOf } from '../account/account-states'
import { hasPassword } from '../account/credentials'
import { emptyFamilyInfo, FamilyInfos, GuardianPassports } from '../account/family-info-records'
import { profileChangeQuotaOf } from '../account/profile-changes'
import type { User } from '../account/records'
import type { Documents, Stored } from '../core/documents'

/** The user as the app's session keeps it. */
export function sessionUserOf(db: Documents, user: Stored<User>) {
  const { id: uid, deletionDueAt, ...fields } = user
  const hasGuardianPassport = db.collection(GuardianPassports).get(uid) !== undefined
  return {
    ...(db.collection(FamilyInfos).get(uid) ?? emptyFamilyInfo),
    id: undefined,
    uid,
    ...fields,
    ...phoneStateOf(db, user),
    pendingDeletion: Boolean(deletionDueAt),
    hasPassword: hasPassword(db, uid),
    profileChangeQuota: profileChangeQuotaOf(db, uid),
    hasGuardianPassport,
    guardianPassportProxyPath: hasGuardianPassport ? readGuardianPassport.path : null,
    guardianPassportUrl: null,
  }
}
