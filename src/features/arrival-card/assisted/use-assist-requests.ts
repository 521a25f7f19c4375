import { ref, shallowRef } from 'vue'
import { isOutdated } from '@/api/api-error'
import { appEventBus } from '@/base/event-bus'
import { atLeastZero, isRecord, toList } from '@/base/fields'
import { t } from '@/locale/lookup'
import type { AssistState, MdacAssistSubmission } from '@/model/arrival-card/answers'
import { listAssistRequests, settleAssistRequest } from '@/model/arrival-card/calls'
import { askForText, showToast } from '@/phone/layers/feedback'
import { pushPage } from '@/phone/pages'
import { saveMdacPendingSubmit } from '@/records/arrival-card/drafts'
import { send } from '@/session/auth-request'
import { useAction } from '@/ui/use-action'
import { useLoader } from '@/ui/use-loader'

export function useAssistRequests() {
  const activeTab = ref<AssistState>('pending')
  const tabCounts = shallowRef<Record<AssistState, number>>({ pending: 0, done: 0, cancelled: 0 })
  const { act, busyWith: actingId } = useAction<number>()

  const {
    data,
    state,
    load: loadItems,
  } = useLoader(() => send(listAssistRequests, { status: activeTab.value }), {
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
    if (!isRecord(form)) showToast(t('familyMdac.requestWithoutForm'))
    else if (!saveMdacPendingSubmit(form)) showToast(t('familyMdac.couldNotLoadTheForm'))
    else void pushPage('/subPkg/mdac-webview/mdac-webview?autofill=1')
  }

  async function settle(
    id: number,
    outcome: { status: 'cancelled' } | { status: 'done'; mdacPin: string },
  ): Promise<void> {
    await send(settleAssistRequest, { id, ...outcome }).catch(refusal => {
      // Somebody else has settled it.
      if (isOutdated(refusal)) void loadItems()
      throw refusal
    })
    showToast(t('familyMdac.updated'), { icon: 'success' })
    await loadItems()
  }

  async function markDone({ id }: MdacAssistSubmission): Promise<void> {
    const pin = await askForText({
      title: t('familyMdac.markAsDone'),
      placeholder: t('familyMdac.pinHint'),
      maxLength: 64,
      about: id,
    })
    if (pin !== null) await act(() => settle(id, { status: 'done', mdacPin: pin.trim() }), { mark: id })
  }

  function markCancelled({ id }: MdacAssistSubmission): Promise<boolean> {
    return act(() => settle(id, { status: 'cancelled' }), {
      mark: id,
      confirm: {
        title: t('familyMdac.cancelThisRequest'),
        text: t('familyMdac.cancelRequestQuestion'),
        confirmText: t('familyMdac.cancelIt'),
        cancelText: t('familyMdac.back'),
        isHarmful: true,
      },
    })
  }

  const items = () => toList(data.value?.items)
  return { activeTab, tabCounts, items, state, actingId, loadItems, openOfficialFill, markDone, markCancelled }
}
