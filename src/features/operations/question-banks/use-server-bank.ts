/** Keeps the server's copy of the selected bank in step with the one that is built into the app. */
import { latestOnly } from '@/base/latest'
import type { BankStatusAnswer } from '@/model/level-test/bank-answers'
import type { CefrBank } from '@/model/level-test/banks/built-in-banks'
import { CEFR_SECTION_KEYS } from '@/model/level-test/sections'
import { showToast, whileLoading } from '@/phone/layers/feedback'
import { cacheApprovedPoolIds } from '@/records/level-test/approved-ids'
import { getBuiltInCefrBank } from '@/records/level-test/paper'
import { useAction, wordsOf } from '@/ui/use-action'
import { fetchBankStatus, listLocalBankQuestions, seedLocalBank } from './bank-calls'
import type { Bands } from './bands/use-bands'

export type ServerBank = ReturnType<typeof useServerBank>

/** Known revisions decide alone, or deleting one question would replace the copy and lose every approval. */
function copiesDiffer(builtIn: CefrBank, { poolSize, bankRevision }: BankStatusAnswer): boolean {
  if (builtIn.bankRevision !== undefined && bankRevision !== null) return builtIn.bankRevision !== bankRevision
  return poolSize > 0 && poolSize !== builtIn.questions.length
}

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
      const differs = !!builtIn && copiesDiffer(builtIn, status)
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
        await whileLoading('同步题库…', () => seedLocalBank(bankKey, builtIn))
        showToast('已同步最新题库，请重新审核通过', { duration: 2800 })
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
