/*
 * Registers the HTTP routes by which owners and staff list, read, edit, submit, publish and decide
 * on institutions. A handler for one institution finds it through the path, reads the body and
 * passes the change to the workflow, and the record that comes back supplies the state in the
 * answer. All handlers share one database, one workflow and that workflow's versions. Saving,
 * submitting, publishing and deciding first compare the revision that the caller has seen, so that
 * check has to stay ahead of the write. Publishing and approving go through one wrapper, which
 * needs the contents from before and after the change to find files that are no longer held.
 */
import type { Sent } from '@/base/calls'
import { isRecord, toText } from '@/base/fields'
import type { InstitutionAdminListAnswer } from '@/model/institution/admin-item'
import { findPriceFault } from '@/model/classes/own-prices'
import { REJECT_REASON_LENGTH, USUAL_REJECT_REASON } from '@/model/institution/audit/rejection'
import {
  approveSchool,
  beginSchoolReview,
  createSchool,
  deleteSchool,
  editorCalls,
  listAllSchools,
  listOwnSchools,
  listWaitingSchools,
  publishSchool,
  putSchoolOnline,
  rejectSchool,
  restoreSchool,
  setSchoolMerchant,
  submitSchool,
  takeSchoolOffline,
  type SchoolDecision,
} from '@/model/institution/calls'
import type { InstitutionRecord } from '@/model/institution/institution'
import { readInstitution } from '@/model/institution/read-institution'
import { Users, type User } from '../account/records'
import { requireUser } from '../core/access'
import { on } from '../core/calls'
import type { Documents, Stored } from '../core/documents'
import { flag, optional, readInput, record, text, wholeNumber } from '../core/input'
import { ApiProblem } from '../core/problem'
import type { Routes } from '../core/services'
import { sendJson, toJson } from '../core/web/compression'
import { seenRevision } from '../core/versions'
import { alreadyDecided } from '../reviews/moderation'
import { countStars, publicFigures, recordFigures, starsOfAll } from '../reviews/public-reviews'
import { Reviews } from '../reviews/records'
import { tellAboutDecision, tellNewOwner } from './decision-notices'
import { editedInstitutionOf, editors, type SchoolRequest } from './editor-access'
import { forgetRemovedVideos } from './gallery-videos'
import { institutionLabel, readContent } from './institution-contents'
import { InstitutionWorkflow, withdrawDeadline } from './institution-workflow'
import { InstitutionContents, Institutions, isWaiting, type Institution } from './records'

