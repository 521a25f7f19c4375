import { toNumber } from '@/base/fields'
import { formatMoney, type AffiliateCommissionEntry, type CommissionResult } from '@/model/promotion/ledger-answers'

const SKIPPED: Readonly<Record<string, string>> = {
  no_attribution: '已支付，无有效归属不出佣',
  agent_inactive: '已支付，代理未激活不出佣',
  self_purchase: '已支付，自推自买不出佣',
  zero_amount: '已支付，金额为 0 不出佣',
  already_exists: '已支付，佣金单已存在',
}

/** What marking an order as paid has booked. */
export function commissionToast(commission: CommissionResult | undefined): string {
  if (!commission) return '已更新'
  const { skipped, reason = '', ledgers, ledger } = commission
  if (skipped) return SKIPPED[reason] ?? `已支付（${reason || '跳过出佣'}）`
  if (ledgers && ledgers.length > 1) return splitText(ledgers)
  const entry = ledgers?.[0] ?? ledger
  if (!entry) return '已支付'
  const level = entry.levelAddPercent > 0 ? ` · ${entry.levelKey}+${entry.levelAddPercent}pt` : ''
  return `已出佣 ${entry.currency || 'RM'} ${formatMoney(entry.agentAmount)}（${entry.ratePercent}%${level}）`
}

function splitText(entries: readonly AffiliateCommissionEntry[]): string {
  const sum = entries.reduce((total, { agentAmount }) => total + (toNumber(agentAmount) ?? 0), 0)
  const parts = entries.map(
    ({ splitRole, agentAmount }) => (splitRole === 'master_override' ? '大' : '小') + formatMoney(agentAmount),
  )
  return `已拆分 ${entries[0]?.currency || 'RM'} ${formatMoney(sum)}（${parts.join(' + ')}）`
}
