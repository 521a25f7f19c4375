import { computed, shallowRef } from 'vue'
import { inOrderOf } from '@/base/lists'
import type { InstitutionRecord } from '@/model/institution/institution'
import { MAX_HOME_TAGS } from '@/model/institution/options'
import type { EditorCore } from '../core/editor-core'
import type { StoredVersions } from '../core/editor-store'
import type { AppOptions } from './app-options'

/** An administrator chooses the tags, a school orders those that it was given, a supervisor leaves them as published. */
export function createHomeTags(core: EditorCore, { homeSloganTagOptions, isFromServer }: AppOptions) {
  const { isAdminMode, isFullAdminMode, isSupervisorStaff } = core
  const wished = shallowRef<string[]>([])
  const published = shallowRef<string[]>([])
  const assigned = shallowRef<string[]>([])

  function stillInLibrary(tags: readonly string[]): string[] {
    const keys = isFromServer.value ? homeSloganTagOptions.value.map(({ key }) => key) : []
    return tags.filter(tag => keys.length === 0 || keys.includes(tag)).slice(0, MAX_HOME_TAGS)
  }

  const chosen = computed({
    get: () => (isFullAdminMode ? stillInLibrary(wished.value) : inOrderOf(wished.value, assigned.value, tag => tag)),
    set: tags => (wished.value = tags),
  })

  return {
    chosen,
    saved: computed(() => (isSupervisorStaff ? stillInLibrary(published.value) : chosen.value)),
    load(content: InstitutionRecord, versions: StoredVersions): void {
      wished.value = content.homeSloganTags ?? []
      published.value = versions.published?.homeSloganTags ?? []
      const given = published.value.length > 0 ? published.value : (versions.draft?.homeSloganTags ?? [])
      assigned.value = isAdminMode ? [] : [...new Set(given)].slice(0, MAX_HOME_TAGS)
    },
  }
}
