/** The ledger: what a confirmed payment earns for promoters, and what a refund takes back. */
import { firstText } from '@/base/fields'
import { roundHalfUp } from '@/base/numbers'
import { isPriceTooHigh } from '@/model/enrollment/order-limits'
import { convertTo, USD_TO_RM_RATE } from '@/model/money'
import type { AffiliateCommissionEntry, CommissionResult } from '@/model/promotion/ledger-answers'
import { Users } from '../account/records'
import type { Documents, Stored } from '../core/documents'
import { DAY_MS } from '../core/limits'
import { sumOfOrder, type Order } from '../enrollment/records'
import { yuanPerRinggit } from '../travel/exchange-rate'
import { attributionView } from './attribution'
import {
  AffiliateAgents,
  AffiliateAttributions,
  AffiliateSettings,
  Commissions,
  type AffiliateAgent,
  type Commission,
} from './records'
import { closeWithdrawal } from './withdrawals'

const REFUNDED = '订单退款'
export const AGENT_HAS_LEFT = '代理账号已注销'

const toCents = (amount: number) => Math.round(roundHalfUp(amount, 2) * 100)
const skipped = (reason: string): CommissionResult => ({ skipped: true, reason })

/** Rounded half up. Worked out in whole numbers, since 8.1 % has no exact binary form. */
function percentOf(cents: number, percent: number): number {
  return Math.floor((cents * Math.round(percent * 10_000) + 500_000) / 1_000_000)
}

/** For an order whose payment is confirmed, and only once. The customer must have come by `broughtBy`. */
export function bookCommissions(db: Documents, order: Stored<Order>, broughtBy: number): CommissionResult {
  if (db.collection(Commissions).count({ orderId: order.id })) return skipped('already_exists')
  const attribution = db.collection(AffiliateAttributions).get(order.uid)
  if (!attribution || attribution.status === 'released') return skipped('no_attribution')
  if (attribution.createdAt > broughtBy) return skipped('no_attribution')
  const seller = db.collection(AffiliateAgents).first({ agentCode: attribution.agentCode, status: 'active' })
  if (!seller) return skipped('agent_inactive')
  if (!attributionView(db, attribution).effective) return skipped('no_attribution')
  if (seller.userUid === order.uid) return skipped('self_purchase')
  const price = sumOfOrder(order)
  if (isPriceTooHigh(price)) return skipped('金额异常，不出佣')
  const entries = bookSale(db, order, seller, price)
  return entries.length
    ? { skipped: false, ledgers: entries.map(entry => commissionView(db, entry)) }
    : skipped('zero_amount')
}

/** The seller's entry and their master's; none when the order earns nothing. */
export function bookSale(
  db: Documents,
  order: Stored<Order>,
  seller: Stored<AffiliateAgent>,
  price = sumOfOrder(order),
): Stored<Commission>[] {
  if (!price) return []
  const settings = db.read(AffiliateSettings)
  const { currency, cents } = price
  const ringgitRate = currency === 'USD' ? USD_TO_RM_RATE : 1
  const categoryKey = order.type === 'institution' ? 'institution' : firstText(order.line, 'sub')
  const baseRatePercent =
    settings.categoryRates.find(({ key }) => key === categoryKey)?.ratePercent ?? settings.defaultRatePercent
  const { tier } = levelOf(db, seller.id)
  const ratePercent = Math.min(100, roundHalfUp(baseRatePercent + (tier?.addPercent ?? 0), 4))
  const cap = settings.maxCommissionPerOrder
  const capCents = cap === null ? Infinity : toCents(cap / yuanPerRinggit(db) / ringgitRate)
  const poolCents = Math.min(percentOf(cents, ratePercent), capCents)
  if (poolCents === 0) return []

  const paidAt = order.paidAt ?? Date.now()
  const book = (agent: Stored<AffiliateAgent>, sharePercent: number, agentCents: number) =>
    db.collection(Commissions).insert({
      orderId: order.id,
      orderTitle: order.title,
      categoryKey,
      buyerUid: order.uid,
      agentId: agent.id,
      agentCode: agent.agentCode,
      agentTier: agent.tier,
      splitRole: agent === seller ? 'seller' : 'master_override',
      status: 'pending',
      currency,
      poolCents,
      sharePercent,
      agentCents,
      baseRatePercent,
      levelKey: tier?.key ?? '',
      levelAddPercent: tier?.addPercent ?? 0,
      ratePercent,
      volumeCents: convertTo('RM', price).cents,
      protectsUntil:
        settings.repurchaseProtectMode === 'permanent' ? null : paidAt + settings.repurchaseProtectDays * DAY_MS,
      isRefunded: false,
      voidReason: '',
      withdrawalId: null,
      createdAt: paidAt,
      observedUntil: paidAt + settings.observeDays * DAY_MS,
    })

  if (!settings.hierarchyEnabled || seller.tier === 'master') return [book(seller, 100, poolCents)]
  const subCents = percentOf(poolCents, settings.subAgentSharePercent)
  const sold = book(seller, settings.subAgentSharePercent, subCents)
  // The master gets the rest, so that rounding neither makes nor loses a cent. Without one it stays with the platform.
  const master = findActiveMaster(db, seller.parentAgentCode)
  if (!master || master.userUid === order.uid || subCents === poolCents) return [sold]
  return [sold, book(master, settings.masterAgentSharePercent, poolCents - subCents)]
}

