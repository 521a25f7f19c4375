/*
 * Writes each textbook series twice: as a teaching template, and as a textbook preset under its
 * key in series.
 */
import type { DemoContent } from '../core/services'
import { TeachingTemplates, TextbookPresets } from '../teaching-materials/records'
import { series, templateOf } from './schools/textbooks'

const fill: DemoContent = ({ db }) => {
  for (const [presetId, each] of Object.entries(series)) {
    const { name, levels, ...template } = templateOf(each)
    db.collection(TeachingTemplates).insert({ name, levels, ...template })
    // Ids count from 1 and levelIndex from 0, so the first level is "level1" with index 0.
    db.collection(TextbookPresets).insert({
      presetId,
      name,
      defaultTextbookName: name,
      levels: levels.map((level, index) => ({
        id: `level${index + 1}`,
        levelIndex: index,
        label: level.name,
        units: level.units,
      })),
    })
  }
}

export default fill
