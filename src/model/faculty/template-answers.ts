import type { TeachingMaterialTemplate } from './materials'

export type TemplatePayload = Omit<TeachingMaterialTemplate, 'id'>

export interface TemplateListAnswer {
  list: TeachingMaterialTemplate[]
}

export interface TemplateChangeAnswer {
  /** The change waits for an administrator. */
  pending?: boolean
  item?: TeachingMaterialTemplate
}

export interface MaterialTemplateReview {
  id: number
  action: 'create' | 'update' | 'delete'
  /** "" for a new template. */
  templateId: string
  payload: Partial<TemplatePayload>
  createdAt: number
  submitterUid: number
  submitterNick: string
  submitterPhone: string
}

export interface TemplateReviewsAnswer {
  list: MaterialTemplateReview[]
}
