/** A template between the server's form and the editor's. */
import { isSameValue } from '@/base/changes'
import { firstText, isRecord, toList, toNumber, toRecord, toText } from '@/base/fields'
import {
  coerceMediaValueOrEmpty,
  isLocalOrStaticPath,
  normalizeMediaValue,
  parseMediaRefOrKey,
  type MediaValue,
} from '@/base/media-ref'
import { readTeachingLevel, teachingLevelPayload } from '@/model/faculty/material-levels'
import { templateNameKey } from '@/model/faculty/material-templates'
import { normalizeTeachingMaterial, type TeachingMaterial } from '@/model/faculty/materials'
import type { OwnTemplateReview, TemplatePayload } from '@/model/faculty/template-answers'
import { layTemplateChangesOver } from '@/model/faculty/template-changes'

export interface TemplateEntry extends TeachingMaterial {
  /** "" until it has been saved once. */
  serverId: string
  /** As the server has it. What differs from that was edited here. */
  before?: TemplatePayload
  revision?: number
  /** Of the person's own submission, which is in the entry. */
  review?: OwnTemplateReview
}

export function buildEditableMaterial(template: unknown, index: number): TemplateEntry {
  const { id, note, levels, images, revision, review } = toRecord(template)
  const serverId = toText(id)
  const material = normalizeTeachingMaterial({
    text: firstText(template, 'text', 'name'),
    note: toText(note),
    levels: toList(levels).map(readTeachingLevel),
    images: toList(images).map(cover => parseMediaRefOrKey(cover) ?? coerceMediaValueOrEmpty(cover)),
  })
  return {
    ...material,
    serverId,
    _key: `tm_${serverId || index}_${Date.now()}`,
    before: buildPayload(material),
    revision: toNumber(revision) ?? undefined,
    review: isRecord(review) ? (review as unknown as OwnTemplateReview) : undefined,
  }
}

export const isEdited = (entry: TemplateEntry) => !entry.before || !isSameValue(buildPayload(entry), entry.before)

/** `newer` with what was edited in `own`. Keys stay, since a picked cover hangs on that of its level. */
export function withEditsOf(own: TemplateEntry, newer: TemplateEntry): TemplateEntry {
  const { text, note, levels } = own
  const edited = { text, note, levels, images: buildPayload(own).images }
  const merged = own.before && newer.before ? layTemplateChangesOver(newer.before, own.before, edited) : edited
  return { ...newer, ...normalizeTeachingMaterial(merged), _key: own._key }
}

/**
 * The server's list with the edits of the one on screen. An edited template that the server doesn't have any more stays as
 * a new one.
 */
export function withEdited(listed: readonly TemplateEntry[], shown: readonly TemplateEntry[]): TemplateEntry[] {
  const own = new Map(shown.map(entry => [counterpartOf(entry, listed), entry]))
  const left = shown.filter(entry => isEdited(entry) && !counterpartOf(entry, listed))
  return [
    ...listed.map(entry => (own.has(entry) ? withEditsOf(own.get(entry)!, entry) : entry)),
    ...left.map(entry => ({ ...entry, serverId: '', before: undefined, revision: undefined, review: undefined })),
  ]
}

/** A new template gets another id with its review. */
function counterpartOf({ serverId, before }: TemplateEntry, listed: readonly TemplateEntry[]) {
  const name = before && templateNameKey(before.text)
  return (
    listed.find(entry => serverId && entry.serverId === serverId) ??
    listed.find(entry => name && templateNameKey(entry.before?.text ?? '') === name)
  )
}

/** Null when there are none. */
export function readKeptEntries(stored: unknown): TemplateEntry[] | null {
  const entries = toList(stored).filter(isRecord)
  if (!entries.length) return null
  return entries.map(entry => ({
    ...(entry as unknown as TemplateEntry),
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
