/** Staff keep the library of templates. What an administrator saves counts at once; anybody else's change waits. */
import type { FastifyRequest } from 'fastify'
import type { Sent } from '@/base/calls'
import { isWebUrl, normalizeMediaValue, type MediaValue } from '@/base/media-ref'
import {
  addTemplate,
  approveTemplate,
  changeTemplate,
  deleteTemplate,
  listEditedTemplates,
  listTemplateReviews,
  rejectTemplate,
} from '@/model/faculty/calls'
import { teachingLevelPayload } from '@/model/faculty/material-levels'
import { MAX_MATERIAL_LEVELS } from '@/model/faculty/materials'
import type { TemplateChangeAnswer, TemplatePayload } from '@/model/faculty/template-answers'
import { clipMaterialSeriesText, clipTeachingMaterialNote } from '@/model/text/text-limits'
import { Users } from '../account/records'
import { requireUser, staffRoles } from '../core/access'
import { on } from '../core/calls'
import type { Stored } from '../core/documents'
import { list, optional, readInput, record, text, wholeNumber } from '../core/input'
import { ApiProblem, type Texts } from '../core/problem'
import type { Routes } from '../core/services'
import { seenRevision } from '../core/versions'
import { TemplateSubmissions, type TemplateChange, type TemplateSubmission } from './records'
import { TemplateWorkflow } from './template-workflow'

const forStaff = { config: { access: staffRoles } }

