/**
 * The way of an institution from its first draft to the families, and out of their sight again.
 *
 * What each step reads, the first version of the text that there is, and what becomes of the others. "base" is what staff
 * begin with: "shared", or "draft" where the school has no owner; else "published".
 *
 * | step                                   | reads                              | writes           | removes                 |
 * | -------------------------------------- | ---------------------------------- | ---------------- | ----------------------- |
 * | the owner edits                        | draft, published                   | draft            |                         |
 * | an administrator edits                 | review, pending, base              | review           |                         |
 * | a supervisor edits                     | staffDraft, base                   | staffDraft       |                         |
 * | … while something waits                | review, pending, base              | review           |                         |
 * | the owner submits                      | draft                              | pending, draft   |                         |
 * | a supervisor submits                   | (the form)                         | pending          | staffDraft or review    |
 * | … while the owner's submission waits   | (the form)                         | review           |                         |
 * | the owner's is withdrawn or refused    |                                    |                  | pending                 |
 * | a supervisor's is withdrawn or refused | review, pending                    | staffDraft       | pending, review         |
 * | one is refused that was never online   | pending                            | shared or draft  | pending                 |
 * | an administrator approves              | review, pending                    | published, draft | pending, review, shared |
 * | an administrator publishes             | (the form)                         | published, draft | pending, review, shared |
 * | one never online gets its first owner  | review, pending, staffDraft, draft | draft, shared    |                         |
 *
 * With each step, "review" and "staffDraft" take over what has changed in the text that they were begun with.
 */
import { firstText, toList } from '@/base/fields'
import { inOrderOf } from '@/base/lists'
import { gallerySlotsToRestoreBackups } from '@/model/gallery/gallery-slots'
import { customCertItemKey } from '@/model/institution/certificates'
import { createEmptyInstitutionContent, type InstitutionRecord } from '@/model/institution/institution'
import { WITHDRAW_MINUTES } from '@/model/institution/audit/editor-answers'
import { attachAuditSubmitNote } from '@/model/institution/audit/institution-changes'
import { layContentChangesOver } from '@/model/institution/audit/newer-version'
import { bilingualOptionKey } from '@/model/institution/options'
import type { User } from '../account/records'
import type { Collection, Documents, Stored } from '../core/documents'
import { ApiProblem } from '../core/problem'
import { EditedVersions, staffBaseVersion, type Contents } from './edited-versions'
import { readContent, writeContent } from './institution-contents'
import { Institutions, isWaiting, newInstitution, STAFF_DRAFT, type ContentVersion, type Institution } from './records'

export function withdrawDeadline({ submittedAt }: Institution): string | null {
  return submittedAt && new Date(Date.parse(submittedAt) + WITHDRAW_MINUTES * 60_000).toISOString()
}

/** Every step gives the institution as it is afterwards. One that is not possible now is refused. */
export class InstitutionWorkflow {
  private readonly institutions: Collection<Institution>
  readonly versions: EditedVersions

  constructor(private readonly db: Documents) {
    this.institutions = db.collection(Institutions)
    this.versions = new EditedVersions(db)
  }

  /** Asked for the same once more, because the answer was lost, it gives the draft that nobody has touched yet. */
  create(content: InstitutionRecord, merchantUid: number | null): Stored<Institution> {
    const draft = { ...createEmptyInstitutionContent(), ...content }
    const untouched = this.institutions
      .find({ status: 'draft', merchantUid })
      .find(({ id }) => JSON.stringify(readContent(this.db, id, 'draft')) === JSON.stringify(draft))
    if (untouched) return untouched
    const institution = this.institutions.insert(newInstitution({ merchantUid }))
    writeContent(this.db, institution.id, 'draft', draft)
    return institution
  }

  // --- from a draft to the families ------------------------------------------------------------------------------------

  /** Gives the institution with its new revision. `isOwnEcho` is for what the person's phone knows by itself. */
  saveDraft(institution: Stored<Institution>, content: InstitutionRecord, user: Stored<User>, isOwnEcho = false) {
    const { id } = institution
    const kept = this.withStaffFields(institution, content, user)
    return this.db.transaction(() => {
      this.versions.write(id, this.versions.ownVersionOf(institution, user), kept, isOwnEcho ? undefined : user.id)
      if (user.role === 'merchant') this.institutions.update(id, each => (each.draftUid = user.id))
      return this.institutions.get(id)!
    })
  }

