import { ref, shallowRef } from 'vue'
import { toList, toRecord, toText } from '@/base/fields'
import { writeLogLine } from '@/base/log'
import { bothTexts, localText, t } from '@/locale/lookup'
import { prefetchRecordMedia } from '@/media/cache/prefetch'
import type { InstitutionEditAnswer } from '@/model/institution/audit/editor-answers'
import { createEmptyInstitutionContent, type InstitutionRecord } from '@/model/institution/institution'
import { readInstitution } from '@/model/institution/read-institution'
import { takeInstitutionEditSeed } from '@/records/staff/admin-lists'
import { createSeenRevision } from '@/ui/forms/kept/seen-revision'
import { useLoader } from '@/ui/use-loader'
import { untilLastSaveOf } from '@/records/institutions/last-saves'
import { editorRequests } from './editor-requests'
import type { EditorCore } from './editor-core'

export type EditorLoad = ReturnType<typeof useEditorLoad>

/** What others have saved meanwhile is in the form now. Nothing was sent. */
export class MergedVersion extends Error {
  /** "" when it was the same person, on another phone or a moment ago. */
  readonly said: string

  constructor({ isOwnChange, changedBy }: Record<string, unknown>, changedByBoth: readonly string[]) {
    const [somebodyZh, somebodyEn] = bothTexts('instEdit.somebodyElse')
    const [zh = somebodyZh, en = somebodyEn] = toList(changedBy).map(toText)
    const who = localText([zh, en])
    const names = changedByBoth.join(localText(['、', ', ']))
    const said = names
      ? t('instEdit.changedByOthersOwnKept', { who, names })
      : t('instEdit.changedByOthersBothKept', { who })
    super(said + t('instEdit.loadFailureAdvice'))
    this.said = isOwnChange === true ? '' : said
  }
}

/** `onFilled` runs each time a `load` has put the server's content into the form. */
export function useEditorLoad(editor: EditorCore, onFilled: () => void) {
  const { id, isAdminMode, form, review } = editor
  const hasForm = ref(false)
  /** The submission that staff are looking at, when there is a published version to compare it with. */
  const pendingBaseline = shallowRef<InstitutionRecord | null>(null)
  let publishedIntroImages: InstitutionRecord['introImages']

  let isQuiet = false
  /** When the submission was made that was on the page at the last `load` or `takeNewSubmission`. */
  let knownSubmission: string | null = null

  const loader = useLoader(() => untilLastSaveOf(id).then(editorRequests(editor).fetch), {
    onLoaded: answer => fill(answer),
    isEdited: () => form.unsavedFields() !== null,
  })

  const seen = createSeenRevision(editorRequests(editor).fetch, async (answer, refusal) => {
    // The result of an upload goes to the place that it was begun for.
    await editor.untilUploaded()
    const { record, stored } = read(answer)
    throw new MergedVersion(toRecord(toRecord(refusal).body), form.takeNewer(record, stored))
  })

  function fill(answer: InstitutionEditAnswer): void {
    const { record, stored } = read(answer)
    form.fillForm(record, stored)
    prefetchMedia()
    if (isQuiet) return
    knownSubmission = review.value.submittedAt
    onFilled()
  }

  function read(answer: InstitutionEditAnswer) {
    const { item = {} } = answer
    seen.read(answer)
    editor.applyAuditState(item)
    const [published = null, pending = null, draft = null] = [item.published, item.pending, answer.draft].map(
      version => version && readInstitution(version),
    )
    const editsSubmission = isAdminMode && (review.value.hasPendingUpdate || review.value.status === 'pending')
    const content = (editsSubmission && pending) || draft || createEmptyInstitutionContent()
    pendingBaseline.value = editsSubmission && published ? pending : null

    // A server may answer a publication without the pictures that it has just been sent.
    const introImages = content.introImages?.length ? undefined : publishedIntroImages
    const record = { ...content, ...(introImages && { introImages }) }
    hasForm.value = true
    return { record, stored: { published, draft } }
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

    /** True once for each submission that has come in while the page was open. */
    takeNewSubmission(): boolean {
      const { submittedAt } = review.value
      const isNew = editor.isReviewLocked.value && submittedAt !== knownSubmission
      knownSubmission = submittedAt
      return isNew
    },

    /** Replaces what is in the form. `justPublished` is what the server was sent a moment ago. */
    load(justPublished?: InstitutionRecord): Promise<boolean> {
      isQuiet = false
      const seed = isAdminMode && !hasForm.value && takeInstitutionEditSeed(id)
      if (seed) {
        form.fillForm(readInstitution(seed), { published: null, draft: null })
        hasForm.value = true
      }
      publishedIntroImages = justPublished?.introImages
      return loader.load()
    },

    /** While a submission is with the staff: shows what they have decided since, unless that would cost edits. */
    async followReview(): Promise<void> {
      if (!editor.isReviewLocked.value) return
      isQuiet = true
      await loader.refresh()
    },
  }
}
