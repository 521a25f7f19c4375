/** Several people change the description of one textbook series. */
import { layChangesOver } from '@/base/changes'
import { teachingLevelDisplayName, teachingLevelPayload } from './material-levels'
import type { TemplatePayload } from './template-answers'

type Series = Pick<TemplatePayload, 'text' | 'note' | 'images' | 'levels'>

/** `newer` with what `own` has changed in `before`. A level goes with its cover, also one that was renamed or moved. */
export function layTemplateChangesOver(newer: Series, before: Series, own: Series): TemplatePayload {
  const origins = before.levels.map(teachingLevelDisplayName)
  const keyed = ({ text, note, images, levels }: Series) => {
    const keys = levelKeys(levels, origins)
    return {
      text,
      note,
      levels: levels.map((level, index) => ({ key: keys[index], level, cover: images[index] ?? '' })),
    }
  }
  const { text, note, levels } = layChangesOver(keyed(newer), keyed(before), keyed(own))
  return {
    name: text,
    text,
    note,
    images: levels.map(({ cover }) => cover),
    levels: levels.map(({ level }) => level),
  }
}

/** Which level of the original each one comes from: that of its name, else the one in its place. */
export function levelKeys(levels: Series['levels'], origins: readonly string[]): string[] {
  const names = levels.map(teachingLevelDisplayName)
  const taken = new Set<number>()
  const take = (origin: number) => !!origins[origin] && !taken.has(origin) && !!taken.add(origin)
  const byName = names.map(name => origins.findIndex((origin, at) => origin === name && take(at)))
  return levels.map((level, index) => {
    if (byName[index]! >= 0) return `origin ${byName[index]}`
    // A new level that two people have added alike is one.
    return take(index) ? `origin ${index}` : `new ${JSON.stringify(teachingLevelPayload(level, index))}`
  })
}
