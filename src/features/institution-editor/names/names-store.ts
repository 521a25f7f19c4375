import { ref } from 'vue'
import { t } from '@/locale/lookup'
import type { InstitutionRecord } from '@/model/institution/institution'
import type { BilingualText } from '@/ui/editing/bilingual-text'
import type { EditorCore } from '../core/editor-core'
import type { EditorStore } from '../core/editor-store'

export type NamesStore = ReturnType<typeof createNamesStore>

/** The name and the slogan of the school. The language that somebody may not edit is saved as it was. */
export function createNamesStore({ editable, isFilled, isFullAdminMode, homeLocaleEditLang }: EditorCore) {
  const name = ref<BilingualText>({ zh: '', en: '' })
  const slogan = ref<BilingualText>({ zh: '', en: '' })

  const store = {
    load(content: InstitutionRecord) {
      name.value = { zh: content.nameZh ?? '', en: content.name ?? '' }
      slogan.value = { zh: content.homeSlogan ?? '', en: content.homeSloganEn ?? '' }
    },
    content: () => ({
      nameZh: name.value.zh,
      name: name.value.en,
      homeSlogan: slogan.value.zh.trim(),
      homeSloganEn: slogan.value.en.trim(),
    }),
    isEmpty: { name: () => !isFilled(name.value), slogan: () => !isFilled(slogan.value) },
  } satisfies EditorStore

  /** "" when the school has the name that it needs to be sent in. */
  function missingNameToast(): string {
    if (isFilled(name.value)) return ''
    if (isFullAdminMode) return t('instEdit.nameRequiredZhOrEn')
    return t(homeLocaleEditLang.value === 'en' ? 'instEdit.nameRequiredEn' : 'instEdit.nameRequiredZh')
  }

  return {
    ...store,
    name: editable('edit-anchor-home', name),
    slogan: editable('edit-anchor-home', slogan),
    missingNameToast,
  }
}
