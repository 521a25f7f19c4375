/** What every section of an editor builds on: who edits, the lock, the language, uploads, and the guide's step. */
import { computed, type Ref, type WritableComputedRef } from 'vue'
import { getAppLocale } from '@/locale/lookup'
import { isAdmin, isSupervisor } from '@/session/current-role'
import type { BilingualLayout, BilingualText, Language } from '@/ui/editing/bilingual-text'
import { createGuidePosition } from '../guide/guide-position'
import { createEditPlace, type EditAnchor } from './edit-place'
import { createForm } from './form'
import { createReview } from './audit-state'
import { createUploads } from './uploads'

export interface EditorEntry {
  /** 0 when the address names no school. */
  id: number
  /** Opened by staff, who save by themselves and are never locked out. Otherwise by the school's own account. */
  isAdminMode: boolean
}

export type EditorCore = ReturnType<typeof createEditorCore>

export function createEditorCore({ id, isAdminMode }: EditorEntry) {
  const isFullAdminMode = isAdminMode && isAdmin()
  const review = createReview()
  const place = createEditPlace(id)
  const guide = createGuidePosition(isAdminMode)
  const fieldDisabled = computed(
    () => !isAdminMode && review.isReviewLocked.value && review.review.value.isOwnSubmission,
  )
  const homeLocaleEditLang = computed<Language>(() => (getAppLocale() === 'en' ? 'en' : 'zh'))

  /** Every change to the school goes through here: it does nothing while the form is locked, and remembers the place. */
  function edit(anchor: EditAnchor, change: () => void): void {
    if (fieldDisabled.value) return
    change()
    place.markEdit(anchor)
  }

  return {
    id,
    isAdminMode,
    /** Edits both languages, keeps the libraries, publishes. */
    isFullAdminMode,
    /** What a supervisor publishes goes to a review. */
    isSupervisorStaff: isAdminMode && isSupervisor(),
    ...review,
    /** A school can't edit while its own submission is being reviewed. */
    fieldDisabled,
    ...place,
    ...createUploads(id, isAdminMode),
    guide,
    form: createForm(),

    edit,
    /** `source` for `v-model`, with every write going through `edit`. */
    editable<T>(anchor: EditAnchor, source: Ref<T>): WritableComputedRef<T> {
      return computed({ get: () => source.value, set: value => edit(anchor, () => (source.value = value)) })
    },

    /** The only language that everybody but an administrator edits. */
    homeLocaleEditLang,
    /** For `BilingualInput`. */
    bilingualLayout: computed<BilingualLayout>(() =>
      !isFullAdminMode ? 'own' : guide.isOn.value ? 'stacked' : 'tabs',
    ),
    /** In the language that this person edits; for an administrator in either. */
    isFilled(text: BilingualText): boolean {
      return (isFullAdminMode ? text.zh + text.en : text[homeLocaleEditLang.value]).trim() !== ''
    },
  }
}
