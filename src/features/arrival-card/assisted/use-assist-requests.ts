import { ref, shallowRef } from 'vue'
import { appEventBus } from '@/base/event-bus'
import { atLeastZero, isRecord, toList } from '@/base/fields'
import { localText } from '@/locale/lookup'
import type { AssistListAnswer, AssistState, MdacAssistSubmission } from '@/model/arrival-card/answers'
import { askForText, showToast } from '@/phone/layers/feedback'
import { pushPage } from '@/phone/pages'
import { saveMdacPendingSubmit } from '@/records/arrival-card/drafts'
import { authApiRequest } from '@/session/auth-request'
import { useAction } from '@/ui/use-action'
import { useLoader } from '@/ui/use-loader'

const PATH = '/admin/mdac/submits'

export function useAssistRequests() {
  const activeTab = ref<AssistState>('pending')
  const tabCounts = shallowRef<Record<AssistState, number>>({ pending: 0, done: 0, cancelled: 0 })
  const { act, busyWith: actingId } = useAction<number>()

  const {
    data,
    state,
    load: loadItems,
  } = useLoader(() => authApiRequest<AssistListAnswer>({ path: `${PATH}?status=${activeTab.value}` }), {
    key: () => activeTab.value,
    onLoaded({ counts }) {
      if (!counts) return
      const { pending, done, cancelled } = counts
      tabCounts.value = { pending: atLeastZero(pending), done: atLeastZero(done), cancelled: atLeastZero(cancelled) }
      appEventBus.emit('MDAC_SUBMIT_PENDING_COUNT_UPDATED', tabCounts.value.pending)
    },
  })

  /** The request stays open until it is marked. */
  function openOfficialFill({ form }: MdacAssistSubmission): void {
    if (!isRecord(form)) showToast(localText(['表单数据缺失', 'This request has no form']))
    else if (!saveMdacPendingSubmit(form)) showToast(localText(['无法载入表单', 'Could not load the form']))
    else void pushPage('/subPkg/mdac-webview/mdac-webview?autofill=1')
  }

  async function patchItem(
    id: number,
    data: { status: 'cancelled' } | { status: 'done'; mdacPin: string },
  ): Promise<void> {
    await authApiRequest<unknown>({ path: `${PATH}/${encodeURIComponent(id)}`, method: 'PATCH', data })
    showToast(localText(['已更新', 'Updated']), { icon: 'success' })
    await loadItems()
  }

  async function markDone({ id }: MdacAssistSubmission): Promise<void> {
    const pin = await askForText({
      title: localText(['标记完成', 'Mark as done']),
      placeholder: localText(['官网提交成功后的 PIN（可留空）', 'PIN from the official site (optional)']),
      maxLength: 64,
      about: id,
    })
    if (pin !== null) await act(() => patchItem(id, { status: 'done', mdacPin: pin.trim() }), { mark: id })
  }

  function markCancelled({ id }: MdacAssistSubmission): Promise<boolean> {
    return act(() => patchItem(id, { status: 'cancelled' }), {
      mark: id,
      confirm: {
        title: localText(['取消协助填写', 'Cancel this request']),
        text: localText(['确认取消该用户的协助填写请求？', "Cancel this user's request for assisted filling?"]),
        confirmText: localText(['取消协助', 'Cancel it']),
        cancelText: localText(['返回', 'Back']),
        isHarmful: true,
      },
    })
  }

  const items = () => toList(data.value?.items)
  return { activeTab, tabCounts, items, state, actingId, loadItems, openOfficialFill, markDone, markCancelled }
}
