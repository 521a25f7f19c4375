import type { TeachingMaterialTemplate } from './materials'

export type TemplatePayload = Omit<TeachingMaterialTemplate, 'id'>

/** What somebody has submitted for a template. It stays with them until it is approved, replaced or discarded. */
export interface OwnTemplateReview {
  id: number
  action: MaterialTemplateReview['action']
  /** Null while it waits. */
  rejectReason: string | null
}

/** A template as this person goes on editing it: with the changes that they have submitted. */
export interface EditedTemplate extends TeachingMaterialTemplate {
  /** Rises with every change by anybody. A save names it, and is refused once it is outdated. */
  revision?: number
  review?: OwnTemplateReview
}

/** A series that a class can name as its textbook. */
export interface TextbookPreset {
  id: string
  name: string
  /** What a class that works with it calls its textbook. */
  defaultTextbookName: string
}

export interface TemplateListAnswer {
  list: EditedTemplate[]
}

export interface TemplateChangeAnswer {
  /** The change waits for an administrator. */
  pending?: boolean
  item?: EditedTemplate
}

export interface MaterialTemplateReview {
  id: number
  action: 'create' | 'update' | 'delete'
  /** "" for a new template. */
  templateId: string
  payload: Partial<TemplatePayload>
  /** The template as it is now; none for a new one. */
  published?: TemplatePayload
  /** Rises when it or the submission changes. A decision names it, and is refused once it is outdated. */
  revision?: number
  createdAt: number
  submitterUid: number
  submitterNick: string
  submitterPhone: string
}

export interface TemplateReviewsAnswer {
  list: MaterialTemplateReview[]
}
