/** The way of an institution from its first draft to the families, and out of their sight again. */
import { firstText, toList } from '@/base/fields'
import { inOrderOf } from '@/base/lists'
import { gallerySlotsToRestoreBackups } from '@/model/gallery/gallery-slots'
import { customCertItemKey } from '@/model/institution/certificates'
import { createEmptyInstitutionContent, type InstitutionRecord } from '@/model/institution/institution'
import { attachAuditSubmitNote } from '@/model/institution/review/institution-changes'
import { bilingualOptionKey } from '@/model/institution/options'
import type { User } from '../account/records'
import type { Collection, Documents, Stored } from '../core/documents'
import { ApiProblem } from '../core/problem'
import { withReadyVideos } from './gallery-videos'
import { readContent, writeContent } from './institution-contents'
import { Institutions, markChanged, newInstitution, type ContentVersion, type Institution } from './records'

const WITHDRAW_MS = 15 * 60_000

type Contents = Partial<Record<ContentVersion, InstitutionRecord | null>>

export function isWaiting({ status, hasPendingUpdate }: Institution): boolean {
  return status === 'pending' || hasPendingUpdate
}

export function withdrawDeadline({ submittedAt }: Institution): string | null {
  return submittedAt && new Date(Date.parse(submittedAt) + WITHDRAW_MS).toISOString()
}

/** Every step gives the institution as it is afterwards. One that is not possible now is refused. */
export class InstitutionWorkflow {
  private readonly institutions: Collection<Institution>

