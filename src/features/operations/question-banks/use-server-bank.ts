/** Keeps the server's copy of the selected bank in step with the one that is built into the app. */
import { latestOnly } from '@/base/latest'
import type { BankStatusAnswer } from '@/model/level-test/bank-answers'
import type { CefrBank } from '@/model/level-test/banks/built-in-banks'
import { CEFR_SECTION_KEYS } from '@/model/level-test/sections'
import { showDialog, showToast, whileLoading } from '@/phone/layers/feedback'
import { cacheApprovedPoolIds } from '@/records/level-test/approved-ids'
import { getBuiltInCefrBank } from '@/records/level-test/paper'
import { useAction, wordsOf } from '@/ui/use-action'
import { countLostApprovals, fetchBankStatus, listLocalBankQuestions, seedLocalBank } from './bank-calls'
import type { Bands } from './bands/use-bands'

export type ServerBank = ReturnType<typeof useServerBank>

/** Above 0 when the app's own bank is newer, below 0 when the copy is. One of unknown age counts as up to date. */
function leadOf({ bankRevision: own }: CefrBank, { bankRevision: copied }: BankStatusAnswer): number {
  return own === undefined || copied === null ? 0 : own - copied
}

/** Only some servers keep the audit of unchanged questions, and those can tell. */
async function lostApprovalsOf(bankKey: string, builtIn: CefrBank, { poolSize }: BankStatusAnswer): Promise<number> {
  return poolSize && countLostApprovals(bankKey, builtIn).catch(() => poolSize)
}

const lossText = (count?: number) =>
  `${count ? `${count} 题` : '全部题目'}的审核将失效，重新通过之前，家长可能无法进行该年龄段的评测`

function seedOf(bankKey: string): CefrBank | undefined {
  const bank = getBuiltInCefrBank(bankKey)
  return bank?.questions.length ? bank : undefined
}

export function useServerBank({ apiBankKey }: Bands) {
  const sync = useAction()
  const approvedIdsRun = latestOnly()
  let isSeeding = false

  /** Gives the key of the bank once its copy is ready for work, else "". A copy that can't be read is never replaced. */
  async function ensureServerBank({ showsLoading = false } = {}): Promise<string> {
    const bankKey = apiBankKey.value
    const builtIn = seedOf(bankKey)
    try {
      const status = await fetchBankStatus(bankKey)
      const differs = !!builtIn && leadOf(builtIn, status) > 0
      if (status.poolSize > 0 && !differs) return bankKey
      if (!builtIn) showToast('暂无题库数据')
      if (!builtIn || isSeeding) return ''
      isSeeding = true
      const seed = () => seedLocalBank(bankKey, builtIn).finally(() => (isSeeding = false))
      await (showsLoading ? whileLoading(differs ? '覆盖同步题库…' : '同步题库…', seed) : seed())
      if (differs) showToast('题库已覆盖同步，请重新审核通过', { duration: 2500 })
      return bankKey
    } catch (error) {
      showToast(wordsOf(error) || '同步题库失败')
      return ''
    }
  }

  function onManualSyncBank(reload: () => Promise<unknown>): void {
    if (isSeeding) return
    const bankKey = apiBankKey.value
    const builtIn = seedOf(bankKey)
    if (!builtIn) return showToast('本地暂无题库，请先运行导入命令')
    void sync.act(
      async () => {
        // Some servers fail here while they have no copy yet.
        const status = await fetchBankStatus(bankKey).catch(() => undefined)
        if (status && leadOf(builtIn, status) < 0) return showToast('服务器的题库更新，请先更新应用')
        const lost = status && (await lostApprovalsOf(bankKey, builtIn, status))
        if (lost !== 0 && !(await showDialog({ title: '同步题库', text: lossText(lost) }))) return
        await whileLoading('同步题库…', () => seedLocalBank(bankKey, builtIn))
        const isKept = lost === 0 && status!.poolSize > 0
        showToast(isKept ? '已同步最新题库' : '已同步最新题库，请重新审核通过', { duration: 2800 })
        await reload()
      },
      { failed: '同步失败' },
    )
  }

  /** So that a test on this phone follows the audit. After any failure the stored ids stay as they were. */
  async function cacheApprovedPoolIdsForExam(bankKey: string): Promise<void> {
    const isCurrent = approvedIdsRun.begin()
    const poolIds: string[] = []
    for (const section of CEFR_SECTION_KEYS) {
      const query = { section, auditFilter: 'approved', limit: 500, offset: 0 } as const
      const page = await listLocalBankQuestions(bankKey, query).catch(() => undefined)
      if (!page || !isCurrent()) return
      poolIds.push(...page.list.map(question => question.poolId))
    }
    cacheApprovedPoolIds(bankKey, poolIds)
  }

  return { ensureServerBank, onManualSyncBank, syncingBank: sync.busy, cacheApprovedPoolIdsForExam }
}
