/**
 * What the server doesn't have yet is kept on the phone, so that it outlasts leaving the page, a reload and a failed
 * save. The next opening offers it; it never replaces the stored draft unasked.
 */
import { shallowRef, watch, type Ref } from 'vue'
import { isSameValue } from '@/base/changes'
import type { InstitutionRecord } from '@/model/institution/institution'
import { ownerStore } from '@/session/owner/owner-store'
import { getUserOwnerKey } from '@/session/session-store'
import { readFormEdits, type FormEdits } from '@/ui/forms/kept/form-edits'
import type { EditorCore } from '../core/editor-core'
import { RUNNING_UPLOADS } from '../core/form'

const AFTER_EDIT_MS = 400

export function createKeptWork({ id, form, fieldDisabled }: EditorCore, hasLoaded: Readonly<Ref<boolean>>) {
  const owner = getUserOwnerKey()
  const store = ownerStore(`inst_edit_unsaved_${id}_`, readFormEdits<InstitutionRecord>)
  /** The work of an earlier opening, until it is restored or discarded. */
  const offered = shallowRef<FormEdits<InstitutionRecord> | null>(null)
  let isKeeping = false
  let timer: ReturnType<typeof setTimeout> | undefined

  function keepNow(): void {
    clearTimeout(timer)
    if (!isKeeping) return
    // Nothing can be edited while earlier work is offered.
    const unsaved = offered.value ?? form.unsavedFields()
    if (unsaved) store.write(unsaved, owner)
    else store.remove(owner)
  }

  function earlierWork(): FormEdits<InstitutionRecord> | null {
    const kept = store.read(owner)
    // The last save of that opening may have arrived without its answer coming back.
    const changesNothing = isSameValue({ ...form.content.value, ...kept?.fields }, form.content.value)
    return changesNothing ? null : kept
  }

  function discard(): void {
    offered.value = null
    keepNow()
  }

  function restore(): void {
    if (offered.value) form.restoreFields(offered.value)
    discard()
  }

  // A session that runs out unloads the school, and signing in again loads it over what is in the form.
  watch(
    hasLoaded,
    () => {
      keepNow()
      isKeeping = hasLoaded.value && getUserOwnerKey() === owner
      offered.value = isKeeping ? earlierWork() : null
      // Uploads that a reload has cut off replace nothing, so they go on unasked.
      const names = Object.keys(offered.value?.fields ?? {})
      if (!fieldDisabled.value && names.every(name => RUNNING_UPLOADS.includes(name))) restore()
    },
    { flush: 'sync' },
  )
  watch(form.snapshots, () => {
    clearTimeout(timer)
    timer = setTimeout(keepNow, AFTER_EDIT_MS)
  })
  watch(form.isDirty, keepNow)

  return { offered, keepNow, restore, discard }
}