/** "" for a level without a cover. A file of the phone, or a private one, can't be shown to families. */
function readCover(value: unknown): MediaValue | undefined {
  // Whatever normalizing turns into null or undefined counts as no cover and becomes "".
  const cover = normalizeMediaValue(value) ?? ''
  // A string has to be empty or a web address of at most 1000 characters. Anything else gives
  // undefined.
  if (typeof cover === 'string') return cover === '' || (isWebUrl(cover) && cover.length <= 1000) ? cover : undefined
  // Slashes in front make no difference: "private/a.jpg" and "//private/a.jpg" both give
  // undefined.
  return cover.key.length <= 300 && !/^\/*private\//.test(cover.key) ? cover : undefined
}

/**
 * Turns a sent body into the payload that is stored, for a new template and for an edited one
 * alike. The clipped name goes into both `name` and `text`.
 */
function readTemplate(body: Sent<TemplatePayload>): TemplatePayload {
  const input = readInput(body, {
    text: text({ min: 1 }),
    note: optional(text()),
    levels: list(record(), { max: MAX_MATERIAL_LEVELS }),
    images: list(readCover, { max: MAX_MATERIAL_LEVELS }),
  })
  // Covers belong to levels by position, so the list gets exactly one entry per level. Three
  // levels with one image give [image, "", ""], and images beyond the last level are dropped.
  const images = input.levels.map((_, index) => input.images[index] ?? '')
  // This also refuses a template without levels, because its list of images is then empty.
  if (!images.some(Boolean)) {
    throw new ApiProblem(400, 'COVER_MISSING', ['请至少添加一个 Level 并上传封面', 'Add at least one Level with cover'])
  }
  const name = clipMaterialSeriesText(input.text)
  const note = clipTeachingMaterialNote(input.note)
  return { name, text: name, note, images, levels: input.levels.map(teachingLevelPayload) }
}

const idOf = ({ params }: { params: Sent<{ id: number | string }> }) => readInput(params, { id: wholeNumber() }).id

const routes: Routes = (app, { db, deletion, notices }) => {
  const workflow = new TemplateWorkflow(db)
  // Goes by the author's id, so waiting and rejected submissions are both deleted. Published
  // templates stay.
  deletion.cleanUpBy(uid => db.collection(TemplateSubmissions).delete({ uid }))

  // The id is read as text because it may be "review-7" as well as a number. A plain number gives
  // undefined, and the caller goes on to the template itself. A "review-" id that isn't among the
  // person's own submissions throws not found.
  const submissionOf = (request: FastifyRequest<{ Params: Sent<{ id: number | string }> }>) =>
    workflow.ownSubmission(readInput(request.params, { id: text() }).id, requireUser(request))

  function change(
    request: FastifyRequest<{ Body: Sent<{ revision?: number }> }>,
    wanted: TemplateChange,
    replaced?: Stored<TemplateSubmission>,
  ): TemplateChangeAnswer {
    const user = requireUser(request)
    const { revision } = readInput(request.body, { revision: seenRevision })
    // Null means that the change was stored as a submission. Otherwise the library has changed
    // already and this is the template's id.
    const id = workflow.change(wanted, user, revision, replaced)
    if (id === null) return { pending: true }
    // A deleted template can't be read back: `editedTemplate` would throw not found.
    return wanted.action === 'delete' ? {} : { item: workflow.editedTemplate(id, user) }
  }

  // The name comes from the submission as its author sent it, and `text` is the one field that the
  // payload of a deletion has too. The decision is made before this runs, so one that throws sends
  // no notice.
  function tell({ uid, change: { payload } }: TemplateSubmission, [zh, en]: Texts): TemplateChangeAnswer {
    const { text: name } = payload
    notices.tell(uid, ['教材审核', 'Material review'], [`「${name}」${zh}`, `"${name}": ${en}`], { type: 'system' })
    return {}
  }

  on(app, listEditedTemplates, forStaff, async request => ({ list: workflow.editedTemplates(requireUser(request)) }))

  on(app, addTemplate, forStaff, async request =>
    change(request, { action: 'create', templateId: null, payload: readTemplate(request.body) }),
  )

  on(app, changeTemplate, forStaff, async request => {
    const own = submissionOf(request)
    const payload = readTemplate(request.body)
    // Handing over `own` replaces the right submission even after a rename. A search by the new
    // name would miss it, and both would stay.
    if (own?.change.action === 'create') return change(request, { action: 'create', templateId: null, payload }, own)
    const template = workflow.templateOf(idOf(request))
    return change(request, { action: 'update', templateId: template.id, payload })
  })

  on(app, deleteTemplate, forStaff, async request => {
    const own = submissionOf(request)
    // Withdraws the submission, waiting or rejected. The template that it is about isn't touched.
    if (own) return workflow.discard(own)
    const template = workflow.templateOf(idOf(request))
    // The text goes along so that the notice can still name the template once it is gone.
    return change(request, { action: 'delete', templateId: template.id, payload: { text: template.text } })
  })

  on(app, listTemplateReviews, async () => {
    const waiting = workflow.waiting().map(submission => {
      const { id, uid, createdAt, change } = submission
      // The account may be missing, which gives empty strings. The default covers only undefined,
      // so a phone that is null becomes "" further down.
      const { nickName = '', phone = '' } = db.collection(Users).get(uid) ?? {}
      const submitter = { submitterUid: uid, submitterNick: nickName, submitterPhone: phone ?? '' }
      const payload = workflow.submittedPayload(submission)
      const known = { templateId: String(change.templateId ?? ''), ...workflow.publishedFor(submission) }
      // Order matters here: the merged payload and the templateId as a string have to come after
      // `change`, whose own values they replace.
      return { id, createdAt, ...change, payload, ...known, ...submitter }
    })
    return { list: waiting }
  })

  on(app, approveTemplate, async request => {
    // The revision is the one listed with the review. It covers the submission and the template,
    // so a change to either since then can be noticed.
    const { revision } = readInput(request.body, { revision: seenRevision })
    return tell(workflow.approve(idOf(request), requireUser(request), revision), ['的申请已通过', 'approved'])
  })

  on(app, rejectTemplate, async request => {
    const { reason, revision } = readInput(request.body, {
      reason: optional(text({ max: 5000 })),
      revision: seenRevision,
    })
    const words: Texts = reason ? [`的申请已驳回：${reason}`, `rejected. ${reason}`] : ['的申请已驳回', 'rejected']
    // A missing reason has to become "", since a submission whose rejectReason is undefined still
    // counts as waiting.
    return tell(workflow.reject(idOf(request), reason ?? '', requireUser(request), revision), words)
  })
}

export default routes
