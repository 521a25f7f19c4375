/*
 * Gathers the session's user from several collections. Later spreads win: family info, or its
 * empty form, comes first, its `id` is blanked, and the account's own fields and phone state
 * follow.
 */
import { phoneStateOf } from './account-states'
import { hasPassword } from './credentials'
import type { Documents, Stored } from './documents'
import { profileChangeQuotaOf } from './profile-changes'
import { emptyFamilyInfo, FamilyInfos, GuardianPassports } from './records/family-info'
import type { User } from './records/users'

/** The user as the app's session keeps it. */
export function sessionUserOf(db: Documents, user: Stored<User>) {
  // `deletionDueAt` is taken out, so the app learns only whether a deletion is pending, not when.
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
    guardianPassportProxyPath: hasGuardianPassport ? '/user/passport/file' : null,
    guardianPassportUrl: null,
  }
}
