/** Staff never press save: a second after their last change, the draft is sent. */
import { ref, watch, type Ref } from 'vue'
import { writeLogLine } from '@/base/log'
import { showToast } from '@/phone/layers/feedback'
import type { EditorCore } from '../core/editor-core'
import type { Writer } from './writer'

const AFTER_EDIT_MS = 1000
const AFTER_UPLOAD_MS = 400

export function createAutosave(editor: EditorCore, writer: Writer, hasLoaded: Readonly<Ref<boolean>>) {
  const { form, uploading } = editor
  const isSaving = ref(false)
  const hasFailed = ref(false)
  const isArmed = () => editor.isAdminMode && hasLoaded.value
  let timer: ReturnType<typeof setTimeout> | undefined

  function schedule(delayMs: number): void {
    clearTimeout(timer)
    if (!isArmed() || !form.isDirty.value) return
    // The end of the upload schedules it again.
    timer = setTimeout(() => uploading.value || saveNow(), delayMs)
  }

  /** Sends what is unsaved when its turn comes; `always` also when the form seems saved. Never rejects. */
  function saveNow({ always = false } = {}): Promise<void> {
    clearTimeout(timer)
    return writer.inTurn(async () => {
      if (!isArmed()) return
      await editor.untilUploaded()
      isSaving.value = true
      try {
        const { merged = '' } = always || form.unsavedFields() ? await writer.sendDraft() : {}
        if (merged) showToast(merged, { duration: 4000 })
        hasFailed.value = false
      } catch (error) {
        hasFailed.value = true
        writeLogLine('warn', 'admin auto-save', 'failed', error)
      } finally {
        isSaving.value = false
      }
    })
  }

  if (editor.isAdminMode) {
    // `isDirty` too: an edit that is undone while it is being sent leaves the server with something else than the form.
    watch([form.snapshots, form.isDirty], () => {
      if (!form.isDirty.value) hasFailed.value = false
      schedule(AFTER_EDIT_MS)
    })
    // Not for the uploads of a save itself, or a save that keeps failing would keep starting itself.
    watch(uploading, () => uploading.value || isSaving.value || schedule(AFTER_UPLOAD_MS), { flush: 'post' })
  }

  return { isSaving, hasFailed, saveNow }
}
