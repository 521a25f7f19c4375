import type { TeachingMaterialTemplate } from '@/model/faculty/materials'
import { defineCollection } from '../core/documents'

/** Textbook series that staff describe once for all institutions. */
export const TeachingTemplates = defineCollection<Omit<TeachingMaterialTemplate, 'id'>>('teaching-templates')

/** Series that the editor of a class offers besides those of the app. */
export interface TextbookPreset {
  /** One that the app has too takes its place. */
  presetId: string
  name: string
  /** What a class that works with it calls its textbook. */
  defaultTextbookName: string
  levels: readonly { id: string; levelIndex: number; label: string; units: readonly string[] }[]
}

export const TextbookPresets = defineCollection<TextbookPreset>('textbook-presets')
