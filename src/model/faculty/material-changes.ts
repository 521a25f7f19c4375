/** What somebody has changed in a textbook series, for those who decide on it. */
import { toText } from '@/base/fields'
import type { MediaValue } from '@/base/media-ref'
import { localText } from '@/locale/lookup'
import { partChanges, type Part } from '../text/part-changes'
import { teachingLevelDisplayName, type TeachingLevelFields } from './material-levels'
import { levelKeys } from './template-changes'

interface Series {
  text?: string
  note?: string
  images?: readonly MediaValue[]
  levels?: readonly TeachingLevelFields[]
}

/**
 * Levels are paired by key, not by position. Both calls of levelsOf get the names of the earlier
 * version, because keys made from two different lists of names could not be compared. The result
 * lists the parts of the series first, then new and changed levels in the order of the later
 * version, then the removed ones.
 */
export function materialChanges(before: Series, after: Series): string[] {
  const names = (before.levels ?? []).map(teachingLevelDisplayName)
  const [old, fresh] = [levelsOf(before, names), levelsOf(after, names)]
  return [
    ...partChanges(seriesParts(before), seriesParts(after)),
    ...[...fresh].flatMap(([key, { name, parts }]) => {
      const was = old.get(key)
      if (!was) return localText([`新增 ${name}`, `New: ${name}`])
      // The prefix is the earlier name, so a level renamed from One to Two is listed as a change
      // of One.
      return partChanges(was.parts, parts).map(change => `${was.name} · ${change}`)
    }),
    ...[...old].flatMap(([key, { name }]) => (fresh.has(key) ? [] : localText([`删除 ${name}`, `Removed: ${name}`]))),
  ]
}

const seriesParts = ({ text, note }: Series): Part[] => [
  [localText(['教材名称', 'Name']), toText(text)],
  [localText(['教材说明', 'Description']), toText(note)],
]

/** By which level of the first version each one comes from. */
function levelsOf({ levels = [], images = [] }: Series, origins: readonly string[]) {
  const keys = levelKeys(levels, origins)
  return new Map(
    levels.map((level, index) => {
      const name = teachingLevelDisplayName(level, index)
      // Keys and levels line up by index. If two levels had the same key, the map would keep just
      // the later one.
      return [keys[index]!, { name, parts: levelParts(level, name, images[index]) }]
    }),
  )
}

/**
 * A cover held as an object becomes JSON, so that two objects with the same content give the same
 * text. A level beyond the end of the covers counts as having none.
 */
function levelParts(level: TeachingLevelFields, name: string, cover: MediaValue = ''): Part[] {
  return [
    [localText(['名称', 'Name']), name],
    [localText(['年龄', 'Ages']), toText(level.suggestedAge)],
    ['CEFR', toText(level.cefr)],
    [localText(['剑桥', 'Cambridge']), toText(level.cambridgeExam)],
    [localText(['国内', 'In China']), toText(level.domesticStage)],
    [localText(['单元', 'Units']), level.units ?? []],
    [localText(['封面', 'Cover']), typeof cover === 'string' ? cover : JSON.stringify(cover), 'file'],
  ]
}