  submit(institution: Stored<Institution>, content: InstitutionRecord, note: string, user: Stored<User>) {
    const { id, status, reviewOpenedAt } = institution
    const [isOwner, isOwners] = [user.role === 'merchant', this.isOwnersSubmission(institution)]
    const isOnline = status === 'approved'
    if (status === 'deleted') throw notNow()
    if (isWaiting(institution)) {
      if (isOwner && !isOwners) throw othersAreWaiting()
      if (reviewOpenedAt) throw reviewHasBegun()
    }
    requireName(content)
    const { _auditSubmit, ...own } = this.withStaffFields(institution, content, user)
    const waiting = this.versions.read(id, 'pending')
    const withNote = (submitted: InstitutionRecord) =>
      attachAuditSubmitNote(submitted, {
        note,
        by: user.id,
        prevContent: waiting ?? this.versions.read(id, 'published') ?? {},
      })
    // What staff change in the owner's submission are corrections, like those of the reviewers.
    if (waiting && isOwners && !isOwner) {
      return this.versions.replace(institution, { pending: withNote(waiting), review: own }, {}, user.id)
    }
    return this.versions.replace(
      institution,
      { pending: withNote(own), [isOwner ? 'draft' : waiting ? 'review' : STAFF_DRAFT]: isOwner ? own : null },
      {
        status: isOnline ? status : 'pending',
        hasPendingUpdate: isOnline,
        ...(status !== 'pending' && { previousStatus: status === 'offline' ? status : 'draft' }),
        ...(isOwner && { draftUid: user.id }),
        submitterUid: user.id,
        submittedAt: new Date().toISOString(),
        reviewOpenedAt: null,
        rejectReason: '',
        refusals: { ...institution.refusals, [isOwner ? 'owner' : 'staff']: '' },
      },
      user.id,
    )
  }

  private isOwnersSubmission({ merchantUid, submitterUid }: Institution): boolean {
    return merchantUid !== null && (submitterUid ?? merchantUid) === merchantUid
  }

  /** Staff take each other's submissions for their own. */
  isOwnSubmission(institution: Institution, { role }: User): boolean {
    return this.isOwnersSubmission(institution) === (role === 'merchant')
  }

  private sideOf = (institution: Institution) => (this.isOwnersSubmission(institution) ? 'owner' : 'staff')

  /** Why this person's side was refused last. */
  refusalFor(institution: Institution, user: User): string {
    const { refusals, rejectReason } = institution
    const isOwn = this.isOwnSubmission(institution, user)
    return refusals?.[user.role === 'merchant' ? 'owner' : 'staff'] ?? (isOwn ? rejectReason : '')
  }

  withdraw(institution: Stored<Institution>, user: Stored<User>) {
    if (!isWaiting(institution)) throw notNow()
    if (institution.reviewOpenedAt) throw reviewHasBegun()
    if (!this.isOwnSubmission(institution, user)) throw notYours()
    if (Date.now() > Date.parse(withdrawDeadline(institution) ?? '')) {
      throw new ApiProblem(409, 'WITHDRAW_EXPIRED', [
        '已超过可撤回时间，请等待管理员审核',
        'It is too late to withdraw this. Please wait for the review',
      ])
    }
    const { status, previousStatus } = institution
    const changes = { status: status === 'pending' ? previousStatus : status, submittedAt: null }
    return this.endReview(institution, changes, this.returned(institution), user.id)
  }

  /** A submission that doesn't go online stays with whoever has made it. The owner's is in the draft anyway. */
  private returned(institution: Stored<Institution>): Contents {
    if (this.isOwnersSubmission(institution)) return {}
    const [submitted, begun] = [
      this.versions.read(institution.id, 'review', 'pending'),
      this.versions.read(institution.id, STAFF_DRAFT),
    ]
    const staffDraft =
      begun && submitted ? layContentChangesOver(submitted, this.versions.staffBaseOf(institution), begun) : submitted
    return { [STAFF_DRAFT]: staffDraft, review: null }
  }

  openReview(institution: Stored<Institution>) {
    if (!isWaiting(institution)) throw notNow()
    return this.versions.change(institution.id, {
      reviewOpenedAt: institution.reviewOpenedAt ?? new Date().toISOString(),
    })
  }