  constructor(private readonly db: Documents) {
    this.institutions = db.collection(Institutions)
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

  /** What staff change in a submission is kept apart from the draft of its owner. */
  saveDraft(institution: Stored<Institution>, content: InstitutionRecord, user: User): void {
    const version = user.role !== 'merchant' && isWaiting(institution) ? 'review' : 'draft'
    this.write(institution.id, version, this.withStaffFields(institution, content, user))
  }

  submit(institution: Stored<Institution>, content: InstitutionRecord, note: string, user: Stored<User>) {
    const { id, status, reviewOpenedAt } = institution
    if (status === 'deleted') throw notNow()
    if (isWaiting(institution) && reviewOpenedAt) throw reviewHasBegun()
    requireName(content)
    const { _auditSubmit, ...own } = this.withStaffFields(institution, content, user)
    const prevContent = readContent(this.db, id, 'pending') ?? readContent(this.db, id, 'published') ?? {}
    const pending = attachAuditSubmitNote(own, { note, by: user.id, prevContent })
    const isOnline = status === 'approved'
    return this.replace(
      id,
      { draft: own, pending, review: null },
      {
        status: isOnline ? status : 'pending',
        hasPendingUpdate: isOnline,
        ...(status !== 'pending' && { previousStatus: status === 'offline' ? status : 'draft' }),
        submitterUid: user.id,
        submittedAt: new Date().toISOString(),
        reviewOpenedAt: null,
        rejectReason: '',
      },
    )
  }

  withdraw(institution: Stored<Institution>) {
    if (!isWaiting(institution)) throw notNow()
    if (institution.reviewOpenedAt) throw reviewHasBegun()
    if (Date.now() > Date.parse(withdrawDeadline(institution) ?? '')) {
      throw new ApiProblem(409, 'WITHDRAW_EXPIRED', [
        '已超过可撤回时间，请等待管理员审核',
        'It is too late to withdraw this. Please wait for the review',
      ])
    }
    const { id, status, previousStatus } = institution
    return this.endReview(id, { status: status === 'pending' ? previousStatus : status, submittedAt: null })
  }

  openReview(institution: Stored<Institution>) {
    if (!isWaiting(institution)) throw notNow()
    return this.change(institution.id, { reviewOpenedAt: institution.reviewOpenedAt ?? new Date().toISOString() })
  }

  approve(institution: Stored<Institution>) {
    const content = isWaiting(institution) && readContent(this.db, institution.id, 'pending')
    if (!content) throw notNow()
    return this.publish(institution, content)
  }

  reject(institution: Stored<Institution>, rejectReason: string) {
    if (!isWaiting(institution)) throw notNow()
    const { id, status, previousStatus } = institution
    // What families have seen before can go online again without the changes.
    const before = status === 'pending' ? previousStatus : status
    return this.endReview(id, {
      status: before === 'draft' ? 'rejected' : before,
      rejectReason,
      reviewedAt: new Date().toISOString(),
    })
  }

  /** By an administrator, who thereby decides on what is waiting. */
  publish(institution: Stored<Institution>, content: InstitutionRecord) {
    const { id, status, reviewedAt } = institution
    if (status === 'deleted') throw notNow()
    requireName(content)
    const decidedAt = isWaiting(institution) ? new Date().toISOString() : reviewedAt
    const changes = { status: 'approved', rejectReason: '', reviewedAt: decidedAt } as const
    const published = withoutBackups(content)
    return this.endReview(id, changes, { published, draft: published })
  }

  takeOffline({ id, status, hasPendingUpdate }: Stored<Institution>) {
    if (status !== 'approved') throw notNow()
    // An update that is waiting goes on waiting.
    const next = hasPendingUpdate ? 'pending' : 'offline'
    return this.change(id, { status: next, previousStatus: 'offline', hasPendingUpdate: false })
  }

  putOnline({ id, status }: Stored<Institution>) {
    if (status !== 'offline') throw notNow()
    return this.change(id, { status: 'approved' })
  }

  delete({ id, status }: Stored<Institution>) {
    if (status !== 'draft' && status !== 'offline') throw notNow()
    return this.change(id, { status: 'deleted', previousStatus: status })
  }

  restore({ id, status, previousStatus }: Stored<Institution>) {
    if (status !== 'deleted') throw notNow()
    return this.change(id, { status: previousStatus })
  }

  /** What waits is dropped, and every decision forgotten. What is published and the owner's draft stay. */
  forgetAudits({ id, status, previousStatus }: Stored<Institution>) {
    const withoutNotes = (version: ContentVersion) => {
      const content = readContent(this.db, id, version)
      return content && { ...content, _auditSubmit: undefined }
    }
    const next = status === 'pending' ? previousStatus : status === 'rejected' ? 'draft' : status
    return this.endReview(
      id,
      { status: next, submitterUid: null, submittedAt: null, reviewedAt: null, rejectReason: '' },
      { published: withoutNotes('published'), draft: withoutNotes('draft') },
    )
  }

  change(id: number, fields: Partial<Institution>): Stored<Institution> {
    return this.institutions.update(id, institution => {
      Object.assign(institution, fields)
      markChanged(institution)
    })!
  }

  private endReview(id: number, changes: Partial<Institution>, contents: Contents = {}) {
    const ended = { hasPendingUpdate: false, reviewOpenedAt: null, ...changes }
    return this.replace(id, { ...contents, pending: null, review: null }, ended)
  }

  private replace(id: number, contents: Contents, changes: Partial<Institution>): Stored<Institution> {
    return this.db.transaction(() => {
      for (const [version, content] of Object.entries(contents)) {
        this.write(id, version as ContentVersion, content)
      }
      return this.change(id, changes)
    })
  }

  private write(id: number, version: ContentVersion, content: InstitutionRecord | null): void {
    writeContent(this.db, id, version, content && withReadyVideos(this.db, id, content))
  }

  /** What only administrators decide comes from the stored record, though owners may order their tags. */
  private withStaffFields({ id }: Stored<Institution>, content: InstitutionRecord, { role }: User): InstitutionRecord {
    if (role === 'admin') return content
    const stored = readContent(this.db, id, 'published') ?? readContent(this.db, id, 'draft')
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
    ...(content.galleryRestoreBackups && { galleryRestoreBackups: gallerySlotsToRestoreBackups(null) }),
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

function reviewHasBegun(): ApiProblem {
  return new ApiProblem(409, 'REVIEW_STARTED', [
    '管理员已开始审核，无法修改或撤回',
    'The review has begun, so this can no longer be changed or withdrawn',
  ])
}
