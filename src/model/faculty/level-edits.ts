/** What the level editor does to a textbook series. Fields that a host keeps on the material stay. */
import type { MediaValue } from '@/base/media-ref'
import {
  formatCefrRange,
  formatSuggestedAgeRange,
  parseCefrRange,
  parseSuggestedAgeRange,
  type TeachingMaterialLevel,
} from './material-levels'
import { MAX_MATERIAL_LEVELS, normalizeTeachingMaterial, type TeachingMaterial } from './materials'

type RangeEnd = 'min' | 'max'

/** No age clears the whole range. The other end gives way where the two would cross. */
export function applySuggestedAgeRangePick(text: string, end: RangeEnd, pickedAge: string): string {
  if (!pickedAge) return ''
  const age = Number(pickedAge)
  const { min, max } = parseSuggestedAgeRange(text) ?? { min: age, max: age }
  return formatSuggestedAgeRange(age, end === 'min' ? Math.max(age, max) : Math.min(age, min))
}

/** The two ends are independent: each can be empty, and they may cross. */
export function applyCefrRangePick(text: string, end: RangeEnd, pickedLevel: string): string {
  const { min, max } = parseCefrRange(text)
  return end === 'min' ? formatCefrRange(pickedLevel, max) : formatCefrRange(min, pickedLevel)
}

export function changeLevel(
  material: TeachingMaterial,
  index: number,
  fields: Partial<TeachingMaterialLevel>,
): TeachingMaterial {
  return { ...material, levels: material.levels.map((level, at) => (at === index ? { ...level, ...fields } : level)) }
}

/** Each cover becomes a new level, also where earlier levels have none. */
export function appendLevels(material: TeachingMaterial, covers: readonly MediaValue[]): TeachingMaterial {
  const images = [...material.images, ...covers].slice(0, MAX_MATERIAL_LEVELS)
  return normalizeTeachingMaterial({ ...material, images })
}

export function removeLevel(material: TeachingMaterial, index: number): TeachingMaterial {
  const without = <T>(list: readonly T[] = []) => list.filter((_, at) => at !== index)
  return normalizeTeachingMaterial({
    ...material,
    images: without(material.images),
    levels: without(material.levels),
    // Otherwise the template would fill the last place again.
    _levelTemplate: without(material._levelTemplate),
  })
}
