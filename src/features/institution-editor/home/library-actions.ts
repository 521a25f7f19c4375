/** What an administrator does in the two libraries, for `v-bind` on their dialogs. The school's choice follows. */
import type { Ref } from 'vue'
import type { MessagePair } from '@/locale/family'
import { localText, t } from '@/locale/lookup'
import { MAX_HOME_TAGS, type BilingualOption } from '@/model/institution/options'
import { showToast, whileLoading } from '@/phone/layers/feedback'
import type { InstitutionOptionChange } from '@/records/institutions/app-options'
import { ADD_FAILED, MOVE_FAILED, REMOVE_FAILED, type OptionDraft } from '@/ui/editing/libraries/library-kinds'
import { useAction } from '@/ui/use-action'
import type { HomeStore } from './home-store'

const tellDone = (text: MessagePair) => showToast(localText(text), { icon: 'success' })

function useLibrary({ appOptions }: HomeStore, options: Readonly<Ref<BilingualOption[]>>) {
  const { act } = useAction()
  return {
    run: (failed: MessagePair, work: () => Promise<unknown>) => act(work, { failed: localText(failed) }),

    /** Gives the key of the new option, or "" when the server answered nothing. */
    async addOption(change: InstitutionOptionChange & { label: string; labelEn: string }): Promise<string> {
      const { label, labelEn } = change
      const before = options.value.map(({ key }) => key)
      const send = () => appOptions.patch(change)
      // The server may fill in the missing language.
      const isAdded = await (label && labelEn ? send() : whileLoading(t('instEdit.translating'), send))
      if (!isAdded) return ''
      return options.value.find(({ key }) => !before.includes(key))?.key ?? (label || labelEn)
    },
  }
}

export function useRegionLibrary(home: HomeStore) {
  const { region } = home
  const { regionOptions, patch } = home.appOptions
  const { run, addOption } = useLibrary(home, regionOptions)

  return {
    add: ({ zh, en }: OptionDraft) =>
      run(ADD_FAILED, async () => {
        const key = await addOption({ action: 'addRegion', label: zh, labelEn: en })
        if (!key) return
        region.value ||= key
        tellDone(['已添加区域', 'Region added'])
      }),

    rename: ({ key }: BilingualOption, { zh, en }: OptionDraft) =>
      run(['更新失败', 'Update failed'], async () => {
        const before = region.value
        if (!(await patch({ action: 'renameRegion', oldLabel: key, label: zh, labelEn: en }))) return
        region.value = before === key ? zh || en : before
        tellDone(['已更新区域', 'Region updated'])
      }),

    onRemove: ({ key }: BilingualOption) =>
      run(REMOVE_FAILED, async () => {
        const before = region.value
        if (!(await patch({ action: 'removeRegion', label: key }))) return
        // It has to be chosen anew: the school lies in no other region than before.
        region.value = before === key ? '' : before
      }),

    onMove: ({ key }: BilingualOption, step: number) =>
      run(MOVE_FAILED, () => patch({ action: step < 0 ? 'moveUpRegion' : 'moveDownRegion', label: key })),
  }
}

export function useHomeTagLibrary(home: HomeStore) {
  const { homeSloganTags: chosen } = home
  const { homeSloganTagOptions, patch } = home.appOptions
  const { run, addOption } = useLibrary(home, homeSloganTagOptions)

  return {
    add: ({ zh, en, dimension }: OptionDraft) =>
      run(ADD_FAILED, async () => {
        const key = await addOption({ action: 'addHomeSloganTag', label: zh, labelEn: en, dimension })
        if (!key) return
        if (!chosen.value.includes(key)) chosen.value = [...chosen.value, key].slice(0, MAX_HOME_TAGS)
        tellDone(['已添加标签', 'Tag added'])
      }),

    rename: (option: BilingualOption, { zh, en, dimension }: OptionDraft) =>
      run(['修改失败', 'Update failed'], async () => {
        const key = zh || en
        // After a save of which only the names got through, the dialog still holds the tag as it was.
        const findTag = (wanted: string) => homeSloganTagOptions.value.find(tag => tag.key === wanted)
        const tag = findTag(option.key) ?? findTag(key) ?? option
        const isRenamed = key !== tag.key || zh !== tag.zh || en !== tag.en
        const isRebound = dimension !== (tag.dimension ?? '')
        if (isRenamed) {
          const renamed = chosen.value.map(each => (each === tag.key ? key : each))
          if (!(await patch({ action: 'renameHomeSloganTag', oldLabel: tag.key, newLabel: zh, newLabelEn: en }))) return
          chosen.value = renamed
        }
        if (isRebound) await patch({ action: 'setHomeSloganTagDimension', label: key, dimension })
        if (isRenamed || isRebound) tellDone(['已修改标签', 'Tag updated'])
      }),

    onRemove: ({ key }: BilingualOption) =>
      run(REMOVE_FAILED, async () => {
        if (!(await patch({ action: 'removeHomeSloganTag', label: key }))) return
        chosen.value = chosen.value.filter(tag => tag !== key)
      }),

    onMove: ({ key }: BilingualOption, step: number) =>
      run(MOVE_FAILED, () => patch({ action: step < 0 ? 'moveUpHomeSloganTag' : 'moveDownHomeSloganTag', label: key })),
  }
}
