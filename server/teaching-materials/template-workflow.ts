/** Administrators change the library of templates at once. What others change waits for them, and stays with its author. */
import { isSameValue } from '@/base/changes'
import { templateNameKey } from '@/model/faculty/material-templates'
import { MAX_MATERIAL_LEVELS } from '@/model/faculty/materials'
import type { EditedTemplate, TemplateChangeAnswer, TemplatePayload } from '@/model/faculty/template-answers'
import { layTemplateChangesOver } from '@/model/faculty/template-changes'
import type { User } from '../account/records'
import type { Documents, Stored } from '../core/documents'
import { ApiProblem, notFound } from '../core/problem'
import { requireRoom } from '../core/storage-bounds'
import { nextMark, requireNewest, revisionOf, type VersionMark } from '../core/versions'
import { TeachingTemplates, TemplateSubmissions, type TemplateChange, type TemplateSubmission } from './records'

type Submission = Stored<TemplateSubmission>

/** A new template is known by its name alone. */
const subjectOf = ({ templateId, payload }: TemplateChange) => templateId ?? templateNameKey(payload.text)

export class TemplateWorkflow {
  private readonly templates
  private readonly submissions

  constructor(private readonly db: Documents) {
    this.templates = db.collection(TeachingTemplates)
    this.submissions = db.collection(TemplateSubmissions)
  }

  templateOf(id: number) {
    const template = this.templates.get(id)
    if (!template) throw notFound()
    return template
  }

  private targetOf({ templateId }: TemplateChange) {
    return templateId === null ? undefined : this.templateOf(templateId)
  }

  private submissionsBy({ id: uid, role }: Stored<User>): Submission[] {
    return role === 'admin' ? [] : this.submissions.find({ uid })
  }

  /** By the id "review-7", under which its author edits a new template and discards any submission. */
  ownSubmission(name: string, user: Stored<User>): Submission | undefined {
    const [, id] = /^review-(\d+)$/.exec(name) ?? []
    if (id === undefined) return undefined
    const own = this.submissionsBy(user).find(each => each.id === Number(id))
    if (!own) throw notFound()
    return own
  }

  waiting(): Submission[] {
    return this.submissions.find().filter(({ rejectReason }) => rejectReason === undefined)
  }

  /** What whoever decides on it has to compare. */
  publishedFor(submission: Submission) {
    const template = this.targetOf(submission.change)
    return {
      published: template && contentOf(template),
      revision: revisionOf(markWith(submission, template?.mark)),
    }
  }

  /** What an approval would publish now: where the template has changed since, only what the author has changed. */
  submittedPayload({ change, before }: TemplateSubmission): TemplateChange['payload'] {
    if (change.action !== 'update' || !before) return change.payload
    return layTemplateChangesOver(this.templateOf(change.templateId), before, change.payload)
  }

  // --- what a person goes on editing: the library with their own submissions in it ---------------------------------------

  editedTemplate(id: number, user: Stored<User>): EditedTemplate {
    const { mark, ...template } = this.templateOf(id)
    const own = this.submissionsBy(user).find(({ change }) => change.templateId === id)
    return {
      ...template,
      ...(own && { ...this.submittedPayload(own), review: reviewOf(own) }),
      id: String(id),
      revision: revisionOf(markWith(own, mark)),
    }
  }

  editedTemplates(user: Stored<User>): EditedTemplate[] {
    const added = this.submissionsBy(user).flatMap(own =>
      own.change.action === 'create'
        ? [
            {
              ...own.change.payload,
              id: `review-${own.id}`,
              revision: revisionOf(markWith(own)),
              review: reviewOf(own),
            },
          ]
        : [],
    )
    return [...this.templates.find().map(({ id }) => this.editedTemplate(id, user)), ...added]
  }

  // --- changes ------------------------------------------------------------------------------------------------------------

