import { ref, watch } from 'vue'
import { layChangesOver } from '@/base/changes'
import { isRecord, toList } from '@/base/fields'
import { isCompleteSmartReply, type CsSmartReply, type SmartReplyTexts } from '@/model/chat/settings-answers'
import { changeSmartReply, deleteSmartReply, listSmartReplies } from '@/model/chat/settings-calls'
import { ignoreSecondClick } from '@/phone/layers/double-tap'
import { showToast } from '@/phone/layers/feedback'
import { send } from '@/session/auth-request'
import { createEditsOffer } from '@/ui/forms/kept/edits-offer'
import { useAction, wordsOf } from '@/ui/use-action'
import { useLoader } from '@/ui/use-loader'
import { createCsSmartReply, withStandIns } from './cs-admin-calls'

export interface SmartReplyRow {
  key: number
  texts: SmartReplyTexts
  /** As the server has it; missing in a row that was never saved. */
  saved?: CsSmartReply
}

interface KeptRow {
  texts: SmartReplyTexts
  /** As it was, when the row was saved before. */
  saved?: CsSmartReply
}

function readKeptRows(stored: unknown): KeptRow[] | null {
  const kept = toList(stored).filter(isRecord) as unknown as KeptRow[]
  return kept.length ? kept : null
}

const NO_TEXTS: SmartReplyTexts = { question: '', questionEn: '', answer: '', answerEn: '' }

export function isUnsaved({ texts, saved }: SmartReplyRow): boolean {
  return !saved || Object.entries(texts).some(([name, text]) => text !== saved[name as keyof SmartReplyTexts])
}

/** Questions that families can tap, with their answers. They are edited in place and saved together. */
export function useSmartReplies() {
  const rows = ref<SmartReplyRow[]>([])
  const { act, busy } = useAction()
  let lastKey = 0

  function rowOf(saved?: CsSmartReply): SmartReplyRow {
    const { question, questionEn, answer, answerEn } = saved ?? NO_TEXTS
    return { key: ++lastKey, texts: { question, questionEn, answer, answerEn }, saved }
  }

  const kept = createEditsOffer('cs_smart_replies', readKeptRows)
  watch(
    rows,
    () => {
      const isWorthKeeping = (row: SmartReplyRow) =>
        isUnsaved(row) && (row.saved || Object.values(row.texts).some(Boolean))
      const edited = rows.value.filter(isWorthKeeping).map(({ texts, saved }) => ({ texts, saved }))
      kept.keep(edited.length ? edited : null)
    },
    { deep: true },
  )

  function restore(): void {
    for (const { saved, texts } of kept.offered.value ?? []) {
      const listed = saved && rows.value.find(row => row.saved?.id === saved.id)
      if (listed) listed.texts = layChangesOver(listed.texts, saved, texts)
      else rows.value.push({ ...rowOf(), texts })
    }
    kept.discard()
  }

  /** Which rows the load under way leaves as they are. One that was asked for replaces all, and then offers the edits. */
  let stays: ((row: SmartReplyRow) => boolean) | undefined

  function show(list: readonly CsSmartReply[]): void {
    if (!stays) kept.offerAgain()
    const staying = stays ? rows.value.filter(stays) : []
    const listed = list.map(reply => {
      const newest = rowOf(reply)
      const own = staying.find(({ saved }) => saved?.id === reply.id)
      return own ? { ...newest, key: own.key, texts: layChangesOver(newest.texts, own.saved, own.texts) } : newest
    })
    // What a colleague has deleted meanwhile is a new reply, since somebody works on it here.
    const unlisted = staying.filter(({ key }) => !listed.some(row => row.key === key))
    rows.value = [...listed, ...unlisted.map(({ key, texts }) => ({ key, texts }))]
  }

  const loader = useLoader(() => send(listSmartReplies), {
    onLoaded: ({ list }) => show(toList(list).map(reply => withStandIns(NO_TEXTS, reply))),
  })

  function load(keeps?: typeof stays): Promise<boolean> {
    stays = keeps
    return loader.refresh()
  }

  async function remove(row: SmartReplyRow): Promise<void> {
    const id = row.saved?.id
    ignoreSecondClick()
    try {
      if (id) await send(deleteSmartReply, { id })
      rows.value = rows.value.filter(each => (id ? each.saved?.id !== id : each !== row))
      if (id) showToast('已删除', { icon: 'success' })
    } catch (error) {
      showToast(wordsOf(error) || '删除失败')
    }
  }

  async function sendRows(): Promise<void> {
    // What colleagues have saved since the rows were read stays.
    await load(isUnsaved)
    const unsaved = rows.value.filter(isUnsaved)
    const complete = unsaved.filter(({ texts }) => isCompleteSmartReply(texts))
    for (const row of complete) {
      const sent = { ...row.texts }
      const { item } = await (row.saved
        ? send(changeSmartReply, { id: row.saved.id, ...sent })
        : createCsSmartReply(sent))
      row.saved = withStandIns({ ...row.saved, ...sent }, item)
      // What was typed since waits for the next save.
      row.texts = layChangesOver(rowOf(row.saved).texts, sent, row.texts)
    }
    await load(isUnsaved)
    if (complete.length < unsaved.length) showToast('未填完整的智能回复没有保存')
    else showToast('智能回复已保存', { icon: 'success' })
  }

  return {
    rows,
    isSaving: busy,
    hasFailed: loader.hasFailed,
    load,
    add: () => rows.value.push(rowOf()),
    remove,
    edits: { offered: kept.offered, restore, discard: kept.discard },
    save: () => act(sendRows, { failed: '保存失败' }),
  }
}
