/** The series that a class can name as its textbook. */
import { firstText, toList, toRecord, toText } from '@/base/fields'
import { normalizeTextbook, type ClassTextbook } from '@/model/classes/class-textbook'
import { normalizeMaterialUnitTitles } from '@/model/faculty/material-levels'
import type { TeachingMaterial, TeachingMaterialTemplate } from '@/model/faculty/materials'
import type { TextbookPreset } from '@/model/faculty/template-answers'
import { clipMaterialSeriesText } from '@/model/text/text-limits'

const BUILTIN_TEXTBOOK_PRESETS: readonly TextbookPreset[] = [
  { id: 'cambridge_power_up', name: 'Cambridge Power Up', defaultTextbookName: 'Power Up' },
  { id: 'big_english_2nd', name: 'Big English 2nd Edition', defaultTextbookName: 'Big English' },
]

const textbookPresetDedupeKey = (preset: TextbookPreset) =>
  firstText(preset, 'defaultTextbookName', 'name').toLowerCase()

/** A preset of the server takes the place of the built-in one with its id. */
function mergeTextbookPresetsById(serverList: unknown): TextbookPreset[] {
  const fromServer = toList(serverList)
    .map(toRecord)
    .map(({ id, name, defaultTextbookName }) => ({
      id: toText(id),
      name: toText(name),
      defaultTextbookName: toText(defaultTextbookName),
    }))
  const presets = [...BUILTIN_TEXTBOOK_PRESETS, ...fromServer].filter(preset => preset.id)
  return [...new Map(presets.map(preset => [preset.id, preset])).values()]
}

/** The app's and the server's presets, then the templates whose names are not among them yet. */
export function buildTextbookPresetCatalog(
  serverList: unknown,
  templates: readonly TeachingMaterialTemplate[],
): TextbookPreset[] {
  const catalog = mergeTextbookPresetsById(serverList)
  const taken = new Set(catalog.map(textbookPresetDedupeKey))
  for (const template of templates) {
    const name = firstText(template, 'text', 'name')
    const preset = { id: `tmpicker_${toText(template.id) || name}`, name, defaultTextbookName: name }
    if (!name || taken.has(textbookPresetDedupeKey(preset))) continue
    taken.add(textbookPresetDedupeKey(preset))
    catalog.push(preset)
  }
  return catalog
}

/** Its units are those of the school's own material of that name, never those of a preset. */
export function buildClassTextbook(name: string, materials: readonly TeachingMaterial[]): ClassTextbook {
  const material = materials.find(({ text }) => clipMaterialSeriesText(text) === clipMaterialSeriesText(name))
  const titles = toList(material?.levels).flatMap(level => normalizeMaterialUnitTitles(level.units))
  return normalizeTextbook({ name, added: true, showTextbook: true, units: [...new Set(titles)] })
}
