/** Two accounts become a couple by a code, or when one accepts the other's request to see a child. */
import { randomInt } from 'node:crypto'
import type { FastifyRequest } from 'fastify'
import QRCode from 'qrcode'
import type { Sent } from '@/base/calls'
import {
  acceptCoView,
  drawSpouseInviteQr,
  inviteSpouse,
  readSpouseStatus,
  redeemSpouseInvite,
  rejectCoView,
  requestCoView,
  unbindFromSpouse,
} from '@/model/learners/calls'
import {
  INVITE_CODE_LENGTH,
  INVITE_MINUTES,
  INVITE_RENEWABLE_SECONDS,
  type SpouseInvite,
} from '@/model/learners/learner-answers'
import { requireProvenPhone } from '../account/account-states'
import { Users } from '../account/records'
import { requireUser } from '../core/access'
import { on } from '../core/calls'
import { readInput, text, wholeNumber } from '../core/input'
import { countEvent, DAY_MS, HOUR_MS, tooOften, waitFor } from '../core/limits'
import { ApiProblem, notFound } from '../core/problem'
import type { Routes } from '../core/services'
import { adultProfileOf, requireOthersChild, spouseUidOf, unbindSpouse } from './profiles'
import { CoViewRequests, SpouseBindings, SpouseInvites } from './records'

/**
 * Counted for the account that enters the codes, and only when no invite has the code.
 */
const WRONG_CODES_PER_HOUR = 10
/**
 * Counts every attempt that reaches the search for the child, also those that find none.
 */
const REQUESTS_PER_DAY = 10
/** Without those that are easily taken for one another. */
const CODE_CHARACTERS = 'ABCDEFGHJKLMNPQRSTUVWXYZ23456789'

