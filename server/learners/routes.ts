/*
 * Reads, adds, changes and deletes learner profiles, either for the signed-in account or for the
 * account whose uid stands in the path. A sent form goes through `readForm`, which settles the
 * type and fills the blanks, and a new or changed ID number then has to pass `requireFreeIdCard`
 * before anything is stored. Deletion goes through `deleteProfile`, so that what hangs on a
 * profile goes with it. `viewOf` shapes the profiles that are sent back, depending on who reads
 * them.
 */
import type { FastifyRequest } from 'fastify'
import type { Sent } from '@/base/calls'
import { isBirthDate } from '@/model/learners/birth-date'
import {
  changeProfile,
  changeProfileOf,
  createProfile,
  deleteProfileOf,
  listProfiles,
  listProfilesOf,
} from '@/model/learners/calls'
import { ID_CARD_LENGTH } from '@/model/learners/identity'
import type { IdCardConflict, LearnerProfileAnswer } from '@/model/learners/learner-answers'
import { validateLearnerName } from '@/model/learners/names'
import {
  canAddProfileOfType,
  OWN_RELATION,
  PROFILE_ADULT,
  PROFILE_CHILD,
  PROFILE_TYPES,
  type LearnerProfileForm,
  type ProfileType,
} from '@/model/learners/profiles'
import { RELATION_OPTIONS } from '@/model/learners/relations'
import { requireProvenPhone } from '../account/account-states'
import { Users, type User } from '../account/records'
import { requireUser } from '../core/access'
import { on } from '../core/calls'
import type { Stored } from '../core/documents'
import { matching, oneOf, optional, readInput, text, wholeNumber } from '../core/input'
import { countEvent, HOUR_MS, tooOften, waitFor } from '../core/limits'
import { ApiProblem, notFound } from '../core/problem'
import type { Routes } from '../core/services'
import { childWithIdCard, deleteProfile, profilesSeenBy, requireOwnProfile } from './profiles'
import { LearnerProfiles, type Profile } from './records'

/** A conflict names a child and its family, so numbers must not be tried one after the other. */
const NUMBERS_PER_HOUR = 10

const routes: Routes = (app, { db, deletion }) => {
  const profiles = db.collection(LearnerProfiles)

  // One by one, because results, waiting requests and the spouse binding hang on the single
  // profile and a plain delete by uid would leave them behind.
  deletion.cleanUpBy(uid => profiles.find({ uid }).forEach(profile => deleteProfile(db, profile)))

  on(app, listProfiles, async request => {
    const uid = requireUser(request).id
    return { list: profilesSeenBy(db, uid).map(each => viewOf(each, uid)) }
  })

  on(app, createProfile, async request => {
    const uid = requireUser(request).id
    // The type is read ahead of the form, since it decides whether `readForm` sets the relation
    // itself or reads it from the body.
    const { type } = readInput(request.body, { type: oneOf(PROFILE_TYPES) })
    const profile = { ...readForm(request.body, type), uid }
    // Sent again because the answer was lost.
    const added = profiles.first(profile)
    // Has to come before the two checks below: a repeated child with a full ID number would
    // otherwise be refused as a duplicate of itself.
    if (added) return viewOf(added, uid)
    // Judged by all that the account sees, the children of a spouse included.
    if (!canAddProfileOfType(profilesSeenBy(db, uid), type)) throw limitReached
    requireFreeIdCard(request, profile)
    return viewOf(profiles.insert(profile), uid)
  })

  on(app, changeProfile, async request => {
    const { profileId } = readInput(request.params, { profileId: wholeNumber() })
    // A child of the spouse is answered with 403 here, any other profile that isn't the account's
    // own with 404.
    return change(request, requireOwnProfile(db, requireUser(request).id, profileId))
  })

  on(app, listProfilesOf, async request => {
    const { uid } = readInput(request.params, { uid: wholeNumber() })
    // The reader is taken to be the owner, so no profile is marked as shared or read-only.
    return { list: profiles.find({ uid }).map(each => viewOf(each, uid)) }
  })

  on(app, changeProfileOf, async request => change(request, profileInPath(request)))

  on(app, deleteProfileOf, async request => {
    deleteProfile(db, profileInPath(request))
    return { ok: true }
  })

  function profileInPath({ params }: { params: Sent<Record<'uid' | 'profileId', number | string>> }): Stored<Profile> {
    const { uid, profileId: id } = readInput(params, { uid: wholeNumber(), profileId: wholeNumber() })
    // Both must match, so a profile's id under another account's uid is answered with 404.
    const profile = profiles.first({ uid, id })
    if (!profile) throw notFound()
    return profile
  }

  /** The type never changes. */
  function change(
    request: FastifyRequest & { body: Sent<LearnerProfileForm> },
    profile: Stored<Profile>,
  ): LearnerProfileAnswer {
    // The form replaces all of its fields at once: a `region` that is left out becomes empty and
    // doesn't keep its old value. `id` and `uid` come from the stored profile.
    const changed = { ...profile, ...readForm(request.body, profile.type) }
    // A child that keeps its number would be found by that number and refused as its own
    // duplicate. Saving other fields also costs no try.
    if (changed.idCardNo !== profile.idCardNo) requireFreeIdCard(request, changed)
    profiles.update(profile.id, stored => Object.assign(stored, changed))
    return viewOf(changed, profile.uid)
  }

  // Counts each check of a full number, whether or not it finds a conflict. A refused try throws
  // before `countEvent` and adds nothing to the count.
  function countNumber(user: Stored<User>): void {
    requireProvenPhone(user)
    const event = `id-card-check ${user.id}`
    const waitMs = waitFor(db, event, NUMBERS_PER_HOUR, HOUR_MS)
    if (waitMs) throw tooOften('TOO_MANY_TRIES', ['尝试次数过多', 'Too many tries'], waitMs)
    countEvent(db, event, HOUR_MS)
  }

  // Only children are searched, so a number in an adult profile never conflicts. An adult form may
  // carry the number of a child of the same account, while a second child there may not. A number
  // that another account's child has is refused for both types. An incomplete number passes
  // unchecked and uncounted.
  function requireFreeIdCard(request: FastifyRequest, { uid, type, idCardNo }: Profile): void {
    if (idCardNo.length < ID_CARD_LENGTH) return
    const user = requireUser(request)
    // The tries are those of the user who asks, who need not be the owner `uid` when the profile
    // was found by the path.
    if (user.role !== 'admin') countNumber(user)
    const child = childWithIdCard(db, idCardNo)
    if (!child) return
    if (child.uid === uid) {
      if (type === PROFILE_CHILD) throw ownChildHasIt
      return
    }
    const ownerNick = db.collection(Users).get(child.uid)?.nickName ?? ''
    throw new ApiProblem(409, 'ID_CARD_CONFLICT', ['该身份证已被其他账号添加', 'Another account has added this ID'], {
      conflict: { ownerNick, childName: child.nameZh } satisfies IdCardConflict,
    })
  }
}

