/** Links that carry travelers between people. Whoever holds one may use it, so their tokens can't be guessed. */
import { randomBytes } from 'node:crypto'
import type { Sent } from '@/base/calls'
import { MAX_INVITED, SHARE_DAYS, type ShareTokenAnswer } from '@/model/arrival-card/answers'
import { acceptPrefill, createInvite, readInvite, submitInvite } from '@/model/arrival-card/calls'
import { MDAC_FIELDS, onlyFields } from '@/model/arrival-card/form'
import { validateMdacForm } from '@/model/arrival-card/form-checks'
import { findPassportHolder, isSamePerson } from '@/model/arrival-card/passport-holder'
import { stampChangedFieldTimes } from '@/model/arrival-card/profile-merge'
import { Users } from '../account/records'
import { openToAnyone, requireUser } from '../core/access'
import { on } from '../core/calls'
import { optional, readInput, text } from '../core/input'
import { countEvent, DAY_MS, HOUR_MS, tooOften, waitFor } from '../core/limits'
import { ApiProblem } from '../core/problem'
import type { Routes } from '../core/services'
import { Invitations, PrefillShares, Travelers } from './records'
import { addTraveler, mdacForm, timedForm, travelersOf } from './travelers'

const TTL_MS = SHARE_DAYS * DAY_MS
const MAX_LINKS_A_DAY = 60

const tokenInput = { token: text({ min: 1, max: 100 }) }
const formInput = { form: mdacForm, label: optional(text({ max: 256 })) }

const answerOf = ({ token, expiresAt }: { token: string; expiresAt: number }) =>
  ({ token, expiresAt: new Date(expiresAt).toISOString(), ttlDays: SHARE_DAYS }) satisfies ShareTokenAnswer

const routes: Routes = (app, { db, deletion, expiry }) => {
  const invitations = db.collection(Invitations)
  const shares = db.collection(PrefillShares)
  deletion.endTiesBy(uid => {
    invitations.delete({ uid })
    shares.delete({ uid })
  })

  expiry.endBy(() => {
    // For a while an old invitation can still say that it has expired.
    invitations.delete({ expiresAt: { lte: Date.now() - 30 * DAY_MS } })
    shares.delete({ expiresAt: { lte: Date.now() } })
  })

  function newLink(uid: number) {
    const now = Date.now()
    const wait = waitFor(db, `mdac-link ${uid}`, MAX_LINKS_A_DAY, DAY_MS)
    if (wait > 0) throw tooOften('TOO_MANY_LINKS', ['分享过于频繁', 'You have shared too often'], wait)
    countEvent(db, `mdac-link ${uid}`, DAY_MS)
    return { uid, token: randomBytes(24).toString('base64url'), createdAt: now, expiresAt: now + TTL_MS }
  }

  // --- invitations -----------------------------------------------------------------------------------------------------

  function findInvitation(params: Sent<{ token: string }>) {
    const invitation = invitations.first(readInput(params, tokenInput))
    if (!invitation) throw new ApiProblem(404, 'INVITE_NOT_FOUND', ['邀请无效', 'Invalid invite'])
    const isFull = invitation.filledCount >= MAX_INVITED
    return { ...invitation, status: invitation.expiresAt <= Date.now() ? 'expired' : isFull ? 'full' : 'open' } as const
  }

  /** Pages ask for one each time that they show, so an unused one of the last hour is handed out again. */
  on(app, createInvite, async request => {
    const { id: uid } = requireUser(request)
    const unused = invitations.first({ uid, filledCount: 0, createdAt: { gt: Date.now() - HOUR_MS } })
    return answerOf(unused ?? invitations.insert({ ...newLink(uid), filledCount: 0 }))
  })

  on(app, readInvite, openToAnyone, async ({ params }) => {
    const { uid, filledCount, expiresAt, status } = findInvitation(params)
    return {
      inviterNick: db.collection(Users).get(uid)?.nickName ?? '',
      filledCount,
      maxTravelers: MAX_INVITED,
      expiresAt: new Date(expiresAt).toISOString(),
      canSubmit: status === 'open',
      status,
    }
  })

  on(app, submitInvite, openToAnyone, async ({ params, body }) => {
    const { id: invitationId, uid, filledCount, status } = findInvitation(params)
    if (status === 'expired')
      throw new ApiProblem(410, 'INVITE_EXPIRED', ['邀请已过期，请让好友重新分享', 'Invite expired'])
    if (status === 'full')
      throw new ApiProblem(409, 'INVITE_FULL', ['该邀请已达人数上限', 'Invite traveler limit reached'])
    const { form, label } = readInput(body, formInput)
    const complaint = validateMdacForm(form, { strictCn: false })
    if (complaint) throw new ApiProblem(400, 'INVALID_INPUT', complaint)

    // Saving the same person again corrects them, their passport number included.
    const filled = { label: label ?? '', ...timedForm(form), sentForm: form }
    const sent = travelersOf(db, uid).filter(each => each.invitationId === invitationId)
    // The inviter may have put somebody else on a card since.
    const asSent = sent.flatMap(each =>
      each.sentForm && findPassportHolder([each], each.sentForm) ? [{ ...each, form: each.sentForm }] : [],
    )
    const namesake = asSent.find(each => isSamePerson(each.form, form))
    const earlier = namesake ?? findPassportHolder([...asSent, ...sent], form)
    if (earlier) {
      // What the inviter has changed since stands.
      const before = earlier.sentForm ?? earlier.form
      const corrected = MDAC_FIELDS.filter(field => form[field] !== before[field])
      const fieldUpdatedAt = stampChangedFieldTimes(before, form, earlier.fieldUpdatedAt)
      db.collection(Travelers).update(earlier.id, each =>
        Object.assign(each, filled, { form: { ...each.form, ...onlyFields(form, corrected) }, fieldUpdatedAt }),
      )
      return { filledCount }
    }
    addTraveler(db, { uid, ...filled, source: 'invite', expiresAt: null, invitationId })
    invitations.update(invitationId, each => each.filledCount++)
    return { filledCount: filledCount + 1 }
  })

  // --- filled forms ----------------------------------------------------------------------------------------------------

  app.post('/user/mdac/prefill-share', async request => {
    const { form, label } = readInput(request.body, formInput)
    return answerOf(shares.insert({ ...newLink(requireUser(request).id), form, label: label ?? '', acceptedBy: null }))
  })

  on(app, acceptPrefill, async request => {
    const { id: uid } = requireUser(request)
    const share = shares.first({ ...readInput(request.params, tokenInput), expiresAt: { gt: Date.now() } })
    if (share?.uid === uid) {
      throw new ApiProblem(400, 'SELF_SHARE', [
        '不能接收自己分享的资料',
        'You cannot import what you have shared yourself',
      ])
    }
    if (!share || (share.acceptedBy ?? uid) !== uid) {
      throw new ApiProblem(410, 'SHARE_GONE', ['分享已失效，请让好友重新分享', 'This link is no longer valid'])
    }
    if (share.acceptedBy === null) {
      const { form, label, expiresAt } = share
      addTraveler(db, { uid, label, ...timedForm(form), source: 'friend_prefill', expiresAt })
      shares.update(share.id, each => (each.acceptedBy = uid))
    }
    return { ok: true }
  })
}

export default routes