const routes: Routes = (app, services) => {
  const { db, deletion, media } = services
  const institutions = db.collection(Institutions)
  const users = db.collection(Users)
  const workflow = new InstitutionWorkflow(db)
  const { versions } = workflow

  // Institutions of this account stay, but without an owner. Drafts are looked up apart from that,
  // by draftUid, because the person who drafted need not be the owner.
  deletion.cleanUpBy(uid => {
    for (const owned of institutions.find({ merchantUid: uid })) workflow.setMerchant(owned, { merchantUid: null })
    // Nobody comes back to these.
    for (const { id } of institutions.find({ draftUid: uid })) {
      // Only where a published version exists is the draft dropped. A school that was never
      // published keeps its draft, which may be the only content it has.
      if (versions.read(id, 'published')) versions.write(id, 'draft', null)
    }
  })

  // Throws for an unknown school and, below "/merchant/", for somebody else's, so handlers that
  // call this need no check of ownership of their own.
  const institutionOf = (request: SchoolRequest) => editedInstitutionOf(request, db)

  /** What this person's editor says of where it stands. */
  function editorStateOf(institution: Stored<Institution>, user: Stored<User>) {
    // Administrators get the plain state. For others a refusal counts only if the submission was
    // theirs: when an owner's submission was rejected, a supervisor who opens the school reads
    // 'draft', while the owner reads 'rejected'. The refusal text comes from the workflow for the
    // same reason, and both values are spread after the state so that they replace what it holds.
    const isOwnSubmission = workflow.isOwnSubmission(institution, user)
    const state = { ...stateOf(institution), isOwnSubmission }
    if (user.role === 'admin') return state
    const status = state.status === 'rejected' && !isOwnSubmission ? ('draft' as const) : state.status
    return { ...state, status, rejectReason: workflow.refusalFor(institution, user) }
  }

  /** Where an institution stands. */
  function stateOf(institution: Stored<Institution>) {
    const { id, status, hasPendingUpdate, rejectReason, submittedAt, reviewOpenedAt, reviewedAt } = institution
    const withdrawDeadlineAt = withdrawDeadline(institution)
    const times = { submittedAt, reviewOpenedAt, reviewedAt, withdrawDeadlineAt }
    return { id, status, hasPendingUpdate, rejectReason, ...times, merchantUid: institution.merchantUid }
  }

  /** Staff also see whose it is and who handed it in. */
  function staffItemOf(institution: Stored<Institution>) {
    // A null uid, or one whose account is gone, leaves undefined here and becomes an empty string
    // below. Clients therefore get text for nick and phone even when a school has no owner.
    const [merchant, submitter] = [institution.merchantUid, institution.submitterUid].map(uid =>
      uid ? users.derive(uid, contactOf) : undefined,
    )
    return {
      ...stateOf(institution),
      merchantNick: merchant?.nickName ?? '',
      merchantPhone: merchant?.phone ?? '',
      submitterUid: institution.submitterUid,
      submitterNick: submitter?.nickName ?? '',
      submitterPhone: submitter?.phone ?? '',
    }
  }

  // Tries the versions in the order given and returns the first that has content, or null if none
  // has. Once one is found, the later ones are not read.
  const contentOf = ({ id }: Stored<Institution>, ...versions: Parameters<typeof readContent>[2][]) =>
    versions.reduce<InstitutionRecord | null>((found, version) => found ?? readContent(db, id, version), null)

  const figuresOf = ({ id }: Stored<Institution>) => publicFigures(countStars(db, { institutionId: id }))

  // --- lists -----------------------------------------------------------------------------------------------------------

  function reviewItemOf(institution: Stored<Institution>) {
    // Published content decides the kind of review: a school that has some is an 'update', one
    // without is 'new'.
    const published = contentOf(institution, 'published')
    const reviewType = published ? ('update' as const) : ('new' as const)
    // The pending content is given as submitted only while a review version exists as well;
    // otherwise that field is null. The revision is worked out for REVIEWER and not for the
    // caller, so the list is the same for everyone who asks and can be kept.
    return {
      ...staffItemOf(institution),
      reviewType,
      published,
      pending: workflow.submittedContent(institution),
      submitted: contentOf(institution, 'review') && contentOf(institution, 'pending'),
      revision: versions.revisionFor(institution, REVIEWER),
    }
  }

  /** What the lists of staff read. */
  const parts = [Institutions, InstitutionContents, Reviews, Users]

  /** Of the contents, only a submission comes whole: there are thousands of schools. */
  function allInstitutions(_: Documents, lite: boolean): Buffer {
    // Collected once for all institutions, ahead of the loop, so that the reviews are not searched
    // again for each school. A school without stars is missing from the map and falls back to an
    // empty list.
    const stars = starsOfAll(db, 'institutionId')
    const list = institutions.find().map(institution => {
      const { id } = institution
      // The versions are named in order of preference, published first. A school with no label at
      // all leaves these four undefined instead of failing the whole list.
      const { name, nameZh, region, coverRef } = institutionLabel(db, id, 'published', 'pending', 'draft') ?? {}
      // Returns before the figures and the contacts are looked up, which keeps the lite list
      // cheap.
      if (lite) return { ...stateOf(institution), coverRef, listCard: { name, nameZh, region } }
      const { reviewCount, displayRating } = recordFigures(stars.get(id) ?? [])
      const listCard = { name, nameZh, region, id, reviewCount, rating: displayRating }
      return { ...(isWaiting(institution) ? reviewItemOf(institution) : staffItemOf(institution)), coverRef, listCard }
    })
    return toJson({ list } satisfies InstitutionAdminListAnswer)
  }

  function waitingInstitutions(): Buffer {
    // The two conditions exclude each other through hasPendingUpdate, so no school is listed
    // twice. One with status 'pending' and hasPendingUpdate true is found by the first condition
    // alone.
    const waiting = [{ hasPendingUpdate: true }, { hasPendingUpdate: false, status: 'pending' }] as const
    const found = waiting.flatMap(where => institutions.find(where))
    // The oldest submission comes first. The times are compared as text, so this holds as long as
    // their format sorts in the order of time.
    const inOrder = found.sort((a, b) => toText(a.submittedAt).localeCompare(toText(b.submittedAt)))
    return toJson({ list: inOrder.map(reviewItemOf) } satisfies InstitutionAdminListAnswer)
  }

  on(app, listAllSchools, { config: { access: editors } }, async ({ query }, reply) => {
    const { lite } = readInput(query, { lite: optional(flag()) })
    // The answer is kept until something in parts changes, so a collection that the list functions
    // newly read has to be added there, or staff would see old data. A flag that is left out
    // arrives as null, and Boolean gives it the same argument as false.
    return sendJson(reply, db.keepUntilChange(parts, allInstitutions, Boolean(lite)))
  })

  on(app, listWaitingSchools, async (_request, reply) =>
    sendJson(reply, db.keepUntilChange(parts, waitingInstitutions)),
  )

  on(app, listOwnSchools, async request => ({
    list: institutions.find({ merchantUid: requireUser(request).id }).map(institution => {
      // The star figures are added only to published content; a school without any keeps null
      // here. This list is built for each request, since the draft depends on who asks.
      const published = contentOf(institution, 'published')
      return {
        ...stateOf(institution),
        published: published && { ...published, ...figuresOf(institution) },
        pending: contentOf(institution, 'pending'),
        draft: versions.editedContent(institution, requireUser(request)),
      }
    }),
  }))

  // --- one institution, by its owner and by staff ------------------------------------------------------------------------

  for (const side of ['admin', 'merchant'] as const) {
    // Both sides get the same handlers under their own paths, so a change here reaches owners and
    // staff alike.
    const { read, saveDraft, withdraw } = editorCalls(side)
    const isStaff = side === 'admin'
    // The merchant side names no roles. What limits its callers to their own school is the check
    // of the path in editedInstitutionOf.
    const config = { access: isStaff ? editors : undefined }

    on(app, read, { config }, async request => {
      const institution = institutionOf(request)
      const user = requireUser(request)
      const draft = versions.editedContent(institution, user)
      // While a submission waits, staff get as pending what their editor shows. Owners get the
      // stored pending version in any case.
      const pending = isStaff && isWaiting(institution) ? draft : contentOf(institution, 'pending')
      // The editor's state is spread last, so its status and rejectReason win over the plain ones
      // that staffItemOf brings along.
      const item = { ...(isStaff && staffItemOf(institution)), ...editorStateOf(institution, user) }
      return {
        item: { ...item, published: contentOf(institution, 'published'), pending },
        draft,
        revision: versions.revisionFor(institution, user),
      }
    })

    on(app, saveDraft, { config }, async request => {
      const { content, revision } = readInput(request.body, { content: record(), revision: seenRevision })
      const [institution, user] = [institutionOf(request), requireUser(request)]
      // Has to run before the save: it compares the revision that the caller worked from, so that
      // newer content is not overwritten unseen.
      versions.requireSeen(institution, user, revision)
      const saved = workflow.saveDraft(institution, content, user)
      // Taken from the saved record and not from the one read above, so that the same editor can
      // send it with the next save.
      return { ok: true, revision: versions.revisionFor(saved, user) }
    })

    on(app, withdraw, { config }, async request => {
      const user = requireUser(request)
      return { item: editorStateOf(workflow.withdraw(institutionOf(request), user), user) }
    })
  }

  on(app, submitSchool, async request => {
    const institution = institutionOf(request)
    const { note, revision } = readInput(request.body, {
      note: optional(text({ max: 2000 })),
      revision: seenRevision,
    })
    const user = requireUser(request)
    versions.requireSeen(institution, user, revision)
    // What is submitted is the stored draft; the body brings only the note and the revision.
    // Changes that an editor has not saved are therefore not part of the submission.
    const draft = versions.editedContent(institution, user)
    requirePayablePrices(draft)
    return { item: editorStateOf(workflow.submit(institution, draft, note ?? '', user), user) }
  })

  const versionsOf = ({ id }: Stored<Institution>) => db.collection(InstitutionContents).find({ institutionId: id })

  /** What was deleted before can't be restored from now on, so its files go, too. */
  function publishing(institution: Stored<Institution>, publish: () => Stored<Institution>): Stored<Institution> {
    // Publishing comes in as a callback because the versions must be read on both sides of it. If
    // both lists were read afterwards they would be equal, and nothing would count as removed.
    const before = versionsOf(institution)
    const published = publish()
    const after = versionsOf(institution)
    forgetRemovedVideos(db, institution.id, before, after)
    media.deleteRemovedFiles(before, after)
    return published
  }

  /** A supervisor's wish to publish is a submission. */
  on(app, publishSchool, { config: { access: editors } }, async request => {
    const institution = institutionOf(request)
    const { content, submitNote, revision } = readInput(request.body, {
      content: record(),
      submitNote: optional(text({ max: 2000 })),
      revision: seenRevision,
    })
    // Here the content comes from the body and not from the stored draft, so its prices are
    // checked before anything is written.
    requirePayablePrices(content)
    const user = requireUser(request)
    versions.requireSeen(institution, user, revision)
    const item =
      user.role === 'admin'
        ? publishing(institution, () => workflow.publish(institution, content, user))
        : workflow.submit(institution, content, submitNote ?? '', user)
    // Relies on the record read at the start still showing the state before the change. The
    // decision is announced only if a submission was waiting then and no longer is, as when an
    // administrator publishes over it. A first publication without a submission sends nothing.
    if (isWaiting(institution) && !isWaiting(item)) tellAboutDecision(services, item)
    return { item: editorStateOf(item, user), institution: { ...content, id: institution.id } }
  })

  // --- by administrators -----------------------------------------------------------------------------------------------

  function merchantUidIn(body: Sent<{ merchantUid?: number | null }>): number | null {
    // A UID that is left out reads as null and means no owner. Any other must belong to an account
    // that already has the role 'merchant'; an unknown UID is refused in the same way as a wrong
    // role.
    const { merchantUid } = readInput(body, { merchantUid: optional(wholeNumber({ min: 1 })) })
    if (merchantUid === null || users.get(merchantUid)?.role === 'merchant') return merchantUid
    throw new ApiProblem(400, 'NOT_A_MERCHANT', [
      '该用户还不是语言机构。请先不填 UID，再到「用户权限」将其设为语言机构，并在那里绑定机构',
      'Not a language school yet. Leave the UID empty, then set the role under User Access and bind the school there',
    ])
  }

  on(app, createSchool, { config: { access: editors } }, async request => {
    const name = () => optional(text({ max: 100 }))
    const { nameZh, nameEn } = readInput(request.body, { nameZh: name(), nameEn: name() })
    // A UID sent by a supervisor is not even read: the school starts without an owner.
    const merchantUid = requireUser(request).role === 'admin' ? merchantUidIn(request.body) : null
    return { item: stateOf(workflow.create({ nameZh: nameZh ?? '', name: nameEn ?? '' }, merchantUid)) }
  })

  on(app, setSchoolMerchant, async request => {
    const { csConfig } = readInput(request.body, { csConfig: value => (isRecord(value) ? value : null) })
    // The owner is part of every such change, so a body without merchantUid takes the owner away.
    // The csConfig differs: if it is missing or not a record, it is left out of the changes.
    const changes = { merchantUid: merchantUidIn(request.body), ...(csConfig && { csConfig }) }
    const institution = institutionOf(request)
    const changed = workflow.setMerchant(institution, changes)
    // Compares with the record from before the change, so saving the same owner again, perhaps
    // with a new csConfig, sends no notice.
    if (changed.merchantUid !== institution.merchantUid) tellNewOwner(services, changed)
    return { item: staffItemOf(changed) }
  })

  /** What this administrator decides on. */
  function submissionAsSeen(request: SchoolRequest & { readonly body: Sent<SchoolDecision> }) {
    const institution = institutionOf(request)
    const { seenSubmission, revision } = readInput(request.body, {
      seenSubmission: optional(text()),
      revision: seenRevision,
    })
    // The order picks the answer: a submission that no longer waits is already decided, and only
    // one that still waits can have been replaced. If the administrator opened the submission of
    // 10:00 and the owner handed in again at 10:05, the times differ and the decision is refused.
    // Without seenSubmission only the revision is compared.
    if (!isWaiting(institution)) throw alreadyDecided
    if (seenSubmission !== null && seenSubmission !== institution.submittedAt) throw submittedAnew
    versions.requireSeen(institution, requireUser(request), revision)
    return institution
  }

  on(app, rejectSchool, async request => {
    const { reason } = readInput(request.body, { reason: optional(text({ max: REJECT_REASON_LENGTH })) })
    // With || an empty reason also falls back to the usual one; ?? would pass the empty text on.
    return decided(workflow.reject(submissionAsSeen(request), reason || USUAL_REJECT_REASON, requireUser(request)))
  })

  on(app, approveSchool, async request => {
    // Checked before the wrapper starts, so a refused decision touches neither contents nor files.
    // Approval can replace published content, hence the same cleaning up as for publishing.
    const institution = submissionAsSeen(request)
    return decided(publishing(institution, () => workflow.approve(institution, requireUser(request))))
  })

  // Expects the record that the workflow returned, so that the notice and the answer both show the
  // new state.
  function decided(institution: Stored<Institution>) {
    tellAboutDecision(services, institution)
    return { item: staffItemOf(institution) }
  }

  // These steps need nothing but the institution, so they read no body and compare no revision.
  // The literal types from "as const" let workflow[name] be checked as a method call.
  const steps = [
    [beginSchoolReview, 'openReview'],
    [takeSchoolOffline, 'takeOffline'],
    [putSchoolOnline, 'putOnline'],
    [restoreSchool, 'restore'],
    [deleteSchool, 'delete'],
  ] as const
  for (const [step, name] of steps) {
    on(app, step, async request => ({ item: staffItemOf(workflow[name](institutionOf(request))) }))
  }
}

const contactOf = ({ nickName, phone }: User) => ({ nickName, phone })

/** Whoever decides sees what an administrator's editor shows. */
const REVIEWER = { role: 'admin' } as const

/** Families could buy at a price that nobody can charge. */
function requirePayablePrices(content: InstitutionRecord): void {
  // The raw content is first read into the model's form, which is what the price check takes.
  // Saving a draft skips this check, so a draft may hold such a price until it is submitted or
  // published.
  const fault = findPriceFault(readInstitution(content))
  if (fault) throw new ApiProblem(400, 'PRICE_INVALID', fault.reason)
}

const submittedAnew = new ApiProblem(409, 'SUBMITTED_ANEW', [
  '机构已重新提交，请重新审核',
  'This was submitted anew. Please check it again',
])

export default routes
