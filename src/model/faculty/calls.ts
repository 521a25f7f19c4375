/** What editors of schools and staff ask about the shared templates of teaching materials. */
import { call, type NoFields } from '@/base/calls'
import type { TeachingMaterialTemplate } from './materials'
import type {
  TemplateChangeAnswer,
  TemplateListAnswer,
  TemplatePayload,
  TemplateReviewsAnswer,
  TextbookPreset,
} from './template-answers'

export const listTemplates = call<NoFields, { list: TeachingMaterialTemplate[] }>('GET', '/teaching-material-templates')
export const listTextbookPresets = call<NoFields, { list: TextbookPreset[] }>('GET', '/textbook-presets')

const LIBRARY = '/admin/teaching-material-templates'

/** The library with this person's own submissions in it. */
export const listEditedTemplates = call<NoFields, TemplateListAnswer>('GET', LIBRARY)
type Edited = TemplatePayload & { revision?: number }
export const addTemplate = call<Edited, TemplateChangeAnswer>('POST', LIBRARY)
/** A new template that still waits has an id such as "review-7". */
type Named = { id: number | string }
export const changeTemplate = call<Edited & Named, TemplateChangeAnswer>('PUT', `${LIBRARY}/:id`)
/** Also discards a submission. */
export const deleteTemplate = call<Named & { revision?: number }, TemplateChangeAnswer>('DELETE', `${LIBRARY}/:id`)

type Decision = { id: number | string; revision?: number }
export const listTemplateReviews = call<NoFields, TemplateReviewsAnswer>('GET', `${LIBRARY}/reviews/pending`)
export const approveTemplate = call<Decision, TemplateChangeAnswer>('POST', `${LIBRARY}/reviews/:id/approve`)
export const rejectTemplate = call<Decision & { reason: string }, TemplateChangeAnswer>(
  'POST',
  `${LIBRARY}/reviews/:id/reject`,
)
