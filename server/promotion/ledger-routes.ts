/** Commissions and withdrawals: a promoter's own, and all of them for administrators. */
import {
  listCommissions,
  listOwnCommissions,
  listOwnWithdrawals,
  listWithdrawals,
  markWithdrawalPaid,
  rejectWithdrawal,
  releaseCommission,
  requestWithdrawal,
} from '@/model/promotion/calls'
import type { AffiliateCommissionSummary } from '@/model/promotion/ledger-answers'
import { Users } from '../account/records'
import { on } from '../core/calls'
import { oneOf, optional, readInput } from '../core/input'
import { ApiProblem, localeOf, notFound } from '../core/problem'
import type { Routes } from '../core/services'
import { titleIn } from '../enrollment/orders'
import { Orders } from '../enrollment/records'
import { commissionView, levelOf, releaseObservedCommissions } from './commissions'
import { AffiliateAgents, Commissions, Withdrawals } from './records'
import { readId, readListQuery, readReason, requireActiveAgent, statusHasChanged } from './requests'
import { balanceOf, closeWithdrawal, CURRENCIES, openWithdrawal, totalsOf, withdrawalView } from './withdrawals'

const COMMISSION_STATUSES = ['pending', 'withdrawable', 'voided', 'paid'] as const
const WITHDRAWAL_STATUSES = ['pending', 'paid', 'rejected', 'cancelled'] as const

const routes: Routes = (app, { db }) => {
  const commissions = db.collection(Commissions)
  const withdrawals = db.collection(Withdrawals)

  /** Phones show the observed sum in the currency of the list's first entry. */
  function summaryOf(agentId: number, listCurrency = 'RM'): AffiliateCommissionSummary {
    const pending = totalsOf(db, agentId, 'pending')
    const free = totalsOf(db, agentId, 'withdrawable')
    const available = free.find(({ amount }) => amount > 0) ?? free[0] ?? { currency: 'RM', amount: 0 }
    return {
      pendingAmount: pending.find(({ currency }) => currency === listCurrency)?.amount ?? 0,
      otherPending: pending.filter(({ currency }) => currency !== listCurrency),
      availableAmount: available.amount,
      availableCurrency: available.currency,
      withdrawableAmount: available.amount,
      otherAvailable: free.filter(total => total !== available),
    }
  }

  on(app, listOwnCommissions, async request => {
    const { id: agentId } = requireActiveAgent(db, request)
    const { status, paging } = readListQuery(request, COMMISSION_STATUSES)
    releaseObservedCommissions(db)
    const list = commissions.find({ agentId, status }, paging).map(entry => {
      const order = db.collection(Orders).get(entry.orderId)
      const view = commissionView(db, entry)
      // The books outlive orders that staff have cleared.
      return order ? { ...view, orderTitle: titleIn(localeOf(request), order) } : view
    })
    return {
      list,
      summary: summaryOf(agentId, list[0]?.currency),
      level: levelOf(db, agentId),
    }
  })

  on(app, listOwnWithdrawals, async request => {
    const { id: agentId } = requireActiveAgent(db, request)
    const { status, paging } = readListQuery(request, WITHDRAWAL_STATUSES)
    releaseObservedCommissions(db)
    const list = withdrawals.find({ agentId, status }, paging).map(each => withdrawalView(db, each))
    return { list, balance: balanceOf(db, agentId) }
  })

  on(app, requestWithdrawal, async request => {
    const agent = requireActiveAgent(db, request)
    const { currency } = readInput(request.body, { currency: optional(oneOf(CURRENCIES)) })
    releaseObservedCommissions(db)
    // Sent again because the answer was lost.
    const waiting = () => currency && withdrawals.first({ agentId: agent.id, status: 'pending', currency })
    const withdrawal = openWithdrawal(db, agent, currency) ?? waiting()
    if (!withdrawal) throw new ApiProblem(409, 'NO_BALANCE', ['暂无可提现佣金', 'There is nothing to withdraw'])
    return { withdrawal: withdrawalView(db, withdrawal) }
  })

  on(app, listCommissions, async request => {
    const { status, paging } = readListQuery(request, COMMISSION_STATUSES)
    releaseObservedCommissions(db)
    return {
      list: commissions.find({ status }, paging).map(entry => {
        const agent = db.collection(AffiliateAgents).get(entry.agentId)
        const agentNickName = agent && db.collection(Users).get(agent.userUid)?.nickName
        return { ...commissionView(db, entry), agentNickName }
      }),
    }
  })

  on(app, releaseCommission, async request => {
    const entry = commissions.get(readId(request))
    if (!entry) throw notFound()
    if (entry.status === 'voided' || entry.status === 'paid') throw statusHasChanged
    commissions.update(entry.id, each => (each.status = 'withdrawable'))
    return { ok: true }
  })

  on(app, listWithdrawals, async request => {
    const { status, paging } = readListQuery(request, WITHDRAWAL_STATUSES)
    return {
      list: withdrawals.find({ status }, paging).map(each => withdrawalView(db, each)),
    }
  })

  function decide(id: number, status: 'paid' | 'rejected', reason = '') {
    if (!withdrawals.get(id)) throw notFound()
    if (!closeWithdrawal(db, id, status, reason)) throw statusHasChanged
    return { ok: true }
  }
  on(app, markWithdrawalPaid, async request => decide(readId(request), 'paid'))
  on(app, rejectWithdrawal, async request => decide(readId(request), 'rejected', readReason(request)))
}

export default routes
