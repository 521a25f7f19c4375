import { ref, shallowRef } from 'vue'
import { writeLogLine } from '@/base/log'
import { prefetchRecordMedia } from '@/media/cache/prefetch'
import type { InstitutionEditAnswer } from '@/model/institution/review/editor-answers'
import { createEmptyInstitutionContent, type InstitutionRecord } from '@/model/institution/institution'
import { takeInstitutionEditSeed } from '@/records/staff/admin-lists'
import { createSeenRevision } from '@/ui/staff/seen-revision'
import { useLoader } from '@/ui/use-loader'
import { untilLastSaveOf } from '../saving/last-saves'
import { editorCalls } from './editor-calls'
import type { EditorCore } from './editor-core'

export type EditorLoad = ReturnType<typeof useEditorLoad>

/** `onFilled` runs each time the server's content has been put into the form. */
export function useEditorLoad(editor: EditorCore, onFilled: () => void) {
  const { id, isAdminMode, form, review } = editor
  const hasForm = ref(false)
  /** The submission that staff are looking at, when there is a published version to compare it with. */
  const pendingBaseline = shallowRef<InstitutionRecord | null>(null)
  let publishedIntroImages: InstitutionRecord['introImages']

  const loader = useLoader(() => untilLastSaveOf(id).then(editorCalls(editor).fetch), {
    onLoaded: answer => fill(answer),
  })

  const seen = createSeenRevision(editorCalls(editor).fetch, answer => fill(answer, true))

  /** `keepsEdits`: only what others have changed comes in. */
  function fill(answer: InstitutionEditAnswer, keepsEdits = false): void {
    const { item = {}, draft = null } = answer
    seen.read(answer)
    editor.applyReviewState(item)
    const { published = null, pending = null } = item
    const editsSubmission = isAdminMode && (review.value.hasPendingUpdate || review.value.status === 'pending')
    const content: InstitutionRecord = (editsSubmission && pending) || draft || createEmptyInstitutionContent()
    pendingBaseline.value = editsSubmission && published ? pending : null

    // A server may answer a publication without the pictures that it has just been sent.
    const introImages = content.introImages?.length ? undefined : publishedIntroImages
    const record = { ...content, ...(introImages && { introImages }) }
    hasForm.value = true
    if (keepsEdits) return form.takeNewer(record, { published, draft })
    form.fillForm(record, { published, draft })
    prefetchMedia()
    onFilled()
  }

  function prefetchMedia(): void {
    const { homeImages, images, introImages, teachers, teachingMaterials } = form.content.value
    prefetchRecordMedia({ homeImages, images, introImages, teachers, teachingMaterials }).catch(error =>
      writeLogLine('warn', 'inst-edit prefetch media', 'failed', error),
    )
  }

  return {
    /** Sends something with the revision of the form. What others have changed since comes in beside this person's edits. */
    sendSeen: seen.send,
    /** There is something to show: the school, or the seed that a list has handed over. */
    hasForm,
    hasLoaded: loader.hasLoaded,
    hasFailed: loader.hasFailed,
    requireLoaded: loader.requireLoaded,
    pendingBaseline,

    /** Replaces what is in the form. `justPublished` is what the server was sent a moment ago. */
    load(justPublished?: InstitutionRecord): Promise<boolean> {
      const seed = isAdminMode && !hasForm.value && takeInstitutionEditSeed(id)
      if (seed) {
        form.fillForm(seed, { published: null, draft: null })
        hasForm.value = true
      }
      publishedIntroImages = justPublished?.introImages
      return loader.load()
    },
  }
}
