import { expect, test } from 'vitest'
import type { CommissionResult } from '@/model/promotion/ledger-answers'
import { commissionToast } from './commission-toast'

test.each([
  [undefined, '已更新'],
  [{ ledgers: [] }, '已支付'],
  [{ skipped: true }, '已支付（跳过出佣）'],
  [{ skipped: true, reason: 'paused' }, '已支付（paused）'],
  [{ ledgers: [], ledger: { currency: 'USD', agentAmount: '8.5', ratePercent: 8 } }, '已出佣 USD 8.50（8%）'],
  [
    { ledgers: [{ agentAmount: 20 }, { agentAmount: 10, splitRole: 'master_override' }] },
    '已拆分 RM 30.00（小20.00 + 大10.00）',
  ],
])('%j is told as %s', (commission, toast) => expect(commissionToast(commission as CommissionResult)).toBe(toast))
