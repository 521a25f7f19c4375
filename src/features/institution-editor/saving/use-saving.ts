/** The ways out of the editor: draft, submission, publication, withdrawal, and just leaving. */
import { computed } from 'vue'
import { isOutdated } from '@/api/api-error'
import { toRecord } from '@/base/fields'
import { localText, t, type MessageKey } from '@/locale/lookup'
import type { InstitutionRecord } from '@/model/institution/institution'
import {
  attachAuditSubmitNote,
  NOTE_OF_FIRST_SUBMISSION,
  NOTE_OF_UPDATE,
  readAuditSubmitNote,
  summarizeInstitutionChangeText,
} from '@/model/institution/audit/institution-changes'
import { showToast, type DialogOptions } from '@/phone/layers/feedback'
import { goBack, onPageHide, onPageUnload, usePage, usePageTimers } from '@/phone/pages'
import { notifyInstitutionChanged } from '@/records/institutions/detail-cache'
import { useAction } from '@/ui/use-action'
import { editorRequests } from '../core/editor-requests'
import type { EditorLoad } from '../core/use-editor-load'
import type { EditorCore } from '../core/editor-core'
import type { NamesStore } from '../names/names-store'
import { createAutosave } from './autosave'
import { createKeptWork } from './kept-work'
import { noteLastSave } from '@/records/institutions/last-saves'
import { createWriter } from './writer'

export type Saving = ReturnType<typeof useSaving>

export function useSaving(editor: EditorCore & { names: NamesStore }, loading: EditorLoad) {
  const { id, form, review, guide, isSupervisorStaff } = editor
  const calls = editorRequests(editor)
  const writer = createWriter(editor, loading)
  const autosave = createAutosave(editor, writer, loading.hasLoaded)
  const keptWork = createKeptWork(editor, loading.hasLoaded)
  const { act, busy, busyWith } = useAction<'publish'>()
  const { laterOnTop } = usePageTimers()
  const { scroller } = usePage()
  const isOnline = () => review.value.status === 'approved'

  function saveNowOrKeep(): Promise<void> {
    keptWork.keepNow()
    return autosave.saveNow().then(editor.untilUploaded).then(keptWork.keepNow)
  }
  onPageHide(keptWork.keepNow)
  onPageUnload(() => noteLastSave(id, saveNowOrKeep()))

  /** True when it was saved. `done` is said then. */
  async function saveDraft(done = ''): Promise<boolean> {
    if (editor.fieldDisabled.value || !loading.requireLoaded()) return false
    const save = async () => tell(done, (await writer.inTurn(() => writer.sendDraft())).merged)
    return act(save, { failed: t('common.saveFailed') })
  }

  async function onSaveDraft(): Promise<void> {
    if (!isRefused(objection('refuseSave'))) await saveDraft(t('instEdit.draftSaved'))
  }

  /** What the first section that objects says; "" when none does. */
  const objection = (ask: 'refuseSave' | 'refuseRelease' | 'refusePublish' | 'leftBehind') =>
    form.stores.reduce((said, store) => said || store[ask]?.() || '', '')

  const lacking = () => form.stores.flatMap(store => store.lacking?.() || []).join(localText(['，', '. ']))

  function isRefused(refusal: string): boolean {
    if (refusal) showToast(refusal)
    return refusal !== ''
  }

  function requireAllUploaded(): void {
    const missing = objection('leftBehind')
    if (missing) throw new Error(missing)
  }

  const isReady = () =>
    loading.requireLoaded() &&
    !isRefused(editor.names.missingNameToast() || objection('refuseSave') || objection('refuseRelease'))

  /** What the reviewers are told: the changes against what is online. */
  function submitNoteOf(content: InstitutionRecord): string {
    const published = form.versions.value.published ?? toRecord(content)._publishedSnapshot
    const note = summarizeInstitutionChangeText(published, content) || readAuditSubmitNote(content).note
    return note || (isOnline() ? NOTE_OF_UPDATE : NOTE_OF_FIRST_SUBMISSION)
  }

  async function onSubmit(): Promise<void> {
    if (editor.isReviewLocked.value || !isReady()) return
    const submit = async () => {
      const { content, merged } = await writer.sendDraft()
      requireAllUploaded()
      const send = loading.sendSeen(revision => calls.submit(submitNoteOf(content), revision))
      const { item } = await send.catch(refusal => {
        if (isOutdated(refusal)) void reloadAfterRefusal()
        throw refusal
      })
      editor.applyAuditState(item, review.value.status)
      tell(submittedText(), merged)
      guide.setEditUiMode('quick')
      laterOnTop(() => void goBack(), 800)
    }
    await act(() => writer.inTurn(submit), {
      confirm: submitQuestion(isOnline(), lacking()),
      failed: t('instEdit.submissionFailed'),
      toast: { duration: 3500 },
    })
  }

  /** What others have handed in meanwhile is read before an administrator puts it online with the rest. */
  function showNewSubmission(): boolean {
    const isNew = !isSupervisorStaff && loading.takeNewSubmission()
    if (isNew) {
      scroller.value?.scrollTo({ top: 0 })
      showToast(t('instEdit.readSubmissionFirst'), { duration: 3500 })
    }
    return isNew
  }

  async function onPublish(): Promise<void> {
    if (!isReady() || isRefused(objection('refusePublish'))) return
    if (!isSupervisorStaff) await act(() => autosave.saveNow(), { mark: 'publish' })
    if (showNewSubmission()) return
    const publish = async () => {
      const { content, markSaved } = await writer.prepareContent()
      requireAllUploaded()
      const note = isSupervisorStaff ? submitNoteOf(content) : ''
      const prevContent = loading.pendingBaseline.value
      const sent = note ? attachAuditSubmitNote(content, { note, by: null, prevContent }) : content
      const { item } = await loading.sendSeen(revision => calls.publish(sent, revision, note))
      markSaved()
      // The reload below may fail.
      if (item) editor.applyAuditState(item)
      notifyInstitutionChanged(id)
      showToast(isSupervisorStaff ? submittedText() : t('instEdit.published'), { icon: 'success' })
      guide.setEditUiMode('quick')
      await loading.load(content)
    }
    await act(() => writer.inTurn(publish), {
      mark: 'publish',
      confirm: isSupervisorStaff ? submitQuestion(isOnline(), lacking()) : publishQuestion(isOnline(), lacking()),
      failed: t('instEdit.publishingFailed'),
      toast: { duration: 3500 },
    })
    showNewSubmission()
  }

  async function onWithdrawReview(): Promise<void> {
    const withdraw = async () => {
      const { status } = review.value
      const { item } = await writer.inTurn(calls.withdraw).catch(error => {
        void reloadAfterRefusal()
        throw error
      })
      editor.applyAuditState(item, status === 'pending' ? 'draft' : status)
      notifyInstitutionChanged(id)
      showToast(t('instEdit.submissionWithdrawn'), { icon: 'success' })
      // A supervisor's later changes were saved into the submission. That is gone now, so they are saved as the draft.
      await autosave.saveNow({ always: true })
    }
    await act(withdraw, {
      confirm: withdrawQuestion(),
      failed: t('instEdit.withdrawalFailed'),
    })
  }

  /** Shows where the review stands now, but not at the price of edits that the server doesn't have. */
  async function reloadAfterRefusal(): Promise<void> {
    await autosave.saveNow()
    if (!form.unsavedFields()) await loading.load()
  }

  return {
    saving: busy,
    /** The form is locked meanwhile: publishing ends in a reload, which would wipe what is typed. */
    isPublishing: computed(() => busyWith.value === 'publish'),
    autosave,
    keptWork,
    saveDraft,
    onSaveDraft,
    onSubmit,
    onPublish,
    onWithdrawReview,
  }
}