export function findActiveMaster(db: Documents, agentCode: string): Stored<AffiliateAgent> | undefined {
  return db.collection(AffiliateAgents).first({ agentCode, tier: 'master', status: 'active' })
}

/**
 * Tells how many there were. What was paid out, or waits for it, stays as it is, since the money may be on its way: a
 * negative entry lowers the next withdrawal, unless its promoter has left.
 */
export function takeBackCommissions(db: Documents, orderId: number): number {
  const commissions = db.collection(Commissions)
  const entries = commissions.find({ orderId, isRefunded: false })
  for (const { id, ...entry } of entries) {
    commissions.update(id, each => (each.isRefunded = true))
    if (entry.status !== 'paid' && !entry.withdrawalId) {
      voidCommission(db, id, REFUNDED)
      continue
    }
    const hasLeft = !db.collection(AffiliateAgents).get(entry.agentId)
    commissions.insert({
      ...entry,
      status: hasLeft ? 'voided' : 'withdrawable',
      poolCents: -entry.poolCents,
      agentCents: -entry.agentCents,
      isRefunded: true,
      voidReason: hasLeft ? AGENT_HAS_LEFT : `${REFUNDED}，已提现的佣金从下次提现中扣回`,
      withdrawalId: null,
      createdAt: Date.now(),
    })
  }
  return entries.length
}

/** For a commission that was not paid out. The withdrawal that it is in is cancelled, since its sum no longer holds. */
export function voidCommission(db: Documents, id: number, voidReason: string): void {
  const commissions = db.collection(Commissions)
  const withdrawalId = commissions.get(id)?.withdrawalId
  if (withdrawalId) closeWithdrawal(db, withdrawalId, 'cancelled')
  commissions.update(id, entry => Object.assign(entry, { status: 'voided', voidReason }))
}

/** Call it before commissions are listed, summed or withdrawn. */
export function releaseObservedCommissions(db: Documents): void {
  const commissions = db.collection(Commissions)
  for (const { id } of commissions.find({ status: 'pending', observedUntil: { lte: Date.now() } })) {
    commissions.update(id, entry => (entry.status = 'withdrawable'))
  }
}

/** By the promoter's own sales of the last months. They are booked in ringgit; the levels, and `volume`, are in yuan. */
export function levelOf(db: Documents, agentId: number) {
  const { levelEnabled: enabled, levelPeriodMonths: periodMonths, levelTiers } = db.read(AffiliateSettings)
  const since = new Date()
  since.setMonth(since.getMonth() - periodMonths)
  const sales = { agentId, splitRole: 'seller', isRefunded: false, createdAt: { gte: since.getTime() } } as const
  const volume = (db.collection(Commissions).sum('volumeCents', sales) / 100) * yuanPerRinggit(db)
  const reached = levelTiers.filter(({ minAmount }) => enabled && minAmount <= volume)
  return { enabled, tier: reached.sort((a, b) => a.minAmount - b.minAmount).at(-1) ?? null, volume, periodMonths }
}

export function commissionView(db: Documents, entry: Stored<Commission>): AffiliateCommissionEntry {
  const { id, orderId, orderTitle, categoryKey, buyerUid, status, currency, voidReason } = entry
  const { agentId, agentCode, agentTier, splitRole, sharePercent } = entry
  const { baseRatePercent, levelKey, levelAddPercent, ratePercent } = entry
  return {
    ...{ id, orderId, orderTitle, categoryKey, buyerUid, status, currency, voidReason },
    ...{ agentId, agentCode, agentTier, splitRole, sharePercent },
    ...{ baseRatePercent, levelKey, levelAddPercent, ratePercent },
    poolAmount: entry.poolCents / 100,
    agentAmount: entry.agentCents / 100,
    buyerNickName: db.collection(Users).get(buyerUid)?.nickName ?? '',
  }
}
