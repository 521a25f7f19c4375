/** The textbook series that an institution teaches with, each with up to ten levels and a cover for each. */
import { toList, toRecord, type LooseRecord } from '@/base/fields'
import { moveListEntry } from '@/base/lists'
import { coerceMediaValueOrEmpty, type MediaValue } from '@/base/media-ref'
import { clamp } from '@/base/numbers'
import { clipMaterialSeriesText, clipTeachingLevelName, clipTeachingMaterialNote } from '../text/text-limits'
import {
  createEditorKey,
  hasTeachingLevelContent,
  normalizeTeachingLevel,
  readTeachingLevel,
  teachingLevelPayload,
  type TeachingLevelFields,
  type TeachingLevelPayload,
  type TeachingMaterialLevel,
} from './material-levels'

export interface TeachingMaterial {
  /** Tells the materials apart in the editor; never saved. */
  _key?: string
  /** The name of the series. */
  text: string
  note: string
  /** The cover of each level, "" for none. */
  images: MediaValue[]
  levelCount: number
  levels: TeachingMaterialLevel[]
  /** Levels of the template that fills this material; they stand in where it has none of its own. Never saved. */
  _levelTemplate?: readonly TeachingLevelFields[]
}

/** A material on its way into this form: what is left out is still empty. */
export interface TeachingMaterialFields extends Partial<Omit<TeachingMaterial, 'levels'>> {
  levels?: readonly TeachingLevelFields[]
}

/** A description of a series that fills the materials of the same name. */
export interface TeachingMaterialTemplate {
  id: string
  name: string
  /** The name of the series, by which materials find their template. */
  text: string
  note: string
  /** The cover of each level, "" for none. */
  images: MediaValue[]
  levels: readonly TeachingLevelFields[]
}

/** As an institution's content keeps it. */
export interface TeachingMaterialPayload {
  text: string
  note?: string
  images: MediaValue[]
  levelCount: number
  levels: TeachingLevelPayload[]
}

export const MAX_TEACHING_MATERIALS = 8
export const MAX_MATERIAL_LEVELS = 10

/** By level. Materials of older versions have one cover, and a description in place of levels. */
export function coversOf(material: LooseRecord): MediaValue[] {
  const covers = Array.isArray(material.images) ? material.images : toList(material.image ? [material.image] : [])
  return covers.map(coerceMediaValueOrEmpty)
}

function levelsOf(material: LooseRecord): readonly unknown[] {
  if (Array.isArray(material.levels)) return material.levels
  const name = clipTeachingLevelName(material.description)
  return name ? [{ name }] : []
}

/** As a record keeps it, whatever version wrote it. */
export function readTeachingMaterial(value: unknown): TeachingMaterialPayload {
  const stored = toRecord(value)
  const note = clipTeachingMaterialNote(stored.note)
  const images = coversOf(stored)
  const levels = levelsOf(stored).map(readTeachingLevel)
  const levelCount = Math.max(images.length, levels.length)
  return { text: clipMaterialSeriesText(stored.text), ...(note && { note }), images, levelCount, levels }
}

/** The covers that there are. */
export function teachingMaterialImages({ images = [] }: TeachingMaterialFields): MediaValue[] {
  return images.filter(Boolean).slice(0, MAX_MATERIAL_LEVELS)
}

/** Covers and levels come out side by side, as many of each as the longer list has. */
export function normalizeTeachingMaterial(material: TeachingMaterialFields): TeachingMaterial {
  const { images: covers = [], levels = [], _levelTemplate: template = [], ...own } = material
  const levelCount = Math.max(covers.length, levels.length, template.length)
  return {
    ...own,
    text: clipMaterialSeriesText(own.text),
    note: clipTeachingMaterialNote(own.note),
    images: Array.from({ length: levelCount }, (_, index) => covers[index] ?? ''),
    levelCount,
    levels: Array.from({ length: Math.min(levelCount, MAX_MATERIAL_LEVELS) }, (_, index) => {
      const level = levels[index] ?? template[index]
      return normalizeTeachingLevel(level ?? {}, index, !level)
    }),
    ...(template.length > 0 && { _levelTemplate: template }),
  }
}

export function createBlankTeachingMaterial(): TeachingMaterial {
  return normalizeTeachingMaterial({ _key: createEditorKey('m', 6) })
}

/** The stored materials as the editor loads them. */
export function normalizeTeachingMaterialList(
  materials: readonly TeachingMaterialPayload[] = [],
  now = Date.now(),
): TeachingMaterial[] {
  return materials
    .slice(0, MAX_TEACHING_MATERIALS)
    .map((material, index) => ({ ...normalizeTeachingMaterial(material), _key: `m_${index}_${now}` }))
}

/** The materials as the editor saves them, without those that say nothing. */
export function teachingMaterialsPayload(materials: readonly TeachingMaterialFields[]): TeachingMaterialPayload[] {
  return materials
    .map(normalizeTeachingMaterial)
    .filter(hasTeachingMaterialContent)
    .slice(0, MAX_TEACHING_MATERIALS)
    .map(({ text, note, images, levels }) => ({
      text,
      ...(note && { note }),
      images,
      levelCount: images.length,
      levels: levels.map(teachingLevelPayload),
    }))
}

/** Moves a level together with its cover. */
export function moveTeachingMaterialLevel(
  material: TeachingMaterialFields,
  fromIndex: number,
  toIndex: number,
): TeachingMaterial {
  const before = normalizeTeachingMaterial(material)
  const last = Math.max(0, before.levelCount - 1)
  const [from, to] = [clamp(fromIndex, 0, last), clamp(toIndex, 0, last)]
  return { ...before, images: moveListEntry(before.images, from, to), levels: moveListEntry(before.levels, from, to) }
}

export function hasTeachingMaterialContent({
  text = '',
  note = '',
  images = [],
  levels = [],
}: TeachingMaterialFields): boolean {
  return Boolean(text.trim() || note.trim()) || images.some(Boolean) || levels.some(hasTeachingLevelContent)
}

export function hasTeachingMaterialEntries(materials: readonly TeachingMaterialFields[] = []): boolean {
  return materials.some(hasTeachingMaterialContent)
}

/** A light record leaves its materials out and says only that there are some. */
export function shouldShowTeachingMaterialsSection(
  showTeachingMaterials: boolean | undefined,
  materials: readonly TeachingMaterialFields[] | undefined,
  { hasTeachingMaterialsContent }: { hasTeachingMaterialsContent?: boolean } = {},
): boolean {
  return (
    showTeachingMaterials !== false && (hasTeachingMaterialEntries(materials) || hasTeachingMaterialsContent === true)
  )
}
