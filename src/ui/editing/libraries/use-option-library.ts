import type { Ref } from 'vue'
import { t, type MessageKey } from '@/locale/lookup'
import type { BilingualOption } from '@/model/institution/options'
import { showToast } from '@/phone/layers/feedback'
import type { OptionChange } from '@/model/institution/options'
import { useAction } from '../../use-action'
import type { OptionDraft } from './library-kinds'

const WORDS = {
  Region: {
    added: 'instEdit.regionAdded',
    renamed: 'instEdit.regionUpdated',
    renameFailed: 'instEdit.regionNotUpdated',
  },
  HomeSloganTag: {
    added: 'instEdit.tagAdded',
    renamed: 'instEdit.tagUpdated',
    renameFailed: 'instEdit.tagNotUpdated',
  },
} satisfies Record<string, Record<string, MessageKey>>

interface OptionLibrary {
  options: Readonly<Ref<readonly BilingualOption[]>>
  /** Sends a change and brings the new `options`. False when the server answered nothing. */
  patch: (change: OptionChange) => Promise<boolean>
  /** What the edited record holds. It follows each change. */
  chosen: Ref<string[]>
  /** How it holds an option: by its key, unless told otherwise. */
  storedAs?: (option: BilingualOption) => string
  /** A new option is chosen at once, unless the record holds that many. */
  room: number
}

/** What staff do in a library of regions or slogan tags, for `v-bind` on its `OptionLibraryDialog`. */
export function useOptionLibrary(
  kind: keyof typeof WORDS,
  { options, patch, chosen, storedAs = ({ key }) => key, room }: OptionLibrary,
) {
  const words = WORDS[kind]
  const { act } = useAction()
  const run = (failed: MessageKey, work: () => Promise<unknown>) => act(work, { failed: t(failed) })
  // Where keys are no names, a record may hold either.
  const isStored = (text: string, option: BilingualOption) => [storedAs(option), option.key].includes(text)
  const tellDone = (done: MessageKey) => showToast(t(done), { icon: 'success' })

  return {
    add: ({ zh, en, dimension }: OptionDraft) =>
      run('instEdit.optionNotAdded', async () => {
        if (!(await patch({ action: `add${kind}`, label: zh, labelEn: en, dimension }))) return
        // The server may have filled in the missing language.
        const added = options.value.findLast(option => (zh ? option.zh === zh : option.en === en))
        const stored = added ? storedAs(added) : zh || en
        if (chosen.value.length < room && !chosen.value.includes(stored)) chosen.value = [...chosen.value, stored]
        tellDone(words.added)
      }),

    rename: (option: BilingualOption, { zh, en, dimension }: OptionDraft) =>
      run(words.renameFailed, async () => {
        const key = zh || en
        // After a save of which only the names got through, the dialog still holds the option as it was.
        const find = (wanted: string) => options.value.find(each => each.key === wanted)
        const present = find(option.key) ?? find(key) ?? option
        const isRenamed = key !== present.key || zh !== present.zh || en !== present.en
        const isRebound = dimension !== (present.dimension ?? '')
        if (isRenamed) {
          const renamed = chosen.value.map(each => (isStored(each, present) ? key : each))
          const names = kind === 'Region' ? { label: zh, labelEn: en } : { newLabel: zh, newLabelEn: en }
          if (!(await patch({ action: `rename${kind}`, oldLabel: present.key, ...names }))) return
          chosen.value = renamed
        }
        if (isRebound) await patch({ action: 'setHomeSloganTagDimension', label: key, dimension })
        if (isRenamed || isRebound) tellDone(words.renamed)
      }),

    onRemove: (option: BilingualOption) =>
      run('instEdit.optionNotRemoved', async () => {
        const others = chosen.value.filter(each => !isStored(each, option))
        if (await patch({ action: `remove${kind}`, label: option.key })) chosen.value = others
      }),

    onMove: ({ key }: BilingualOption, step: number) =>
      run('instEdit.optionNotMoved', () => patch({ action: `${step < 0 ? 'moveUp' : 'moveDown'}${kind}`, label: key })),
  }
}
