import { computed, shallowRef } from 'vue'
import { countCodePoints, firstCodePoints } from '@/base/text'
import { t } from '@/locale/lookup'
import type { HubAppOptions } from '@/model/hub/hub-answers'
import {
  MAX_HOME_TAGS,
  normalizeRegionOptions,
  regionName,
  type BilingualOption,
  type OptionChange,
} from '@/model/institution/options'
import { showToast } from '@/phone/layers/feedback'
import { fetchAdminHubAppOptions, patchHubAppOptions } from '@/records/hub/hub-options'
import type { BilingualText } from '@/ui/editing/bilingual-text'
import { HOME_TAG_LIBRARY, type OptionDraft } from '@/ui/editing/libraries/library-kinds'
import { useOptionLibrary } from '@/ui/editing/libraries/use-option-library'
import { useHubEditor } from '../editor-context'

const MAX_TAG_LENGTH = HOME_TAG_LIBRARY.limits.zh

/** What an item keeps of a slogan tag. */
export function normalizeHomeSloganTagLabel({ zh, en }: BilingualText): string {
  return firstCodePoints(zh, MAX_TAG_LENGTH) || en
}

/** The regions and slogan tags of the item's section. Changes go to the server at once, and the form follows them. */
export function useHubLibraries() {
  const { form, swimContent, change, changeContent } = useHubEditor()
  const { module } = form.value

  const libraries = shallowRef<HubAppOptions>()
  void fetchAdminHubAppOptions(module).then(loaded => (libraries.value = loaded))

  const regionOptions = computed(() => (libraries.value ? normalizeRegionOptions(libraries.value.regionOptions) : []))
  const tagOptions = computed(() => libraries.value?.homeSloganTagOptions ?? [])
  const chosenRegion = computed({
    get: () => (form.value.region ? [form.value.region] : []),
    set: ([region = '']) => change({ region }),
  })
  const chosenTags = computed({
    get: () => swimContent.value.homeSloganTags,
    set: homeSloganTags => changeContent({ homeSloganTags }),
  })

  async function patch(request: OptionChange): Promise<boolean> {
    libraries.value = await patchHubAppOptions({ module, ...request })
    return true
  }

  const regions = useOptionLibrary('Region', {
    options: regionOptions,
    patch,
    chosen: chosenRegion,
    storedAs: regionName,
    room: 0,
  })
  const library = useOptionLibrary('HomeSloganTag', {
    options: tagOptions,
    patch,
    chosen: chosenTags,
    storedAs: normalizeHomeSloganTagLabel,
    room: MAX_HOME_TAGS,
  })
  const tags = {
    ...library,
    async rename(option: BilingualOption, names: OptionDraft): Promise<boolean> {
      // Swapping the two names can make it too long.
      if (countCodePoints(names.zh) <= MAX_TAG_LENGTH) return library.rename(option, names)
      showToast(t('hubEdit.tagTooLong', { maxTagLength: MAX_TAG_LENGTH }))
      return false
    },
  }

  /** `regions` and `tags` are what `v-bind` gives their `OptionLibraryDialog`. */
  return { regionOptions, tagOptions, chosenTags, regions, tags }
}
