import { shallowRef } from 'vue'
import { inOrderOf, moveListEntry } from '@/base/lists'
import { t } from '@/locale/lookup'
import {
  customCertItemKey,
  splitCertTagSelection,
  splitCustomCertTags,
  type CertTag,
} from '@/model/institution/certificates'
import type { InstitutionRecord } from '@/model/institution/institution'
import type { BilingualOption } from '@/model/institution/options'
import { showToast } from '@/phone/layers/feedback'
import type { BilingualText } from '@/ui/editing/bilingual-text'
import type { EditorCore } from '../core/editor-core'
import type { EditorStore, StoredVersions } from '../core/editor-store'

/**
 * An administrator keeps the school's own library of certificates and chooses from it. The school orders those that it
 * was given, and a supervisor leaves them as published.
 */
export function createCertificatesStore(core: EditorCore) {
  const { edit, editable, isAdminMode, isFullAdminMode, isSupervisorStaff } = core
  const customCertTags = shallowRef<CertTag[]>([])
  const chosenKeys = shallowRef<string[]>([])
  const assignedTags = shallowRef<CertTag[]>([])

  function readAssigned(content: InstitutionRecord, { published, draft }: StoredVersions): CertTag[] {
    if (isSupervisorStaff && published?.certTags) return published.certTags
    if (isAdminMode && !isSupervisorStaff) return []
    const given = (published?.certTags?.length ? published : draft)?.certTags ?? []
    return inOrderOf(content.certTags ?? [], given, customCertItemKey)
  }

  const store = {
    load(content: InstitutionRecord, versions: StoredVersions) {
      const stored = splitCustomCertTags(content.certTags, content.certTagLibrary)
      customCertTags.value = stored.customCertTags
      chosenKeys.value = stored.certTagSelectedCustomLabels
      assignedTags.value = readAssigned(content, versions)
    },
    content: () =>
      isFullAdminMode
        ? splitCertTagSelection(customCertTags.value, chosenKeys.value)
        : { certTags: assignedTags.value, certTagLibrary: [] },
    isEmpty: { cert: () => assignedTags.value.length === 0 },
    offers: { cert: () => !isAdminMode && assignedTags.value.length > 0 },
  } satisfies EditorStore

  const indexOf = (key: string) => customCertTags.value.findIndex(tag => customCertItemKey(tag) === key)

  function keep(tags: CertTag[], keys = chosenKeys.value): void {
    edit('edit-anchor-cert', () => {
      customCertTags.value = tags
      chosenKeys.value = keys.filter(key => indexOf(key) >= 0)
    })
  }

  function isFree(key: string): boolean {
    if (indexOf(key) < 0) return true
    showToast(t('instEdit.certificateTagExists'))
    return false
  }

  /** For `v-bind` on the library's dialog. */
  const library = {
    add({ zh, en }: BilingualText): boolean {
      if (!isFree(zh || en)) return false
      keep([...customCertTags.value, { label: zh, labelEn: en, img: '' }], [...chosenKeys.value, zh || en])
      return true
    },
    rename({ key }: BilingualOption, { zh, en }: BilingualText): boolean {
      const newKey = zh || en
      if (newKey !== key && !isFree(newKey)) return false
      keep(
        customCertTags.value.map(tag => (customCertItemKey(tag) === key ? { ...tag, label: zh, labelEn: en } : tag)),
        chosenKeys.value.map(each => (each === key ? newKey : each)),
      )
      return true
    },
    onRemove: ({ key }: BilingualOption) => keep(customCertTags.value.filter(tag => customCertItemKey(tag) !== key)),
    onMove: ({ key }: BilingualOption, step: number) =>
      keep(moveListEntry(customCertTags.value, indexOf(key), indexOf(key) + step)),
  }

  return {
    ...store,
    customCertTags,
    library,
    chosenKeys: editable('edit-anchor-cert', chosenKeys),
    assignedTags: editable('edit-anchor-cert', assignedTags),
  }
}
