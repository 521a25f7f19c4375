import { computed, shallowRef } from 'vue'
import { readPublicRecord } from '@/api/request'
import { firstText } from '@/base/fields'
import { resetTextbookKeepVisibility, type ClassTextbook } from '@/model/classes/class-textbook'
import { listTextbookPresets } from '@/model/faculty/calls'
import { mergeTeachingMaterialTemplates } from '@/model/faculty/material-templates'
import { fetchTeachingMaterialTemplates } from '@/records/institutions/template-library'
import type { MaterialsStore } from '../../materials/materials-store'
import { buildClassTextbook, buildTextbookPresetCatalog } from './textbook-presets'

async function fetchServerTextbookPresets(): Promise<unknown> {
  return (await readPublicRecord(listTextbookPresets.path))?.list
}

/** The textbooks that the pickers of an editor offer. */
export function createTextbooks({ teachingMaterialsList }: MaterialsStore) {
  const fetched = shallowRef<[presets: unknown, templates: unknown]>([[], []])

  return {
    /** Follows the school's own materials as they are edited. */
    textbookNames: computed(() => {
      const [presets, templates] = fetched.value
      const catalog = buildTextbookPresetCatalog(
        presets,
        mergeTeachingMaterialTemplates(templates, teachingMaterialsList.value),
      )
      return catalog.map(preset => firstText(preset, 'defaultTextbookName', 'name', 'id'))
    }),

    async loadTextbookPresets(): Promise<void> {
      fetched.value = await Promise.all([fetchServerTextbookPresets(), fetchTeachingMaterialTemplates()])
    },

    /**
     * No name is no textbook. The same one keeps its units, which can be those of the class's level alone; without any, it
     * gets those that the material of its name has by now.
     */
    textbookNamed(name: string, before?: ClassTextbook): ClassTextbook {
      const textbook = name
        ? buildClassTextbook(name, teachingMaterialsList.value)
        : resetTextbookKeepVisibility(before)
      if (!before?.added || before.name !== name) return textbook
      return before.units.length > 0 ? before : { ...before, units: textbook.units }
    },
  }
}