  /** What waits, with what staff have corrected in it: as the reviewer's card shows it. */
  submittedContent({ id }: Stored<Institution>): InstitutionRecord | null {
    const pending = this.versions.read(id, 'pending')
    const review = pending && this.versions.read(id, 'review')
    return review ? { ...review, _auditSubmit: pending._auditSubmit } : pending
  }

  approve(institution: Stored<Institution>, user: Stored<User>) {
    const content = isWaiting(institution) && this.submittedContent(institution)
    if (!content) throw notNow()
    return this.publish(institution, content, user)
  }

  reject(institution: Stored<Institution>, rejectReason: string, user: Stored<User>) {
    if (!isWaiting(institution)) throw notNow()
    const { id, status, previousStatus, merchantUid } = institution
    // What families have seen before can go online again without the changes.
    const before = status === 'pending' ? previousStatus : status
    return this.endReview(
      institution,
      {
        status: before === 'draft' ? 'rejected' : before,
        rejectReason,
        refusals: { ...institution.refusals, [this.sideOf(institution)]: rejectReason },
        reviewedAt: new Date().toISOString(),
      },
      {
        ...this.returned(institution),
        // Staff who open a school that was never online go on seeing what they have refused.
        ...(!this.versions.read(id, 'published') && {
          [staffBaseVersion(merchantUid)]: this.versions.read(id, 'pending'),
        }),
      },
      user.id,
    )
  }

  /** By an administrator, who thereby decides on what is waiting. */
  publish(institution: Stored<Institution>, content: InstitutionRecord, user: Stored<User>) {
    const { status, reviewedAt } = institution
    if (status === 'deleted') throw notNow()
    requireName(content)
    const isDecision = isWaiting(institution)
    const changes = {
      status: 'approved',
      rejectReason: '',
      // An update that was refused goes on needing its correction.
      refusals:
        status === 'approved' ? { ...institution.refusals, ...(isDecision && { [this.sideOf(institution)]: '' }) } : {},
      reviewedAt: isDecision ? new Date().toISOString() : reviewedAt,
    } as const
    const published = withoutBackups(content)
    const draft = this.draftAfter(institution, published)
    return this.endReview(institution, changes, { published, draft, shared: null, review: null }, user.id)
  }

  /** The owner's draft takes over what is new, and keeps what the owner has changed. */
  private draftAfter(institution: Stored<Institution>, published: InstitutionRecord): InstitutionRecord {
    const { id } = institution
    const draft = this.versions.read(id, 'draft')
    if (!draft) return published
    const draftUid = institution.draftUid ?? institution.merchantUid
    const isSubmitted = this.isOwnersSubmission({ ...institution, merchantUid: draftUid })
    const before = (isSubmitted && this.versions.read(id, 'pending')) || this.versions.read(id, 'published')
    if (before) return layContentChangesOver(published, before, draft)
    // What the owner had not filled in yet is no deletion.
    const staffBase = this.versions.staffBaseOf(institution)
    const filled = layContentChangesOver(staffBase, createEmptyInstitutionContent(), draft)
    return layContentChangesOver(published, staffBase, filled)
  }

  takeOffline({ id, status, hasPendingUpdate }: Stored<Institution>) {
    if (status !== 'approved') throw notNow()
    // An update that is waiting goes on waiting.
    const next = hasPendingUpdate ? 'pending' : 'offline'
    return this.versions.change(id, { status: next, previousStatus: 'offline', hasPendingUpdate: false })
  }

  putOnline({ id, status }: Stored<Institution>) {
    if (status !== 'offline') throw notNow()
    return this.versions.change(id, { status: 'approved' })
  }

  delete({ id, status }: Stored<Institution>) {
    if (status !== 'draft' && status !== 'offline') throw notNow()
    return this.versions.change(id, { status: 'deleted', previousStatus: status })
  }

  restore({ id, status, previousStatus }: Stored<Institution>) {
    if (status !== 'deleted') throw notNow()
    return this.versions.change(id, { status: previousStatus })
  }

