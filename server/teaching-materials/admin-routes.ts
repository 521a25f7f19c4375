/** Staff keep the library of templates. What an administrator saves counts at once; anybody else's change waits. */
import type { FastifyRequest } from 'fastify'
import { isWebUrl, normalizeMediaValue, type MediaValue } from '@/base/media-ref'
import { teachingLevelPayload } from '@/model/faculty/material-levels'
import { templateNameKey } from '@/model/faculty/material-templates'
import { MAX_MATERIAL_LEVELS } from '@/model/faculty/materials'
import type {
  TemplateChangeAnswer,
  TemplateListAnswer,
  TemplatePayload,
  TemplateReviewsAnswer,
} from '@/model/faculty/template-answers'
import { clipMaterialSeriesText, clipTeachingMaterialNote } from '@/model/text/text-limits'
import { Users } from '../account/records'
import { requireUser, staffRoles } from '../core/access'
import type { Stored } from '../core/documents'
import { list, optional, readInput, record, text, wholeNumber } from '../core/input'
import { ApiProblem, notFound, type Texts } from '../core/problem'
import type { Routes } from '../core/services'
import { requireRoom } from '../core/storage-bounds'
import { TeachingTemplates, TemplateSubmissions, type TemplateChange } from './records'

const PATH = '/admin/teaching-material-templates'
const forStaff = { config: { access: staffRoles } }

/** "" for a level without a cover. A file of the phone, or a private one, can't be shown to families. */
function readCover(value: unknown): MediaValue | undefined {
  const cover = normalizeMediaValue(value) ?? ''
  if (typeof cover === 'string') return cover === '' || (isWebUrl(cover) && cover.length <= 1000) ? cover : undefined
  return cover.key.length <= 300 && !/^\/*private\//.test(cover.key) ? cover : undefined
}

function readTemplate(body: unknown): TemplatePayload {
  const input = readInput(body, {
    text: text({ min: 1 }),
    note: optional(text()),
    levels: list(record(), { max: MAX_MATERIAL_LEVELS }),
    images: list(readCover, { max: MAX_MATERIAL_LEVELS }),
  })
  const images = input.levels.map((_, index) => input.images[index] ?? '')
  if (!images.some(Boolean)) {
    throw new ApiProblem(400, 'COVER_MISSING', ['请至少添加一个 Level 并上传封面', 'Add at least one Level with cover'])
  }
  const name = clipMaterialSeriesText(input.text)
  const note = clipTeachingMaterialNote(input.note)
  return { name, text: name, note, images, levels: input.levels.map(teachingLevelPayload) }
}

const idOf = ({ params }: FastifyRequest) => readInput(params, { id: wholeNumber() }).id
const withTextId = (template: Stored<TemplatePayload>) => ({ ...template, id: String(template.id) })

/** A new template is known by its name alone. */
const subjectOf = ({ templateId, payload }: TemplateChange) => templateId ?? templateNameKey(payload.text)

const routes: Routes = (app, { db, deletion, notices }) => {
  const templates = db.collection(TeachingTemplates)
  const submissions = db.collection(TemplateSubmissions)
  deletion.cleanUpBy(uid => submissions.delete({ uid }))

  function templateOf(id: number) {
    const template = templates.get(id)
    if (!template) throw notFound()
    return template
  }

  /** Schools find a template by its name, so a second one of that name would never be used. */
  function requireFreeName({ action, templateId, payload }: TemplateChange): void {
    const name = templateNameKey(payload.text)
    if (
      action !== 'delete' &&
      templates.find().some(each => each.id !== templateId && templateNameKey(each.text) === name)
    ) {
      throw new ApiProblem(409, 'NAME_IN_USE', ['已有同名教材', 'A material of this name exists already'])
    }
  }

  function dropSubmissions(isDropped: (change: TemplateChange) => boolean, where: { uid?: number } = {}): void {
    for (const { id, change } of submissions.find(where)) if (isDropped(change)) submissions.delete({ id })
  }

  function apply(change: TemplateChange): TemplateChangeAnswer {
    const { action, payload } = change
    // Sent again because the answer was lost.
    const isSame = (each: object) => JSON.stringify({ ...each, id: undefined }) === JSON.stringify(payload)
    const added = action === 'create' && templates.find().find(isSame)
    if (added) return { item: withTextId(added) }
    requireFreeName(change)
    if (action === 'create') return { item: withTextId(templates.insert(payload)) }
    if (change.action === 'update') {
      templates.update(change.templateId, template => Object.assign(template, change.payload))
      return { item: withTextId(templateOf(change.templateId)) }
    }
    templates.delete({ id: change.templateId })
    dropSubmissions(other => other.templateId === change.templateId)
    return {}
  }

  /** A person's newer submission for a template takes the place of their older one. */
  function applyOrSubmit(request: FastifyRequest, change: TemplateChange): TemplateChangeAnswer {
    const { id: uid, role } = requireUser(request)
    return db.transaction(() => {
      if (role === 'admin') return apply(change)
      requireFreeName(change)
      dropSubmissions(older => subjectOf(older) === subjectOf(change), { uid })
      submissions.insert({ uid, createdAt: Date.now(), change })
      requireRoom(submissions.find({ uid }))
      return { pending: true }
    })
  }

  function decide(request: FastifyRequest, [zh, en]: Texts, work?: (change: TemplateChange) => unknown) {
    const submission = submissions.get(idOf(request))
    if (!submission) throw new ApiProblem(409, 'ALREADY_DECIDED', ['该申请已处理', 'This has been decided already'])
    const { id, uid, change } = submission
    db.transaction(() => {
      work?.(change)
      submissions.delete({ id })
    })
    const name = change.payload.text
    notices.tell(uid, ['教材审核', 'Material review'], [`「${name}」${zh}`, `"${name}": ${en}`], { type: 'system' })
    return {} satisfies TemplateChangeAnswer
  }

  app.get(PATH, forStaff, async () => ({ list: templates.find().map(withTextId) }) satisfies TemplateListAnswer)

  app.post(PATH, forStaff, async request =>
    applyOrSubmit(request, { action: 'create', templateId: null, payload: readTemplate(request.body) }),
  )

  app.put(`${PATH}/:id`, forStaff, async request => {
    const { id } = templateOf(idOf(request))
    return applyOrSubmit(request, { action: 'update', templateId: id, payload: readTemplate(request.body) })
  })

  app.delete(`${PATH}/:id`, forStaff, async request => {
    const template = templateOf(idOf(request))
    return applyOrSubmit(request, { action: 'delete', templateId: template.id, payload: { text: template.text } })
  })

  app.get(`${PATH}/reviews/pending`, async () => {
    const waiting = submissions.find().map(({ id, uid, createdAt, change }) => {
      const { nickName = '', phone = '' } = db.collection(Users).get(uid) ?? {}
      const submitter = { submitterUid: uid, submitterNick: nickName, submitterPhone: phone ?? '' }
      return { id, createdAt, ...change, templateId: String(change.templateId ?? ''), ...submitter }
    })
    return { list: waiting } satisfies TemplateReviewsAnswer
  })

  app.post(`${PATH}/reviews/:id/approve`, async request => decide(request, ['的申请已通过', 'approved'], apply))

  app.post(`${PATH}/reviews/:id/reject`, async request => {
    const { reason } = readInput(request.body, { reason: optional(text({ max: 5000 })) })
    return decide(request, reason ? [`的申请已驳回：${reason}`, `rejected. ${reason}`] : ['的申请已驳回', 'rejected'])
  })
}

export default routes
