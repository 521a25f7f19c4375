/** The textbook that a class works with, as its editor and its page show it. */
import { firstText, isRecord, toFlag, toList, toRecord, toText } from '@/base/fields'
import { localText } from '@/locale/lookup'

export interface TextbookUnit {
  title: string
  /** Always empty: lessons are no longer kept. */
  lessons: never[]
}

export interface ClassTextbook {
  name: string
  units: TextbookUnit[]
  /** Whether the class has a textbook at all. */
  added: boolean
  showTextbook: boolean
}

export interface TextbookDisplay {
  name: string
  units: { title: string }[]
  /** The titles once more. */
  catalog: string[]
}

/** Titles without blank ones, and without the "Unit 0" that imported lists put before what is no unit. */
function normalizeTextbookUnitTitles(titles: unknown): string[] {
  return toList(titles)
    .map(title => toText(title).replace(/^(unit\s+0\s+)+/i, ''))
    .filter(Boolean)
}

/** Unit titles from before there were units: a typed catalogue, else the first line of each unit's text. */
function readOldTitles(textbook: unknown): string[] {
  const catalog = normalizeTextbookUnitTitles(firstText(textbook, 'catalogText', 'catalog').split(/[,，\r\n]/))
  if (catalog.length) return catalog
  const lines = firstText(textbook, 'unit1Text').split(/[\r\n]/)
  return normalizeTextbookUnitTitles(lines.map(line => line.replace(/[:：].*/, '')))
}

export function normalizeTextbook(raw: unknown): ClassTextbook {
  const stored = toRecord(raw)
  const name = toText(stored.name)
  const units = toList(stored.units)
  const oldTitles = units.length ? [] : readOldTitles(stored)
  const titles = [...normalizeTextbookUnitTitles(units.map(unit => (isRecord(unit) ? unit.title : unit))), ...oldTitles]
  const hasContent = titles.length > 0 || (!units.length && name !== '')
  return {
    name,
    units: titles.map(title => ({ title, lessons: [] })),
    added: oldTitles.length > 0 || (toFlag(stored.added) ?? hasContent),
    showTextbook: stored.showTextbook !== false,
  }
}

/** No textbook; whether one would be shown stays as it was. */
export function resetTextbookKeepVisibility(before: ClassTextbook | undefined): ClassTextbook {
  return normalizeTextbook({ showTextbook: before?.showTextbook, added: false })
}

export function buildTextbookDisplay({ name, units }: ClassTextbook): TextbookDisplay {
  return {
    name: name || localText(['课程课本', 'Textbook']),
    units: units.map(({ title }) => ({ title })),
    catalog: units.map(({ title }) => title),
  }
}

/** Takes the view of a class and the configuration that it was made from. */
export function shouldShowClassTextbook(
  classView: { key: string; showTextbook?: boolean; textbookAdded?: boolean } | undefined,
  config: { classes: Readonly<Record<string, { textbook: ClassTextbook }>> } | undefined,
): boolean {
  if (!classView || classView.showTextbook === false) return false
  const { showTextbook = true, added = false } = config?.classes[classView.key]?.textbook ?? {}
  return showTextbook && (classView.textbookAdded === true || added)
}