  /** Null when it waits for an administrator. `replaced` is the person's own submission that they have edited. */
  change(change: TemplateChange, user: Stored<User>, seen: number | null, replaced?: Submission): number | null {
    return this.db.transaction(() => {
      const template = this.targetOf(change)
      const own =
        replaced ?? this.submissionsBy(user).find(({ change: older }) => subjectOf(older) === subjectOf(change))
      requireNewest(this.db, user, seen, markWith(own, template?.mark))
      if (user.role === 'admin') return this.apply(change, user.id)

      this.requireFreeName(change)
      if (own) this.submissions.delete({ id: own.id })
      const before = template && contentOf(template)
      this.submissions.insert({ uid: user.id, createdAt: Date.now(), change, before })
      requireRoom(this.submissions.find({ uid: user.id }))
      return null
    })
  }

  /** Gives the submission that was decided. `seen` is the revision that this person has looked at. */
  approve(id: number, user: Stored<User>, seen: number | null): Submission {
    return this.db.transaction(() => {
      const submission = this.undecided(id, user, seen)
      const change = { ...submission.change, payload: this.submittedPayload(submission) } as TemplateChange
      this.apply(change, submission.uid)
      this.submissions.delete({ id })
      return submission
    })
  }

  reject(id: number, rejectReason: string, user: Stored<User>, seen: number | null): Submission {
    const submission = this.undecided(id, user, seen)
    // There is nothing in a deletion that could be corrected.
    if (submission.change.action === 'delete') this.submissions.delete({ id })
    else this.submissions.update(id, stored => Object.assign(stored, { rejectReason }))
    return submission
  }

  discard({ id }: Submission): TemplateChangeAnswer {
    this.submissions.delete({ id })
    return {}
  }

  private undecided(id: number, user: Stored<User>, seen: number | null): Submission {
    const submission = this.submissions.get(id)
    if (!submission || submission.rejectReason !== undefined) {
      throw new ApiProblem(409, 'ALREADY_DECIDED', ['该申请已处理', 'This has been decided already'])
    }
    requireNewest(this.db, user, seen, markWith(submission, this.targetOf(submission.change)?.mark))
    return submission
  }

  /** Schools find a template by its name, so a second one of that name would never be used. */
  private requireFreeName({ action, templateId, payload }: TemplateChange): void {
    const name = templateNameKey(payload.text)
    const isTaken = () =>
      this.templates.find().some(each => each.id !== templateId && templateNameKey(each.text) === name)
    if (action !== 'delete' && isTaken()) {
      throw new ApiProblem(409, 'NAME_IN_USE', ['已有同名教材', 'A material of this name exists already'])
    }
  }

  /** Gives the id of the template, also of one that has just gone. */
  private apply(change: TemplateChange, by: number): number {
    if (change.action === 'delete') {
      const { templateId: id } = change
      this.templates.delete({ id })
      for (const other of this.submissions.find()) if (other.change.templateId === id) this.discard(other)
      return id
    }
    const { action, templateId, payload } = change
    // Sent again because the answer was lost.
    const added = action === 'create' && this.templates.find().find(each => isSameValue(contentOf(each), payload))
    if (added) return added.id
    this.requireFreeName(change)
    if (payload.levels.length > MAX_MATERIAL_LEVELS) {
      throw new ApiProblem(409, 'TOO_MANY_LEVELS', [
        `合并后超过 ${MAX_MATERIAL_LEVELS} 个等级`,
        `Together that would be more than ${MAX_MATERIAL_LEVELS} levels`,
      ])
    }
    if (templateId === null) return this.templates.insert({ ...payload, mark: nextMark(undefined, by) }).id
    this.templates.update(templateId, template => {
      Object.assign(template, payload, { mark: nextMark(template.mark, by) })
    })
    return templateId
  }
}

/** Of a template with the person's own submission in it: whatever happens to either gives another revision. */
function markWith(own?: Submission, mark?: VersionMark): VersionMark | undefined {
  if (!own) return mark
  const last = mark && mark.changedAt > own.createdAt ? mark : { changedBy: own.uid, changedAt: own.createdAt }
  return { ...last, revision: own.id * 1_000_000 + revisionOf(mark) }
}

const reviewOf = ({ id, change, rejectReason }: Submission) => ({
  id,
  action: change.action,
  rejectReason: rejectReason ?? null,
})

function contentOf({ name, text, note, images, levels }: TemplatePayload): TemplatePayload {
  return { name, text, note, images, levels }
}
