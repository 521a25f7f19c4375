/**
 * Everything that an editor sends goes out one after the other, and takes the form as it is when its turn comes. So an
 * autosave can never land on top of a publication that was started after it.
 */
import { writeLogLine } from '@/base/log'
import { t } from '@/locale/lookup'
import type { InstitutionRecord } from '@/model/institution/institution'
import { getUserOwnerKey } from '@/session/session-store'
import { editorRequests } from '../core/editor-requests'
import type { EditorCore } from '../core/editor-core'
import { MergedVersion, type EditorLoad } from '../core/use-editor-load'

export type Writer = ReturnType<typeof createWriter>

export function createWriter(editor: EditorCore, { sendSeen }: Pick<EditorLoad, 'sendSeen'>) {
  const { form, untilUploaded } = editor
  const owner = getUserOwnerKey()
  let last: Promise<unknown> = Promise.resolve()

  function inTurn<T>(work: () => Promise<T>): Promise<T> {
    const turn = last.then(work)
    last = turn.catch(() => {})
    return turn
  }

  function requireOwner(): void {
    if (getUserOwnerKey() !== owner) throw new Error(t('common.operationFailed'))
  }

  /** The content, once every file of it is on the server. */
  async function prepareContent() {
    await untilUploaded()
    requireOwner()
    for (const store of form.stores) {
      await store.beforeSave?.().catch(error => writeLogLine('warn', 'inst-edit', 'upload before a save failed', error))
    }
    await untilUploaded()
    requireOwner()
    return form.buildContent()
  }

  /** What others have saved meanwhile is taken in, and the draft goes out with it. `merged` is what to say of that, or "". */
  async function sendDraft(merged?: string): Promise<{ content: InstitutionRecord; merged: string }> {
    const { content, markSaved } = await prepareContent()
    try {
      await sendSeen(revision => editorRequests(editor).saveDraft(content, revision))
    } catch (error) {
      if (merged !== undefined || !(error instanceof MergedVersion)) throw error
      return sendDraft(error.said)
    }
    markSaved()
    return { content, merged: merged ?? '' }
  }

  return { inTurn, prepareContent, sendDraft }
}