/** `merged` is what others have changed meanwhile. */
function tell(done: string, merged: string): void {
  const said = [done, merged].filter(Boolean).join(localText(['。', '. ']))
  if (said) showToast(said, merged ? { duration: 4500 } : { icon: 'success' })
}

const submittedText = () => t('instEdit.submittedForReview')

/** What is missing is asked about first. */
const withLacking = (question: MessageKey, lacking: string, text: string) =>
  lacking ? `${t(question, { lacking })}\n${text}` : text

const submitQuestion = (isOnline: boolean, lacking: string): DialogOptions => ({
  title: t(isOnline ? 'instEdit.submitConfirmTitleUpdate' : 'instEdit.submitConfirmTitleReview'),
  text: withLacking('instEdit.submitAllTheSame', lacking, t('instEdit.submitConfirmContent')),
  confirmText: t('instEdit.submitConfirmOk'),
  cancelText: t('instEdit.submitConfirmCancel'),
})

const publishQuestion = (isOnline: boolean, lacking: string): DialogOptions => ({
  title: t(isOnline ? 'instEdit.updateAndPublish' : 'instEdit.publishNow'),
  text: withLacking('instEdit.publishAllTheSame', lacking, t('instEdit.publishText')),
  confirmText: t('instEdit.publish'),
})

const withdrawQuestion = (): DialogOptions => ({
  title: t('instEdit.withdrawBtn'),
  text: t('instEdit.withdrawQuestion'),
  confirmText: t('instEdit.withdraw'),
  isHarmful: true,
})