  /** What waits is dropped, and every decision forgotten. What is published and the owner's draft stay. */
  forgetAudits(institution: Stored<Institution>) {
    const { id, status, previousStatus } = institution
    const withoutNotes = (version: ContentVersion) => {
      const content = readContent(this.db, id, version)
      return content && { ...content, _auditSubmit: undefined }
    }
    const next = status === 'pending' ? previousStatus : status === 'rejected' ? 'draft' : status
    return this.endReview(
      institution,
      { status: next, submitterUid: null, submittedAt: null, reviewedAt: null, rejectReason: '', refusals: {} },
      { published: withoutNotes('published'), draft: withoutNotes('draft'), ...this.returned(institution) },
      null,
    )
  }

  /**
   * A new owner begins with what is online. One who comes back before that finds the old draft. A school that was never
   * online goes on with the draft of the one before, and after a time without an owner with what staff have prepared.
   */
  setMerchant(institution: Stored<Institution>, changes: Pick<Institution, 'merchantUid'> & Partial<Institution>) {
    const { id, merchantUid } = institution
    if (changes.merchantUid === merchantUid) return this.versions.change(id, changes)
    const draftUid = institution.draftUid ?? merchantUid
    const comesBack = draftUid === changes.merchantUid
    if (merchantUid !== null || (comesBack && isWaiting(institution)) || this.versions.read(id, 'published')) {
      return this.versions.replace(institution, {}, { ...changes, draftUid }, null)
    }
    const prepared = this.submittedContent(institution) ?? this.versions.read(id, 'review', STAFF_DRAFT, 'draft')
    return this.versions.replace(
      institution,
      { draft: prepared, shared: prepared },
      { ...changes, draftUid: null },
      null,
    )
  }

  private endReview(
    institution: Stored<Institution>,
    changes: Partial<Institution>,
    contents: Contents,
    by: number | null,
  ): Stored<Institution> {
    const ended = { hasPendingUpdate: false, reviewOpenedAt: null, ...changes }
    return this.versions.replace(institution, { pending: null, ...contents }, ended, by)
  }

  /** What only administrators decide comes from the stored record, though owners may order their tags. */
  private withStaffFields(institution: Stored<Institution>, content: InstitutionRecord, user: Stored<User>) {
    if (user.role === 'admin') return content
    const isOwner = user.role === 'merchant'
    const stored = isOwner
      ? this.versions.read(institution.id, 'published', 'draft')
      : this.versions.editedContent(institution, user)
    const { rating, homeRecommended, reviews, certTagLibrary, homeSloganTags, certTags } = {
      ...createEmptyInstitutionContent(),
      ...stored,
    }
    return {
      ...content,
      rating,
      homeRecommended,
      reviews,
      certTagLibrary,
      homeSloganTags: inOrderOf(toList(content.homeSloganTags), homeSloganTags, bilingualOptionKey),
      certTags: inOrderOf(toList(content.certTags), certTags, customCertItemKey),
    }
  }
}

/** Once a deletion in the gallery is published, it can't be taken back. */
function withoutBackups(content: InstitutionRecord): InstitutionRecord {
  return {
    ...content,
    ...(content.galleryRestoreBackups && { galleryRestoreBackups: gallerySlotsToRestoreBackups([]) }),
    ...(content.galleryIntroVideoRestoreBackup && { galleryIntroVideoRestoreBackup: null }),
  }
}

function requireName(content: InstitutionRecord): void {
  if (firstText(content, 'nameZh', 'name')) return
  throw new ApiProblem(400, 'NAME_MISSING', ['请至少填写机构中文或英文名称', 'Please enter a Chinese or English name'])
}

function notNow(): ApiProblem {
  return new ApiProblem(409, 'NOT_POSSIBLE_NOW', [
    '当前状态不能执行此操作，请刷新后再试',
    'This is not possible any more. Please refresh and try again',
  ])
}

function othersAreWaiting(): ApiProblem {
  return new ApiProblem(409, 'REVIEW_PENDING', [
    '平台对该机构的修改正在审核中，请稍后再提交',
    'Changes that the platform has made are being reviewed. Please submit yours a little later',
  ])
}

function notYours(): ApiProblem {
  return new ApiProblem(409, 'NOT_YOUR_SUBMISSION', [
    '只有提交的一方可以撤回',
    'Only those who have submitted this can withdraw it',
  ])
}

function reviewHasBegun(): ApiProblem {
  return new ApiProblem(409, 'REVIEW_STARTED', [
    '管理员已开始审核，无法修改或撤回',
    'The review has begun, so this can no longer be changed or withdrawn',
  ])
}