/**
 * Blank optional fields become empty strings, so the same form sent twice gives equal values.
 * `createProfile` relies on that when it looks for a profile that was already added.
 */
function readForm(body: Sent<LearnerProfileForm>, type: ProfileType): LearnerProfileForm {
  const form = readInput(body, {
    nameZh: text({ max: 16 }),
    nameEn: optional(text({ max: 40 })),
    // The app lets an incomplete number through.
    idCardNo: optional(matching(/^(\d{1,18}|\d{17}X)$/)),
    nameDisplayMode: optional(oneOf(['zh', 'en'])),
    birthDate: value => (isBirthDate(value) ? value : undefined),
    gender: oneOf(['男', '女']),
    nationality: text({ min: 1, max: 60 }),
    region: optional(text({ max: 100 })),
  })
  const name = validateLearnerName({ ...form, nameEn: form.nameEn ?? '', idCardNo: form.idCardNo ?? '' })
  if (!name.ok) throw new ApiProblem(400, 'INVALID_NAME', [name.message, 'The Chinese name needs 2 to 4 characters'])
  return {
    ...form,
    type,
    nameEn: form.nameEn ?? '',
    idCardNo: form.idCardNo ?? '',
    nameDisplayMode: form.nameDisplayMode ?? '',
    region: form.region ?? '',
    relation: type === PROFILE_ADULT ? OWN_RELATION : readInput(body, { relation: oneOf(RELATION_OPTIONS) }).relation,
  }
}

/**
 * The owner's uid is taken out for every reader. A profile of somebody else gets the two marks
 * instead.
 */
function viewOf({ uid, ...profile }: Stored<Profile>, readerUid: number): LearnerProfileAnswer {
  return uid === readerUid ? profile : { ...profile, sharedFromSpouse: true, readOnly: true }
}

const limitReached = new ApiProblem(409, 'PROFILE_LIMIT', ['档案数量已达上限', 'Profile limit reached'])
const ownChildHasIt = new ApiProblem(409, 'ID_CARD_DUPLICATE', [
  '已有孩子档案使用该身份证',
  'Another child profile of this account has this ID',
])

export default routes
