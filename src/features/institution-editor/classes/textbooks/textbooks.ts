import { computed, shallowRef } from 'vue'
import { joinApiUrl } from '@/api/base-url'
import { isSuccess, REQUEST_TIMEOUT_MS } from '@/api/request'
import { firstText, toRecord } from '@/base/fields'
import { resetTextbookKeepVisibility, type ClassTextbook } from '@/model/classes/class-textbook'
import { mergeTeachingMaterialTemplates } from '@/model/faculty/material-templates'
import { sendRequest } from '@/phone/network/http'
import { fetchTeachingMaterialTemplates } from '@/records/institutions/template-library'
import type { MaterialsStore } from '../../materials/materials-store'
import { buildClassTextbook, buildTextbookPresetCatalog } from './textbook-presets'

/** Never rejects. Anybody may read them, so no token goes along. */
async function fetchServerTextbookPresets(): Promise<unknown> {
  const request = { url: joinApiUrl('/textbook-presets'), timeout: REQUEST_TIMEOUT_MS }
  const answer = await sendRequest(request).catch(() => null)
  return answer && isSuccess(answer.statusCode) ? toRecord(answer.data).list : []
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

    /** No name is no textbook. */
    textbookNamed(name: string, before?: ClassTextbook): ClassTextbook {
      return name ? buildClassTextbook(name, teachingMaterialsList.value) : resetTextbookKeepVisibility(before)
    },
  }
}