const routes: Routes = (app, { db, deletion, notices }) => {
  const invites = db.collection(SpouseInvites)
  const requests = db.collection(CoViewRequests)
  const nickNameOf = (uid: number) => db.collection(Users).get(uid)?.nickName ?? ''

  // Clears both rows of the binding, the account's own code, and the requests it has sent as well
  // as those that wait for its answer.
  deletion.endTiesBy(uid => {
    unbindSpouse(db, uid)
    invites.delete({ id: uid })
    requests.delete({ requesterUid: uid })
    requests.delete({ holderUid: uid })
  })

  on(app, readSpouseStatus, async request => {
    const uid = requireUser(request).id
    const spouseUid = spouseUidOf(db, uid)
    // The requests listed here are those this account has to answer. The ones it has sent itself
    // don't appear.
    return {
      hasAdultProfile: Boolean(adultProfileOf(db, uid)),
      bound: Boolean(spouseUid),
      spouse: spouseUid ? { nickName: nickNameOf(spouseUid) } : null,
      activeInvite: openInviteOf(uid),
      pendingCoViewRequests: requests
        .find({ holderUid: uid })
        .map(({ id, requesterUid, idCardNo }) => ({ id, requesterNick: nickNameOf(requesterUid), idCardNo })),
    }
  })

  on(app, unbindFromSpouse, async request => {
    // An account without a spouse gets the same answer, as `unbindSpouse` then finds no row to
    // delete.
    unbindSpouse(db, requireUser(request).id)
    return { ok: true }
  })

  /** Gives the gender of an account that is free to bind. */
  function requireUnbound(uid: number): string {
    // The profile is asked for first, since its gender is the result. A bound account has one too,
    // because `deleteProfile` ends the binding together with the adult profile.
    const adult = adultProfileOf(db, uid)
    if (!adult) throw needAdultProfile
    if (spouseUidOf(db, uid)) throw alreadyBound
    return adult.gender
  }

  // Both accounts are checked before the first write, so a refusal changes nothing. The two rows
  // are written in one transaction, as `spouseUidOf` looks only under the uid it is given: binding
  // 7 and 12 stores 12 under 7 and 7 under 12, and with one row missing only one of them would be
  // bound.
  function bind(one: number, other: number): void {
    if (requireUnbound(one) === requireUnbound(other)) throw genderMismatch
    const both = [one, other]
    db.transaction(() => {
      db.collection(SpouseBindings).insert({ id: one, spouseUid: other })
      db.collection(SpouseBindings).insert({ id: other, spouseUid: one })
      // Otherwise a code that somebody has seen would bind again after an unbinding.
      for (const uid of both) invites.update(uid, invite => (invite.isUsed = true))
      // Removes what either of the two has asked of anybody, the request just accepted included.
      // Requests from third accounts to them stay, and accepting one fails with `alreadyBound`
      // while the couple lasts.
      requests.delete({ requesterUid: both })
    })
  }

  // --- by a code -----------------------------------------------------------------------------------------------------

  function openInviteOf(uid: number): SpouseInvite | null {
    // A code counts as open only while its expiry lies ahead. At the very millisecond it is
    // already closed, as in `redeemSpouseInvite`.
    const invite = invites.first({ id: uid, isUsed: false, expiresAt: { gt: Date.now() } })
    return invite ? { code: invite.code, expiresAt: invite.expiresAt } : null
  }

  // Draws again until no stored invite has the code. Used and expired invites count as well, since
  // `redeemSpouseInvite` looks an invite up by its code alone.
  function unusedCode(): string {
    const pick = () => CODE_CHARACTERS[randomInt(CODE_CHARACTERS.length)]
    const code = Array.from({ length: INVITE_CODE_LENGTH }, pick).join('')
    return invites.count({ code }) ? unusedCode() : code
  }

  on(app, inviteSpouse, async request => {
    const user = requireUser(request)
    const uid = user.id
    requireProvenPhone(user)
    requireUnbound(uid)
    // Rounded down to whole seconds: 90,500 ms left count as 90. Without an open invite the result
    // is far below zero, so a new code may be made.
    const secondsLeft = Math.floor(((openInviteOf(uid)?.expiresAt ?? 0) - Date.now()) / 1000)
    if (secondsLeft > INVITE_RENEWABLE_SECONDS) throw renewedTooSoon
    const invite = { code: unusedCode(), expiresAt: Date.now() + INVITE_MINUTES * 60_000 }
    // An invite is stored under the uid, so the old one makes room first and its code stops
    // working at once. `unusedCode` ran while the old one was still there, so the two codes
    // differ.
    invites.delete({ id: uid })
    invites.insert({ ...invite, id: uid, isUsed: false })
    return invite
  })

  on(app, drawSpouseInviteQr, async (request, reply) => {
    const { code } = readInput(request.query, { code: text() })
    // Draws only the open code of the account that asks. Without one the left side is undefined,
    // which equals no code.
    if (openInviteOf(requireUser(request).id)?.code !== code) throw inviteNotFound
    const link = `${request.protocol}://${request.host}/#/subPkgCefr/cefr-assessment/learner-profiles?bindCode=${code}`
    const picture = await QRCode.toBuffer(link, { scale: 10, margin: 2 })
    // The picture holds a code that expires, so no cache may keep it.
    return reply.type('image/png').header('cache-control', 'no-store').send(picture)
  })

  on(app, redeemSpouseInvite, async request => {
    const uid = requireUser(request).id
    const { code } = readInput(request.body, { code: text() })
    // Codes consist of capitals and digits, so small letters are accepted too. Used and expired
    // invites are found as well, which lets the checks below name the reason.
    const invite = invites.first({ code: code.toUpperCase() })
    // Sent again because the answer was lost.
    if (invite && spouseUidOf(db, uid) === invite.id) return { ok: true }
    // Only after the check for a repeat, because an account that has just been bound would be
    // refused here.
    requireUnbound(uid)
    const event = `wrong-spouse-code ${uid}`
    // Stands before any verdict on the code: once the limit is reached, a right code is refused
    // like a wrong one and tells nothing.
    const waitMs = waitFor(db, event, WRONG_CODES_PER_HOUR, HOUR_MS)
    if (waitMs) throw tooOften('TOO_MANY_TRIES', ['邀请码错误次数过多', 'Too many wrong codes'], waitMs)
    if (!invite) {
      countEvent(db, event, HOUR_MS)
      throw inviteNotFound
    }
    if (invite.id === uid) throw ownCode
    if (invite.isUsed) throw inviteUsed
    if (invite.expiresAt <= Date.now()) throw inviteExpired
    // `bind` checks the inviter too, who may have found a spouse or deleted the adult profile
    // since the code was made.
    bind(uid, invite.id)
    return { ok: true }
  })

  // --- by a request --------------------------------------------------------------------------------------------------

  on(app, requestCoView, async request => {
    const requesterUid = requireUser(request).id
    const { idCardNo } = readInput(request.body, { idCardNo: text({ min: 18, max: 18 }) })
    // Comes before the count, so an account that can't bind yet uses up none of its requests.
    const gender = requireUnbound(requesterUid)
    const event = `co-view-request ${requesterUid}`
    const waitMs = waitFor(db, event, REQUESTS_PER_DAY, DAY_MS)
    if (waitMs) throw tooOften('TOO_MANY_TRIES', ['发送的请求过多', 'Too many requests'], waitMs)
    // Counted before the child is looked up. Otherwise ID numbers that lead nowhere could be tried
    // without limit.
    countEvent(db, event, DAY_MS)
    const { uid: holderUid, nameZh } = requireOthersChild(db, requireUser(request), idCardNo)
    // What could never be accepted is refused at once. An adult profile is made in a minute, though.
    if (spouseUidOf(db, holderUid)) throw alreadyBound
    // A holder without an adult profile gives undefined here and passes. `bind` asks for that
    // profile when the request is accepted.
    if (adultProfileOf(db, holderUid)?.gender === gender) throw genderMismatch
    // One waiting request for a pair of accounts is enough, whichever child it names, as accepting
    // it binds the accounts. A second one is answered with success but neither stored nor
    // announced.
    if (requests.count({ requesterUid, holderUid })) return { ok: true }
    requests.insert({ requesterUid, holderUid, idCardNo })
    const nick = nickNameOf(requesterUid)
    notices.tell(
      holderUid,
      ['共同查看孩子档案', 'A request to share a child'],
      [
        `「${nick}」请求共同查看「${nameZh}」的档案。请在「我的档案」中接受或拒绝。`,
        `${nick} asks to see the profile of ${nameZh} too. Accept or decline on your learner profiles page.`,
      ],
      { type: 'learner_profiles' },
    )
    return { ok: true }
  })

  // Finds a request only if it is addressed to the signed-in account. Somebody else's is answered
  // like one that doesn't exist.
  function requestToAnswer(request: FastifyRequest & { params: Sent<{ id: number | string }> }) {
    const { id } = readInput(request.params, { id: wholeNumber() })
    const waiting = requests.first({ id, holderUid: requireUser(request).id })
    if (!waiting) throw notFound()
    return waiting
  }

  on(app, acceptCoView, async request => {
    const { holderUid, requesterUid } = requestToAnswer(request)
    // `bind` deletes the request on success. If it refuses, for instance because an adult profile
    // is missing, the request keeps waiting and can be accepted later.
    bind(holderUid, requesterUid)
    return { ok: true }
  })

  on(app, rejectCoView, async request => {
    requests.delete({ id: requestToAnswer(request).id })
    return { ok: true }
  })
}

const inviteNotFound = new ApiProblem(404, 'INVITE_NOT_FOUND', ['邀请码不存在', 'Invite code not found'])
const inviteExpired = new ApiProblem(410, 'INVITE_EXPIRED', ['邀请码已过期', 'This code has expired'])
const inviteUsed = new ApiProblem(410, 'INVITE_USED', ['邀请码已被使用', 'Invite code already used'])
const ownCode = new ApiProblem(409, 'SELF_BIND', ['不能使用自己的邀请码', 'Cannot use your own invite code'])
const renewedTooSoon = new ApiProblem(409, 'INVITE_REGEN_TOO_SOON', ['邀请码仍然有效', 'Your code is still good'])
const needAdultProfile = new ApiProblem(409, 'NEED_ADULT_PROFILE', [
  '请先创建本人档案',
  'Create your adult profile first',
])
/**
 * Thrown for either side, so the text leaves open which of the two is bound.
 */
const alreadyBound = new ApiProblem(409, 'SPOUSE_ALREADY_BOUND', [
  '已绑定配偶或对方已绑定他人',
  'Already bound or partner bound to someone else',
])
const genderMismatch = new ApiProblem(409, 'GENDER_MISMATCH', ['性别不符合', 'The genders do not match'])

export default routes
