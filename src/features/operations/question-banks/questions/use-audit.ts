/** What an administrator does with the questions of the list. */
import { atLeastZero } from '@/base/fields'
import { approveOneQuestion, deleteQuestion, restoreQuestion, sendToCorrection } from '@/model/level-test/calls'
import { isAuditApproved, type CefrQuestion } from '@/model/level-test/questions'
import { showActionSheet, showDialog, showToast, type ToastOptions } from '@/phone/layers/feedback'
import { send } from '@/session/auth-request'
import { useAction, wordsOf } from '@/ui/use-action'
import { approveLocalBankQuestionsBulk } from '../bank-calls'
import type { BankManager } from '../bank-manager'

export const BRIEFLY: ToastOptions = { duration: 1200 }

export function useAudit({ list, serverBank, feedback }: BankManager) {
  const { listFilter, questions, pageIndex } = list
  const approving = useAction<string>()

  /** Not a `useAction`: several cards may be at work side by side. */
  async function onServer(
    work: (bankKey: string) => Promise<unknown>,
    {
      failed = '操作失败',
      showsLoading = false,
      toast,
    }: { failed?: string; showsLoading?: boolean; toast?: ToastOptions },
  ): Promise<void> {
    // Without a bank key the work is not started. Failures of the work end here as a toast, so
    // callers see a resolved promise either way.
    const bankKey = await serverBank.ensureServerBank({ showsLoading })
    if (bankKey) await work(bankKey).catch(error => showToast(wordsOf(error) || failed, toast))
  }

  /** When the word has faded the cards leave, unless the filter shown by then is `staysUnder`. */
  function settleCards(
    poolIds: readonly string[],
    text: string,
    staysUnder: readonly string[],
    fields: Partial<CefrQuestion>,
  ): void {
    // The filter is read inside the callback, because it may have been switched while the word was
    // showing.
    feedback.showCardFeedback(poolIds, text, () => {
      const stays = staysUnder.includes(listFilter.value)
      if (stays) list.changeCards(poolIds, fields)
      else list.removeCards(poolIds)
      // The next cards move up into the page. Only "all" goes on holding what is approved.
      const isStillListed = stays || (listFilter.value === 'all' && fields.auditApproved)
      // Approving under "all" removes the card and refreshes only the totals, until the page is
      // empty and has to be loaded. Under "unaudited" each approval loads the page again.
      if (isStillListed && questions.value.length > 0) void list.refreshFilterTotals()
      else void list.loadQuestions()
    })
  }

  // The time is this device's and fills the card until the list is next loaded. Under any filter
  // but these two the cards leave.
  function settleApproved(poolIds: readonly string[]): void {
    const fields = { auditApproved: true, auditPassAt: new Date().toISOString(), pendingCorrection: false }
    settleCards(poolIds, '✓ 已通过', ['approved', 'pending'], fields)
  }

  // Also decides which cards `approveCurrentPage` sends, so the bulk approval covers exactly the
  // cards that show the button.
  const showPassBtn = (question: CefrQuestion) =>
    listFilter.value !== 'pending' && !!question.poolId && !isAuditApproved(question)

  function approveQuestion({ poolId }: CefrQuestion): void {
    const approve = async (bankKey: string) => {
      await send(approveOneQuestion, { bankKey, poolId })
      settleApproved([poolId])
    }
    // The pool id as mark lets `approvingId` tell which card is at work.
    void approving.act(() => onServer(approve, { toast: BRIEFLY }), { mark: poolId })
  }

  async function approveCurrentPage(): Promise<void> {
    const poolIds = questions.value.filter(showPassBtn).map(question => question.poolId)
    if (!poolIds.length) return showToast('当前页无可通过题目')
    // The ids that the server reports as approved are settled. Those that were sent stand in only
    // when the answer names none.
    await onServer(
      async bankKey => settleApproved((await approveLocalBankQuestionsBulk(bankKey, { poolIds })).poolIds ?? poolIds),
      { failed: '批量通过失败', toast: BRIEFLY },
    )
  }

  // Always works on the "unaudited" query, whatever filter is shown, so it reaches questions
  // beyond the present page.
  function approveAllUnaudited(): Promise<void> {
    const query = list.buildQueryForFilter('unaudited')
    return onServer(
      async bankKey => {
        const count = atLeastZero((await approveLocalBankQuestionsBulk(bankKey, { query })).count)
        if (!count) return showToast('没有待通过题目', BRIEFLY)
        // Cancels the waiting timers first, since their callbacks would still remove cards from,
        // or reload, the list that is about to be loaded afresh.
        feedback.clearCardFeedback()
        await list.loadFirstPage()
        showToast(`已通过 ${count} 题`, { duration: 1000 })
      },
      { failed: '全部通过失败', toast: BRIEFLY },
    )
  }

  function onApproveHold(): void {
    void approving.act(async () => {
      const choice = await showActionSheet(['通过当前页', '全部通过'])
      await (choice === 0 ? approveCurrentPage() : approveAllUnaudited())
    })
  }

  // The card stays only under "pending". Elsewhere it leaves and the page is loaded again, under
  // "all" too, because these fields carry no approval.
  function markQuestionPending({ poolId }: CefrQuestion): Promise<void> {
    return onServer(
      async bankKey => {
        await send(sendToCorrection, { bankKey, poolId })
        settleCards([poolId], '✓ 已移入待修正', ['pending'], { pendingCorrection: true })
      },
      { showsLoading: true },
    )
  }

  // No filter keeps the card, so it leaves even under "all", and the following load brings it back
  // where it belongs.
  function restoreQuestionPending({ poolId }: CefrQuestion): Promise<void> {
    return onServer(
      async bankKey => {
        await send(restoreQuestion, { bankKey, poolId })
        settleCards([poolId], '✓ 已恢复到题库', [], {})
      },
      { failed: '恢复失败', toast: BRIEFLY },
    )
  }

  function removeQuestion({ poolId, seq }: CefrQuestion): Promise<void> {
    return onServer(
      async bankKey => {
        const text = `确定删除 #${seq ?? '—'} 吗？删除后同板块序号将自动重排`
        if (!(await showDialog({ title: '删除题目', text }))) return
        await send(deleteQuestion, { bankKey, poolId })
        // Deleting the only card of a later page would leave that page empty, so it steps back
        // before loading: from index 2 to 1, for example.
        if (questions.value.length === 1 && pageIndex.value > 0) pageIndex.value--
        showToast('已删除并重排序号', { icon: 'success' })
        // A full load is needed because the other questions of the section get new numbers.
        await list.loadQuestions()
      },
      { failed: '删除失败', showsLoading: true },
    )
  }

  return {
    approvingId: approving.busyWith,
    showPassBtn,
    approveQuestion,
    onApproveHold,
    markQuestionPending,
    restoreQuestionPending,
    removeQuestion,
  }
}
