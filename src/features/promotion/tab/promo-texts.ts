/** What the promotion tab says of an attribution, a level and sums of money. */
import { calendarDateKey } from '@/base/dates'
import { toNumber } from '@/base/fields'
import { localText, t } from '@/locale/lookup'
import type { AffiliateAttribution } from '@/model/promotion/affiliate-answers'
import {
  formatMoney,
  type AffiliateCommissionLevel,
  type AffiliateCommissionsAnswer,
  type AmountAnswer,
} from '@/model/promotion/ledger-answers'

function formatAttributionDate(value: number | string | null | undefined): string {
  return value ? calendarDateKey(new Date(value)) || String(value).slice(0, 10) : ''
}

/** "" when there is nothing to tell. */
export function attributionSummary(attribution: AffiliateAttribution | null): string {
  if (!attribution?.agentCode) return ''
  const { agentCode: code, status } = attribution
  if (status === 'candidate') return t('affiliatePromo.attrCandidate', { code })
  if (attribution.effective && status === 'active') return effectiveSummary(attribution)
  if (status === 'expired' || status === 'released') return t('affiliatePromo.attrExpired', { code })
  return attribution.locked ? t('affiliatePromo.attrLocked', { code }) : ''
}

function effectiveSummary({ agentCode: code, ...attribution }: AffiliateAttribution): string {
  if (attribution.repurchaseProtectPermanent || attribution.lockReason === 'repurchase_permanent') {
    return t('affiliatePromo.attrProtectPermanent', { code })
  }
  const protectedUntil = formatAttributionDate(attribution.repurchaseProtectUntil)
  if (protectedUntil) return t('affiliatePromo.attrProtectUntil', { code, date: protectedUntil })
  const date = formatAttributionDate(attribution.bindExpiresAt)
  return t(date ? 'affiliatePromo.attrActiveUntil' : 'affiliatePromo.attrActive', { code, date })
}

export function levelSummary({ enabled, tier, volume, periodMonths }: AffiliateCommissionLevel): string {
  if (enabled === false) return t('affiliatePromo.levelOff')
  return t('affiliatePromo.levelOn', {
    name: (tier && (localText([tier.nameZh, tier.nameEn]) || tier.nameZh || tier.key)) || '—',
    add: toNumber(tier?.addPercent) ?? 0,
    volume: `¥${(toNumber(volume) ?? 0).toFixed(0)}`,
    months: periodMonths ?? 12,
  })
}

/** "RM 12.50" */
export const moneyText = ({ currency, amount }: AmountAnswer): string => `${currency} ${formatMoney(amount)}`

/** What is observed, what can be withdrawn, and what the next withdrawal pays. Currencies stand side by side. */
export function earningTotals({ list = [], summary = {} }: AffiliateCommissionsAnswer, balance?: AmountAnswer) {
  const listCurrency = list[0]?.currency || 'RM'
  const { pendingAmount, availableAmount, availableCurrency, withdrawableAmount, otherPending, otherAvailable } =
    summary
  const money = (currency: string, amount: unknown): AmountAnswer => ({ currency, amount: toNumber(amount) ?? 0 })
  const joined = (main: AmountAnswer, others: AmountAnswer[] = []) =>
    (main.amount === 0 && others.length ? others : [main, ...others]).map(moneyText).join(' + ')
  const available = money(availableCurrency || balance?.currency || listCurrency, availableAmount ?? withdrawableAmount)
  return {
    observing: joined(money(listCurrency, pendingAmount), otherPending),
    withdrawable: joined(available, otherAvailable),
    nextWithdrawal: money(balance?.currency || availableCurrency || 'RM', balance?.amount ?? availableAmount),
  }
}
