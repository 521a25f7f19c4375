import { computed, ref, shallowRef } from 'vue'
import { normalizeInstitutionAppOptions, type OptionChange } from '@/model/institution/options'
import {
  fetchInstitutionAppOptions,
  getCachedInstitutionAppOptions,
  patchInstitutionAppOptions,
} from '@/records/institutions/app-options'
import type { EditorCore } from '../core/editor-core'

export type AppOptions = ReturnType<typeof createAppOptions>

/** The regions and home tags that all schools choose from. */
export function createAppOptions({ form }: EditorCore) {
  const options = shallowRef(getCachedInstitutionAppOptions())
  const isFromServer = ref(false)

  return {
    regionOptions: computed(() => options.value.regionOptions),
    homeSloganTagOptions: computed(() => options.value.homeSloganTagOptions),
    /** Until then they are what this phone remembers, which may lack the newest. */
    isFromServer,

    async load(): Promise<void> {
      const cached = getCachedInstitutionAppOptions()
      const fetched = await fetchInstitutionAppOptions({ force: true })
      // A failed request gives the cached ones back, and the answer to a change is newer than this one.
      if (fetched === cached || isFromServer.value) return
      form.withoutCountingAsEdit(() => {
        options.value = fetched
        isFromServer.value = true
      })
    },

    /** Takes effect for all schools at once. False when the server answered nothing. */
    async patch(change: OptionChange): Promise<boolean> {
      const answer = await patchInstitutionAppOptions(change)
      if (!answer) return false
      options.value = normalizeInstitutionAppOptions(answer)
      isFromServer.value = true
      return true
    },
  }
}
