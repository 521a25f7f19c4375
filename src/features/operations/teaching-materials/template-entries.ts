/** A template between the server's form and the editor's. */
import { firstText, isRecord, toList, toRecord, toText } from '@/base/fields'
import { isLocalOrStaticPath, normalizeMediaValue, parseMediaRefOrKey, type MediaValue } from '@/base/media-ref'
import { teachingLevelPayload } from '@/model/faculty/material-levels'
import { normalizeTeachingMaterial, type TeachingMaterial } from '@/model/faculty/materials'
import type { TemplatePayload } from '@/model/faculty/template-answers'

export interface TemplateEntry extends TeachingMaterial {
  /** "" until it has been saved once. */
  serverId: string
}

export function buildEditableMaterial(template: unknown, index: number): TemplateEntry {
  const { id, note, levels, images } = toRecord(template)
  const serverId = toText(id)
  const material = normalizeTeachingMaterial({
    text: firstText(template, 'text', 'name'),
    note: toText(note),
    levels: toList(levels),
    images: toList(images).map(cover => parseMediaRefOrKey(cover) ?? cover),
  })
  return { ...material, serverId, _key: `tm_${serverId || index}_${Date.now()}` }
}

/** Edited entries take the place of their templates; those that were never saved follow. */
export function withEdited(entries: readonly TemplateEntry[], edited: readonly TemplateEntry[]): TemplateEntry[] {
  return [
    ...entries.map(entry => (entry.serverId && edited.find(({ serverId }) => serverId === entry.serverId)) || entry),
    ...edited.filter(({ serverId }) => !serverId),
  ]
}

/** Null when there are none. */
export function readKeptEntries(stored: unknown): TemplateEntry[] | null {
  const entries = toList(stored).filter(isRecord)
  if (!entries.length) return null
  return entries.map(entry => ({
    ...normalizeTeachingMaterial(entry),
    serverId: toText(entry.serverId),
    _key: toText(entry._key),
  }))
}

function uploadedCoverOrEmpty(value: unknown): MediaValue {
  const cover = normalizeMediaValue(value) ?? ''
  return typeof cover === 'string' && isLocalOrStaticPath(cover) ? '' : cover
}

export function buildPayload({ text, note, levels, images }: TeachingMaterial): TemplatePayload {
  return {
    name: text,
    text,
    note,
    levels: levels.map(teachingLevelPayload),
    images: levels.map((_, index) => uploadedCoverOrEmpty(images[index])),
  }
}

/** Servers answer a save with the template as `item`, as `data.item`, by itself, or not at all. */
export function savedTemplateOf(answer: unknown): unknown {
  const { item, data, id, images, levels } = toRecord(answer)
  const wrapped = item ?? toRecord(data).item
  if (isRecord(wrapped) && wrapped.id) return wrapped
  return id && (Array.isArray(images) || Array.isArray(levels)) ? answer : null
}
