/** The versions of a school's text: which one each person edits, and how those that others work on follow a change. */
import { isSameValue } from '@/base/changes'
import { createEmptyInstitutionContent, type InstitutionRecord } from '@/model/institution/institution'
import { layContentChangesOver } from '@/model/institution/audit/newer-version'
import type { User } from '../account/records'
import type { Collection, Documents, Stored } from '../core/documents'
import { newestOf, requireNewest, revisionOf, type VersionMark } from '../core/versions'
import { withReadyVideos } from './gallery-videos'
import { readContent, writeContent } from './institution-contents'
import {
  Institutions,
  isWaiting,
  markChanged,
  markVersion,
  STAFF_DRAFT,
  type ContentVersion,
  type Institution,
} from './records'

export type Contents = Partial<Record<ContentVersion, InstitutionRecord | null>>

export class EditedVersions {
  private readonly institutions: Collection<Institution>

  constructor(private readonly db: Documents) {
    this.institutions = db.collection(Institutions)
  }

  /** The first of these that there is. */
  read(id: number, ...versions: ContentVersion[]): InstitutionRecord | null {
    return versions.reduce<InstitutionRecord | null>((found, each) => found ?? readContent(this.db, id, each), null)
  }

  /** What staff begin with while nothing waits. The owner's unfinished texts are not among it, but for the names. */
  staffBaseOf({ id, merchantUid }: Stored<Institution>): InstitutionRecord {
    const common = this.read(id, 'published', staffBaseVersion(merchantUid))
    if (common) return common
    const { name, nameZh } = this.read(id, 'draft') ?? {}
    return { ...createEmptyInstitutionContent(), name, nameZh }
  }

  ownVersionOf(institution: Institution, { role }: Pick<User, 'role'>): ContentVersion {
    if (role === 'merchant') return 'draft'
    return role === 'admin' || isWaiting(institution) ? 'review' : STAFF_DRAFT
  }

  /** What this person's editor shows. */
  editedContent(institution: Stored<Institution>, user: Stored<User>): InstitutionRecord {
    const { id, draftUid } = institution
    if (user.role === 'merchant') {
      const isOwnDraft = (draftUid ?? user.id) === user.id
      return (isOwnDraft ? this.read(id, 'draft', 'published') : this.read(id, 'published', 'draft')) ?? {}
    }
    return this.read(id, this.ownVersionOf(institution, user), 'pending') ?? this.staffBaseOf(institution)
  }

  private marksFor(institution: Institution, user: Pick<User, 'role'>): (VersionMark | undefined)[] {
    const own = this.ownVersionOf(institution, user)
    const others = user.role === 'merchant' ? (['published'] as const) : (['pending', 'published'] as const)
    return [own, ...others].map(version => institution.versions?.[version])
  }

  /** Rises whenever somebody changes what `editedContent` gives this person. */
  revisionFor(institution: Institution, user: Pick<User, 'role'>): number {
    return revisionOf(newestOf(...this.marksFor(institution, user)))
  }

  /** Refuses to write over what this person hasn't seen. */
  requireSeen(institution: Stored<Institution>, user: Stored<User>, seen: number | null): void {
    requireNewest(this.db, user, seen, ...this.marksFor(institution, user))
  }

  change(id: number, fields: Partial<Institution>): Stored<Institution> {
    return this.institutions.update(id, institution => {
      Object.assign(institution, fields)
      markChanged(institution)
    })!
  }

  /** What staff are working on follows what they have begun with, when that changes, comes or goes. */
  replace(
    institution: Stored<Institution>,
    contents: Contents,
    changes: Partial<Institution>,
    by: number | null,
  ): Stored<Institution> {
    const { id } = institution
    return this.db.transaction(() => {
      const waitedBefore = this.read(id, 'pending')
      const staffBaseBefore = this.staffBaseOf(institution)
      const correctsOwner = (waitedBefore ?? this.read(id, 'shared')) !== null
      for (const [version, content] of Object.entries(contents)) {
        this.write(id, version as ContentVersion, content, by)
      }
      const waits = this.read(id, 'pending')
      const staffBase = this.staffBaseOf({ ...institution, ...changes })
      const review = 'review' in contents ? null : this.read(id, 'review')
      if (review) {
        const [base, baseBefore] = [waits ?? staffBase, waitedBefore ?? staffBaseBefore]
        // A correction of what the owner has handed in is over once the owner writes that anew or takes it back.
        const followed = correctsOwner
          ? layContentChangesOver(review, baseBefore, base)
          : layContentChangesOver(base, baseBefore, review)
        this.write(id, 'review', isSameValue(followed, base) ? null : followed, by)
      }
      const staffDraft = STAFF_DRAFT in contents ? null : this.read(id, STAFF_DRAFT)
      if (staffDraft) {
        this.write(id, STAFF_DRAFT, layContentChangesOver(staffBase, staffBaseBefore, staffDraft), by)
      }
      return this.change(id, changes)
    })
  }

  /** Without `by`, it counts as no change. */
  write(id: number, version: ContentVersion, content: InstitutionRecord | null, by?: number | null): void {
    const before = this.read(id, version)
    if (before === content || (before && isSameValue(before, content))) return
    writeContent(this.db, id, version, content && withReadyVideos(this.db, id, content))
    if (by !== undefined) this.institutions.update(id, institution => markVersion(institution, version, by))
  }
}

/** Where nobody else does, staff look after the draft. */
export const staffBaseVersion = (merchantUid: number | null) => (merchantUid === null ? 'draft' : 'shared')
