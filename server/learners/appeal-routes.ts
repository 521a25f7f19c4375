/** A family claims a child whose ID-card number another account holds. An approval moves the profile over. */
import type { Sent } from '@/base/calls'
import {
  approveAppeal,
  countWaitingAppeals,
  listAppeals,
  rejectAppeal,
  submitAppeal,
  uploadAppealPhoto,
} from '@/model/learners/calls'
import { APPEAL_STATES, type IdCardAppeal } from '@/model/learners/learner-answers'
import { canAddProfileOfType, PROFILE_CHILD } from '@/model/learners/profiles'
import { Users } from '../account/records'
import { callerOf, requireUser } from '../core/access'
import { on } from '../core/calls'
import type { Stored } from '../core/documents'
import { oneOf, optional, readInput, text, wholeNumber } from '../core/input'
import { countEvent, DAY_MS, tooOften, waitFor } from '../core/limits'
import { ApiProblem, notFound, type Texts } from '../core/problem'
import type { Routes } from '../core/services'
import { MEGABYTE } from '../core/storage-bounds'
import { cleanFile } from '../media/file-kinds'
import { APPEAL_PHOTO_PATH, deleteAppeals, endOldAppeals, keepAppealPhoto } from './appeals'
import { childWithIdCard, requireOthersChild } from './profiles'
import { AppealPhotos, CoViewRequests, IdCardAppeals, LearnerProfiles, type Appeal } from './records'

/**
 * Counted for each account over `DAY_MS`, under an event name that holds the account's id.
 */
const APPEALS_PER_DAY = 10

