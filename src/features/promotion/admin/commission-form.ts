/** The commission settings while they are edited: every number is the text of its input. */
import { toList, toNumber } from '@/base/fields'
import { sharesAddUp, type AffiliateCommissionSettings } from '@/model/promotion/commission-settings'

export type CommissionForm = ReturnType<typeof toCommissionForm>

const textOf = (value: unknown, inPlaceOfZero = 0) => String(toNumber(value) || inPlaceOfZero)

export function toCommissionForm(settings: Partial<AffiliateCommissionSettings>) {
  return {
    bindWindowDays: textOf(settings.bindWindowDays, 90),
    repurchaseProtectMode: settings.repurchaseProtectMode === 'permanent' ? 'permanent' : 'days',
    repurchaseProtectDays: textOf(settings.repurchaseProtectDays),
    observeDays: textOf(settings.observeDays),
    defaultRatePercent: textOf(settings.defaultRatePercent),
    maxCommissionPerOrder: String(toNumber(settings.maxCommissionPerOrder) ?? ''),
    categoryRates: toList(settings.categoryRates).map(rate => ({ ...rate, ratePercent: textOf(rate.ratePercent) })),
    levelEnabled: settings.levelEnabled !== false,
    levelPeriodMonths: textOf(settings.levelPeriodMonths, 12),
    levelTiers: toList(settings.levelTiers).map(tier => ({
      ...tier,
      minAmount: textOf(tier.minAmount),
      addPercent: textOf(tier.addPercent),
    })),
    hierarchyEnabled: settings.hierarchyEnabled !== false,
    subAgentSharePercent: textOf(settings.subAgentSharePercent),
    masterAgentSharePercent: textOf(settings.masterAgentSharePercent),
    allowPlatformDirectSub: settings.allowPlatformDirectSub !== false,
  }
}

/** "" when the form may be sent. The shares are checked also while the hierarchy is switched off. */
export function refusalOf(form: CommissionForm): string {
  const [sub, master] = [Number(form.subAgentSharePercent), Number(form.masterAgentSharePercent)]
  if (!Number.isFinite(sub) || !Number.isFinite(master)) return '请填写有效的层级分成'
  if (!sharesAddUp(sub, master)) return '小代理+大代理须等于 100%'
  // Sent as it is, a mistyped cap would arrive as no cap at all.
  return Number.isFinite(Number(form.maxCommissionPerOrder)) ? '' : '请填写有效的单笔佣金封顶'
}

export function toSettingsBody(form: CommissionForm) {
  return {
    ...form,
    bindWindowDays: Number(form.bindWindowDays),
    repurchaseProtectDays: Number(form.repurchaseProtectDays),
    observeDays: Number(form.observeDays),
    defaultRatePercent: Number(form.defaultRatePercent),
    maxCommissionPerOrder: toNumber(form.maxCommissionPerOrder),
    categoryRates: form.categoryRates.map(({ key, ratePercent }) => ({ key, ratePercent: Number(ratePercent) })),
    levelPeriodMonths: Number(form.levelPeriodMonths),
    levelTiers: form.levelTiers.map(({ key, nameZh, nameEn, minAmount, addPercent }) => ({
      key,
      nameZh,
      nameEn,
      minAmount: toNumber(minAmount) ?? 0,
      addPercent: toNumber(addPercent) ?? 0,
    })),
    subAgentSharePercent: Number(form.subAgentSharePercent),
    masterAgentSharePercent: Number(form.masterAgentSharePercent),
  }
}
