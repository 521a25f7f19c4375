/**
 * Everything that an editor sends goes out one after the other, and takes the form as it is when its turn comes. So an
 * autosave can never land on top of a publication that was started after it.
 */
import { writeLogLine } from '@/base/log'
import { translateMessage } from '@/locale/lookup'
import { getUserOwnerKey } from '@/session/session-store'
import { editorCalls } from '../core/editor-calls'
import type { EditorCore } from '../core/editor-core'

export type Writer = ReturnType<typeof createWriter>

export function createWriter(editor: EditorCore) {
  const { form, untilUploaded } = editor
  const owner = getUserOwnerKey()
  let last: Promise<unknown> = Promise.resolve()

  function inTurn<T>(work: () => Promise<T>): Promise<T> {
    const turn = last.then(work)
    last = turn.catch(() => {})
    return turn
  }

  function requireOwner(): void {
    if (getUserOwnerKey() !== owner) throw new Error(translateMessage('common.operationFailed'))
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

  async function sendDraft() {
    const { content, markSaved } = await prepareContent()
    await editorCalls(editor).saveDraft(content)
    markSaved()
    return content
  }

  return { inTurn, prepareContent, sendDraft }
}