const routes: Routes = (app, services) => {
  const { db, media, deletion, expiry, notices } = services
  const appeals = db.collection(IdCardAppeals)
  const photos = db.collection(AppealPhotos)
  const profiles = db.collection(LearnerProfiles)

  // Only appeals that the deleted account filed go, with their photos. Those in which it was the
  // holder stay, and `partyOf` then shows empty names.
  deletion.cleanUpBy(uid => deleteAppeals(services, { uid }))
  // Drops decided appeals once their time is over, then photos that no appeal of their uploader
  // names and whose file is old enough.
  expiry.endBy(() => endOldAppeals(services))

  on(app, uploadAppealPhoto, async (request, reply) => {
    const uid = requireUser(request).id
    const { path } = await media.receive(request, reply, { maxBytes: 15 * MEGABYTE })
    // Must run before the photo is kept, as the extension it gives becomes part of the storage
    // key. `media.take` then receives the file under that key.
    const extension = await cleanFile(path, 'image', callerOf(request))
    return { url: keepAppealPhoto(services, uid, extension, key => media.take(key, path, uid)) }
  })

  app.get(`${APPEAL_PHOTO_PATH}/:name`, async (request, reply) => {
    const { id, role } = requireUser(request)
    const { name } = readInput(request.params, { name: text() })
    const photo = photos.first({ url: `${APPEAL_PHOTO_PATH}/${name}` })
    // A stranger gets the same answer as for a photo that does not exist, so the route does not
    // tell which names are in use.
    if (!photo || (photo.uid !== id && role !== 'admin')) throw notFound()
    return media.send(photo.key, reply)
  })

  on(app, submitAppeal, async request => {
    const uid = requireUser(request).id
    // Accepts only the path of a photo that this same account uploaded. Another family's path is
    // turned down as invalid input. One photo may fill several fields.
    const ownPhoto = (url: unknown) => (typeof url === 'string' && photos.count({ uid, url }) ? url : undefined)
    const { birthCertUrl, ...form } = readInput(request.body, {
      idCardNo: text(),
      childPhotoUrl: ownPhoto,
      idFrontUrl: ownPhoto,
      idBackUrl: ownPhoto,
      birthCertUrl: optional(ownPhoto),
    })
    const { idCardNo } = form
    // Seventeen digits, then a digit or a capital X: `11009920160412003X` passes, a small x does
    // not.
    if (!/^\d{17}[\dX]$/.test(idCardNo)) throw invalidNumber
    // Only a pending appeal blocks. After a refusal the family may file again for the same number.
    if (appeals.count({ uid, idCardNo, status: 'pending' })) throw alreadyWaiting
    const event = `id-card-appeal ${uid}`
    const waitMs = waitFor(db, event, APPEALS_PER_DAY, DAY_MS)
    if (waitMs) throw tooOften('TOO_MANY_TRIES', ['提交的申诉过多', 'Too many appeals'], waitMs)
    // Counted before `requireOthersChild`, so that a try refused there uses up the allowance too.
    // Otherwise an account could ask about any number of ID cards.
    countEvent(db, event, DAY_MS)
    requireOthersChild(db, requireUser(request), idCardNo)
    const filed = { uid, status: 'pending', createdAt: Date.now(), adminNote: '' } as const
    return { id: appeals.insert({ ...form, birthCertUrl: birthCertUrl ?? undefined, ...filed }).id }
  })

  // --- for administrators --------------------------------------------------------------------------------------------

  on(app, listAppeals, async request => {
    const { filter } = readInput(request.query, { filter: optional(oneOf([...APPEAL_STATES, 'all'])) })
    // Without a filter the list holds the pending appeals, with `all` every one, the newest first.
    const found = appeals.find(filter === 'all' ? {} : { status: filter ?? 'pending' }, { order: '-createdAt' })
    return { list: found.map(viewOf) }
  })

  on(app, countWaitingAppeals, async () => ({ pending: appeals.count({ status: 'pending' }) }))

  // All checks come before the first write, so a refused approval leaves the appeal pending and it
  // can be tried again.
  on(app, approveAppeal, async request => {
    const { id, uid, idCardNo } = appealToDecide(request)
    const child = childWithIdCard(db, idCardNo)
    if (!child) throw childIsGone
    const { nameZh, uid: holderUid } = child
    const { seenHolder } = readInput(request.body, { seenHolder: optional(wholeNumber()) })
    // `seenHolder` is the account that the administrator saw as holder. If the child has moved
    // from account 5 to 6 since, an approval that names 5 stops here. Without the field nothing is
    // compared.
    if (seenHolder !== null && seenHolder !== holderUid) throw holderChanged
    // Room is needed only when the profile changes accounts. A claimant who already holds the
    // child gains no profile.
    if (holderUid !== uid && !canAddProfileOfType(profiles.find({ uid }), PROFILE_CHILD)) {
      tell(uid, [
        `「${nameZh}」的申诉暂时无法通过：您的孩子档案已达上限。请联系平台客服。`,
        `Your appeal for ${nameZh} has to wait: you have two child profiles already. Please contact support.`,
      ])
      throw noRoomForChild
    }
    // The three writes belong together, or a moved child could be left with an undecided appeal.
    // Requests to view the child go as well, since they were put to the former holder. `holderUid`
    // is kept because the child's profile names the claimant from now on.
    db.transaction(() => {
      profiles.update(child.id, profile => (profile.uid = uid))
      db.collection(CoViewRequests).delete({ idCardNo })
      appeals.update(id, appeal => Object.assign(appeal, { status: 'approved', decidedAt: Date.now(), holderUid }))
    })
    // Told after the transaction, so nobody hears of a move that was rolled back.
    tell(uid, [
      `申诉已通过，「${nameZh}」的档案已转到您的账号。`,
      `Your appeal was approved. The profile of ${nameZh} is in your account now.`,
    ])
    if (holderUid !== uid) {
      tell(holderUid, [
        `经核实，「${nameZh}」的档案及评测记录已转到其监护人的账号。如有疑问，请联系平台客服。`,
        `After a check of documents, the profile of ${nameZh} and its test results were moved to the child's guardian. Please contact support if this is wrong.`,
      ])
    }
    return { ok: true }
  })

  on(app, rejectAppeal, async request => {
    const { id, uid } = appealToDecide(request)
    const { adminNote } = readInput(request.body, { adminNote: optional(text()) })
    const decision = { status: 'rejected', adminNote: adminNote ?? '', decidedAt: Date.now() }
    appeals.update(id, appeal => Object.assign(appeal, decision))
    tell(uid, [
      adminNote ? `申诉未通过：${adminNote}` : '申诉未通过。',
      adminNote ? `Your appeal was not approved: ${adminNote}` : 'Your appeal was not approved.',
    ])
    return { ok: true }
  })

  function tell(uid: number, text: Texts): void {
    notices.tell(uid, ['孩子档案申诉', 'ID-card appeal'], text, { type: 'learner_profiles' })
  }

  // Both decisions pass through here, which makes the first one final: a second gets
  // `APPEAL_DECIDED`.
  function appealToDecide({ params }: { params: Sent<{ id: number }> }): Stored<Appeal> {
    const appeal = appeals.get(readInput(params, { id: wholeNumber() }).id)
    if (!appeal) throw notFound()
    if (appeal.status !== 'pending') throw alreadyDecided
    return appeal
  }

  function partyOf(uid: number) {
    const user = db.collection(Users).get(uid)
    return { userId: uid, userNick: user?.nickName ?? '', userPhone: user?.phone ?? '' }
  }

  function viewOf({ uid, decidedAt: _, holderUid, ...appeal }: Stored<Appeal>): IdCardAppeal {
    // A pending appeal shows who holds the child now, a decided one the holder stored at approval.
    // If account 7 won the child from 5, the list goes on showing 5. A rejected appeal has no
    // stored holder, so the field is left out.
    const holder = appeal.status === 'pending' ? childWithIdCard(db, appeal.idCardNo)?.uid : holderUid
    return { ...appeal, ...partyOf(uid), ...(holder !== undefined && { holder: partyOf(holder) }) }
  }
}

const invalidNumber = new ApiProblem(400, 'INVALID_ID_CARD', ['请填写18位身份证号', 'Enter the 18-character ID number'])
const alreadyWaiting = new ApiProblem(409, 'APPEAL_PENDING', [
  '该身份证的申诉正在审核中',
  'Your appeal for this ID is already being reviewed',
])
const alreadyDecided = new ApiProblem(409, 'APPEAL_DECIDED', ['该申诉已处理', 'This appeal has been decided'])
const holderChanged = new ApiProblem(409, 'HOLDER_CHANGED', [
  '该孩子档案已转到其他账号，请重新核对',
  'Another account has this child profile by now. Please check the appeal again',
])
const childIsGone = new ApiProblem(409, 'CHILD_NOT_FOUND', [
  '该身份证对应的孩子档案已不存在',
  'No child profile has this ID any more',
])
/**
 * The number two stands in this text and in the notice above, apart from the rule in
 * `canAddProfileOfType`. A new limit has to change all of them.
 */
const noRoomForChild = new ApiProblem(409, 'PROFILE_LIMIT', [
  '申诉方的孩子档案已达上限',
  'The appellant already has two child profiles',
])

export default routes
