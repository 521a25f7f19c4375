/** A withdrawal holds the commissions that it pays, so that no other one can pay them too. */
import type { AffiliateWithdrawal, AmountAnswer } from '@/model/promotion/ledger-answers'
import { Users } from '../account/records'
import type { Documents, Stored } from '../core/documents'
import { Commissions, Withdrawals, type AffiliateAgent, type Withdrawal } from './records'

/** In the order in which they are withdrawn. */
export const CURRENCIES = ['RM', 'USD'] as const

/** The commissions that are in no withdrawal yet, added up for each currency. Below 0 while a refund is still to be deducted. */
export function totalsOf(db: Documents, agentId: number, status: 'pending' | 'withdrawable'): AmountAnswer[] {
  return CURRENCIES.map(currency => ({
    currency,
    amount: db.collection(Commissions).sum('agentCents', { agentId, status, currency, withdrawalId: null }) / 100,
  })).filter(({ amount }) => amount !== 0)
}

/** What the next withdrawal would pay. */
export function balanceOf(db: Documents, agentId: number, asked?: string | null): AmountAnswer {
  const free = totalsOf(db, agentId, 'withdrawable').filter(({ currency }) => !asked || currency === asked)
  return free.find(({ amount }) => amount > 0) ?? { currency: 'RM', amount: 0 }
}

/** Null when there is nothing to withdraw. */
export function openWithdrawal(
  db: Documents,
  agent: Stored<AffiliateAgent>,
  asked?: string | null,
): Stored<Withdrawal> | null {
  const { id: agentId, agentCode, userUid } = agent
  const commissions = db.collection(Commissions)
  return db.transaction(() => {
    const { currency, amount } = balanceOf(db, agentId, asked)
    if (amount <= 0) return null
    const entries = commissions.find({ agentId, status: 'withdrawable', currency, withdrawalId: null })
    const withdrawal = db.collection(Withdrawals).insert({
      agentId,
      agentCode,
      userUid,
      status: 'pending',
      currency,
      cents: entries.reduce((sum, { agentCents }) => sum + agentCents, 0),
      ledgerCount: entries.length,
      rejectReason: '',
      createdAt: Date.now(),
    })
    for (const { id } of entries) commissions.update(id, entry => (entry.withdrawalId = withdrawal.id))
    return withdrawal
  })
}

/** False, and nothing happens, when it does not wait any more. Commissions that it doesn't pay are free again. */
export function closeWithdrawal(
  db: Documents,
  id: number,
  status: 'paid' | 'rejected' | 'cancelled',
  rejectReason = '',
): boolean {
  const withdrawals = db.collection(Withdrawals)
  const commissions = db.collection(Commissions)
  if (withdrawals.get(id)?.status !== 'pending') return false
  db.transaction(() => {
    withdrawals.update(id, withdrawal => Object.assign(withdrawal, { status, rejectReason }))
    for (const held of commissions.find({ withdrawalId: id })) {
      commissions.update(held.id, entry =>
        Object.assign(entry, status === 'paid' ? { status } : { withdrawalId: null }),
      )
    }
  })
  return true
}

export function withdrawalView(db: Documents, withdrawal: Stored<Withdrawal>): AffiliateWithdrawal {
  const { id, status, currency, cents, ledgerCount, userUid, agentCode, rejectReason } = withdrawal
  const { nickName: agentNickName = '', phone: agentPhone = '' } = db.collection(Users).get(userUid) ?? {}
  return {
    id,
    status,
    currency,
    amount: cents / 100,
    ledgerCount,
    userUid,
    agentCode,
    agentNickName,
    agentPhone,
    rejectReason,
  }
}
