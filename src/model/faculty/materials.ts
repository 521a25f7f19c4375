/** The textbook series that an institution teaches with, each with up to ten levels and a cover for each. */
import { isRecord, toList, toRecord, toText, type LooseRecord } from '@/base/fields'
import { moveListEntry } from '@/base/lists'
import { coerceMediaValueOrEmpty, type MediaValue } from '@/base/media-ref'
import { clamp } from '@/base/numbers'
import { clipMaterialSeriesText, clipTeachingLevelName, clipTeachingMaterialNote } from '../text/text-limits'
import {
  createEditorKey,
  hasTeachingLevelContent,
  normalizeTeachingLevel,
  teachingLevelPayload,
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
  _levelTemplate?: readonly unknown[]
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
  /** As the server or the preset has them. */
  levels: readonly unknown[]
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

/** The covers that there are. */
export function teachingMaterialImages(material: unknown): MediaValue[] {
  return coversOf(toRecord(material)).filter(Boolean).slice(0, MAX_MATERIAL_LEVELS)
}

export function teachingMaterialLevelImage(material: unknown, index: number): MediaValue {
  return coversOf(toRecord(material))[index] ?? ''
}

export function deriveTeachingMaterialLevels(material: unknown): TeachingMaterialLevel[] {
  return levelsOf(toRecord(material)).map((level, index) => normalizeTeachingLevel(level, index))
}

/** Covers and levels come out side by side, as many of each as the longer list has. */
export function normalizeTeachingMaterial(material: unknown): TeachingMaterial {
  const { _levelTemplate, ...stored } = toRecord(material)
  const covers = coversOf(stored)
  const levels = levelsOf(stored)
  const template = toList(_levelTemplate)
  const levelCount = Math.max(covers.length, levels.length, template.length)
  return {
    ...stored,
    text: clipMaterialSeriesText(stored.text),
    note: clipTeachingMaterialNote(stored.note),
    images: Array.from({ length: levelCount }, (_, index) => covers[index] ?? ''),
    levelCount,
    levels: Array.from({ length: Math.min(levelCount, MAX_MATERIAL_LEVELS) }, (_, index) => {
      const level = levels[index] ?? template[index]
      return normalizeTeachingLevel(level, index, !level)
    }),
    ...(template.length > 0 && { _levelTemplate: template }),
  }
}

export function createBlankTeachingMaterial(): TeachingMaterial {
  return normalizeTeachingMaterial({ _key: createEditorKey('m', 6) })
}

/** The stored materials as the editor loads them. */
export function normalizeTeachingMaterialList(materials: unknown, now = Date.now()): TeachingMaterial[] {
  return toList(materials)
    .slice(0, MAX_TEACHING_MATERIALS)
    .map((material, index) => {
      const _key = toText(toRecord(material)._key) || `m_${index}_${now}`
      return { ...normalizeTeachingMaterial(material), _key }
    })
}

/** The materials as the editor saves them, without those that say nothing. */
export function teachingMaterialsPayload(materials: unknown): TeachingMaterialPayload[] {
  return toList(materials)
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
export function moveTeachingMaterialLevel(material: unknown, fromIndex: number, toIndex: number): TeachingMaterial {
  const before = normalizeTeachingMaterial(material)
  const last = Math.max(0, before.levelCount - 1)
  const [from, to] = [clamp(fromIndex, 0, last), clamp(toIndex, 0, last)]
  return { ...before, images: moveListEntry(before.images, from, to), levels: moveListEntry(before.levels, from, to) }
}

export function hasTeachingMaterialContent(material: unknown): boolean {
  const stored = toRecord(material)
  return (
    [stored.text, stored.note, stored.description].some(text => toText(text) !== '') ||
    coversOf(stored).some(Boolean) ||
    toList(stored.levels).some(hasTeachingLevelContent)
  )
}

export function hasTeachingMaterialEntries(materials: unknown): boolean {
  return toList(materials).some(material => isRecord(material) && hasTeachingMaterialContent(material))
}

/** A light record leaves its materials out and says only that there are some. */
export function shouldShowTeachingMaterialsSection(
  showTeachingMaterials: unknown,
  materials: unknown,
  { hasTeachingMaterialsContent }: { hasTeachingMaterialsContent?: unknown } = {},
): boolean {
  return (
    showTeachingMaterials !== false && (hasTeachingMaterialEntries(materials) || hasTeachingMaterialsContent === true)
  )
}
