import { computed, shallowRef } from 'vue'
import { countCodePoints, firstCodePoints } from '@/base/text'
import type { MessagePair } from '@/locale/family'
import { localText, t } from '@/locale/lookup'
import {
  listRegionOptionLabels,
  MAX_HOME_TAGS,
  normalizeRegionOptions,
  type BilingualOption,
} from '@/model/institution/options'
import { showToast } from '@/phone/layers/feedback'
import { fetchAdminHubAppOptions, patchHubAppOptions, type HubAppOptions } from '@/records/hub/hub-options'
import type { OptionChange } from '@/records/institutions/app-options'
import type { BilingualText } from '@/ui/editing/bilingual-text'
import { ADD_FAILED, HOME_TAG_LIBRARY, MOVE_FAILED, REMOVE_FAILED } from '@/ui/editing/libraries/library-kinds'
import { useAction } from '@/ui/use-action'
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
  const { act } = useAction()

  const libraries = shallowRef<HubAppOptions>()
  void fetchAdminHubAppOptions(module).then(loaded => (libraries.value = loaded))

  const regionOptions = computed(() => (libraries.value ? normalizeRegionOptions(libraries.value.regionOptions) : []))
  const tagOptions = computed(() => libraries.value?.homeSloganTagOptions ?? [])
  const chosenTags = computed({
    get: () => swimContent.value.homeSloganTags,
    set: homeSloganTags => changeContent({ homeSloganTags }),
  })

  function send(request: OptionChange, failed: MessagePair, done?: MessagePair): Promise<boolean> {
    return act(
      async () => {
        libraries.value = await patchHubAppOptions({ module, ...request })
        if (done) showToast(localText(done), { icon: 'success' })
      },
      { failed: localText(failed) },
    )
  }

  const regions = {
    add: ({ zh, en }: BilingualText) =>
      send({ action: 'addRegion', label: zh, labelEn: en }, ADD_FAILED, ['已添加区域', 'Region added']),

    async rename({ key }: BilingualOption, { zh, en }: BilingualText): Promise<boolean> {
      const request = { action: 'renameRegion', oldLabel: key, label: zh, labelEn: en } as const
      const isDone = await send(request, ['更新失败', 'Update failed'], ['已更新区域', 'Region updated'])
      if (isDone && form.value.region === key) change({ region: zh || en })
      return isDone
    },

    async onRemove({ key }: BilingualOption): Promise<void> {
      if (!(await send({ action: 'removeRegion', label: key }, REMOVE_FAILED))) return
      if (!listRegionOptionLabels(regionOptions.value).includes(form.value.region)) change({ region: '' })
    },

    onMove: ({ key }: BilingualOption, step: number) =>
      send({ action: step < 0 ? 'moveUpRegion' : 'moveDownRegion', label: key }, MOVE_FAILED),
  }

  const tags = {
    async add(names: BilingualText): Promise<boolean> {
      const request = { action: 'addHomeSloganTag', label: names.zh, labelEn: names.en } as const
      if (!(await send(request, ADD_FAILED, ['已添加标签', 'Tag added']))) return false
      chosenTags.value = [...new Set([...chosenTags.value, normalizeHomeSloganTagLabel(names)])].slice(0, MAX_HOME_TAGS)
      return true
    },

    async rename(option: BilingualOption, names: BilingualText): Promise<boolean> {
      const { zh, en } = names
      if (zh === option.zh && en === option.en) return true
      // Swapping the two names can make it too long.
      if (countCodePoints(zh) > MAX_TAG_LENGTH) {
        showToast(t('hubEdit.chineseTagHasUp', { maxTagLength: MAX_TAG_LENGTH }))
        return false
      }
      const request = { action: 'renameHomeSloganTag', oldLabel: option.key, newLabel: zh, newLabelEn: en } as const
      if (!(await send(request, ['修改失败', 'Update failed'], ['已修改标签', 'Tag updated']))) return false
      chosenTags.value = chosenTags.value.map(tag => (tag === option.key ? normalizeHomeSloganTagLabel(names) : tag))
      return true
    },

    async onRemove({ key }: BilingualOption): Promise<void> {
      if (!(await send({ action: 'removeHomeSloganTag', label: key }, REMOVE_FAILED))) return
      chosenTags.value = chosenTags.value.filter(tag => tag !== key)
    },

    onMove: ({ key }: BilingualOption, step: number) =>
      send({ action: step < 0 ? 'moveUpHomeSloganTag' : 'moveDownHomeSloganTag', label: key }, MOVE_FAILED),
  }

  /** `regions` and `tags` are what `v-bind` gives their `OptionLibraryDialog`. */
  return { regionOptions, tagOptions, chosenTags, regions, tags }
}
