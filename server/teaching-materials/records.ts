import type { TemplatePayload, TextbookPreset } from '@/model/faculty/template-answers'
import { defineCollection } from '../core/documents'
import type { VersionMark } from '../core/versions'

/** Textbook series that staff describe once for all institutions. */
export const TeachingTemplates = defineCollection<TemplatePayload & { mark?: VersionMark }>('teaching-templates')

export type TemplateChange =
  | { action: 'create'; templateId: null; payload: TemplatePayload }
  | { action: 'update'; templateId: number; payload: TemplatePayload }
  | { action: 'delete'; templateId: number; payload: { text: string } }

/** A supervisor's change that waits for an administrator. A rejected one stays with its author. */
export interface TemplateSubmission {
  uid: number
  createdAt: number
  change: TemplateChange
  /** The template that was online at that time. An approval writes only what differs from it. */
  before?: TemplatePayload
  rejectReason?: string
}

export const TemplateSubmissions = defineCollection<TemplateSubmission>('teaching-template-submissions')

/** Series that the editor of a class offers besides those of the app. */
interface StoredTextbookPreset extends Omit<TextbookPreset, 'id'> {
  /** With the id of one of the app's own series, this one replaces it. */
  presetId: string
  levels: readonly { id: string; levelIndex: number; label: string; units: readonly string[] }[]
}

export const TextbookPresets = defineCollection<StoredTextbookPreset>('textbook-presets')
