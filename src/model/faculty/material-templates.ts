/** Descriptions of textbook series that many institutions use. They fill an institution's materials by name. */
import { firstText, toList, toRecord, toText } from '@/base/fields'
import type { MediaValue } from '@/base/media-ref'
import { clipMaterialSeriesText, clipTeachingMaterialNote } from '../text/text-limits'
import {
  hasTeachingLevelContent,
  hasTeachingLevelDetails,
  readTeachingLevel,
  teachingLevelDisplayName,
  teachingLevelPayload,
  type TeachingLevelPayload,
  type TeachingMaterialLevel,
} from './material-levels'
import { TEACHING_MATERIAL_TEMPLATE_PRESETS } from './material-presets'
import {
  coversOf,
  hasTeachingMaterialContent,
  MAX_TEACHING_MATERIALS,
  normalizeTeachingMaterial,
  type TeachingMaterial,
  type TeachingMaterialFields,
  type TeachingMaterialTemplate,
} from './materials'

/** A level with its cover on an institution's page. */
export interface MaterialLevelSlide extends Omit<TeachingLevelPayload, 'name' | 'units'> {
  image: MediaValue
  levelName: string
}

export interface TeachingMaterialView {
  /** Its position on the page. */
  idx: number
  text: string
  note: string
  images: MediaValue[]
  slides: MaterialLevelSlide[]
  displayImage: MediaValue
}

/** "tm_big_english_2nd_l1" */
export function buildTeachingMaterialTemplateId(name: string, now = Date.now()): string {
  const slug = name
    .trim()
    .toLowerCase()
    .replace(/\s+/g, '_')
    .replace(/[^a-z0-9_\u4E00-\u9FFF-]/g, '')
    .replace(/_+/g, '_')
    .replace(/^_|_$/g, '')
  return `tm_${slug.slice(0, 24) || `mat_${now.toString(36).slice(-6)}`}`
}

/** Two names of the same series have the same key. */
export function templateNameKey(text: string): string {
  return text.trim().toLowerCase().replace(/\s+/g, ' ')
}

function toTemplate(stored: unknown): TeachingMaterialTemplate | null {
  const { id, name, note, levels } = toRecord(stored)
  const text = clipMaterialSeriesText(firstText(stored, 'text', 'name')).trim()
  const covers = coversOf(toRecord(stored))
  if (!text || (toList(levels).length === 0 && !covers.some(Boolean))) return null
  return {
    id: toText(id) || buildTeachingMaterialTemplateId(text),
    name: toText(name) || text,
    text,
    note: clipTeachingMaterialNote(note),
    images: covers,
    levels: toList(levels).map(readTeachingLevel),
  }
}

/** The server's templates, then what the institution's own materials have to offer; one for each series. */
export function mergeTeachingMaterialTemplates(
  serverTemplates: unknown = [],
  institutionMaterials: readonly TeachingMaterialFields[] = [],
): TeachingMaterialTemplate[] {
  const own = institutionMaterials
    .map(normalizeTeachingMaterial)
    .filter(({ images, levels }) => images.some(Boolean) || levels.some(hasTeachingLevelContent))
    .map(({ text, note, images, levels }) => ({ text, note, images, levels: levels.map(teachingLevelPayload) }))
  const templates = new Map<string, TeachingMaterialTemplate>()
  const ids = new Set<string>()
  for (const stored of [...toList(serverTemplates), ...own]) {
    const template = toTemplate(stored)
    const key = templateNameKey(template?.text ?? '')
    if (!template || templates.has(key)) continue
    const id = unusedId(template.id, ids)
    templates.set(key, { ...template, id })
    ids.add(id)
  }
  return [...templates.values()]
}

/** Ids made of long names may be the same for several books of a series. */
function unusedId(id: string, used: ReadonlySet<string>): string {
  let unused = id
  for (let number = 2; used.has(unused); number++) unused = `${id}_${number}`
  return unused
}

/**
 * While no level of the material says more than its name, those of the template fill in, with their covers. Afterwards only
 * the covers follow the template, each to the level of its name: the school may have moved or removed some.
 */
export function mergeMaterialWithTemplate(
  material: TeachingMaterialFields,
  templates: readonly TeachingMaterialTemplate[] = [],
): TeachingMaterial {
  const own = normalizeTeachingMaterial(material)
  const key = templateNameKey(own.text)
  const template =
    key && [...templates, ...TEACHING_MATERIAL_TEMPLATE_PRESETS].find(({ text }) => templateNameKey(text) === key)
  if (!template) return own
  const { images: covers, levels } = template
  if (own.levels.some(hasTeachingLevelDetails)) {
    const names = covers.map((_, index) => teachingLevelDisplayName(levels[index], index))
    const coverOf = (level: TeachingMaterialLevel, index: number) =>
      covers[names.indexOf(teachingLevelDisplayName(level, index))] || (own.images[index] ?? '')
    return normalizeTeachingMaterial({ ...own, images: own.levels.map(coverOf) })
  }
  const length = covers.some(Boolean) ? Math.max(covers.length, levels.length, own.levelCount) : own.levelCount
  const images = Array.from({ length }, (_, index) => covers[index] || (own.images[index] ?? ''))
  return normalizeTeachingMaterial({ ...own, images, ...(levels.length > 0 && { levels, _levelTemplate: levels }) })
}

export function applyTemplatesToTeachingMaterials(
  materials: readonly TeachingMaterialFields[],
  templates: readonly TeachingMaterialTemplate[] = [],
): TeachingMaterial[] {
  return materials.map(material => mergeMaterialWithTemplate(material, templates))
}

/** What an institution's page shows: each series with a slide for every level that has a cover. */
export function buildTeachingMaterialsForDisplay(
  materials: readonly TeachingMaterialFields[] = [],
  templates: readonly TeachingMaterialTemplate[] = [],
): TeachingMaterialView[] {
  return applyTemplatesToTeachingMaterials(materials.slice(0, MAX_TEACHING_MATERIALS), templates)
    .filter(hasTeachingMaterialContent)
    .map(({ text, note, images, levels }, idx) => {
      const slides = images.flatMap((image, index) => (image ? [levelSlide(image, levels[index], index)] : []))
      return { idx, text, note: note.trim(), images, slides, displayImage: slides[0]?.image ?? '' }
    })
}

function levelSlide(image: MediaValue, level: TeachingMaterialLevel | undefined, index: number): MaterialLevelSlide {
  const { suggestedAge = '', cefr = '', cambridgeExam = '', domesticStage = '' } = level ?? {}
  return { image, levelName: teachingLevelDisplayName(level, index), suggestedAge, cefr, cambridgeExam, domesticStage }
}
