/** The commission settings while they are edited: every number is the text of its input. */
import { toList, toNumber } from '@/base/fields'
import { sharesAddUp, type AffiliateCommissionSettings } from '@/model/promotion/commission-settings'
import { readTypedAmount } from '@/model/tuition/price'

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
  const shares = [form.subAgentSharePercent, form.masterAgentSharePercent]
  if (shares.some(text => readTypedAmount(text) === null)) return '请填写有效的层级分成'
  const misspelt = typedNumbersOf(form).find(text => readTypedAmount(text) === null)
  if (misspelt !== undefined) return `“${misspelt}”不是有效数字，请填写 8 或 8.5 这样的数字`
  const isWhole = sharesAddUp(numberIn(form.subAgentSharePercent), numberIn(form.masterAgentSharePercent))
  return isWhole ? '' : '小代理+大代理须等于 100%'
}

const numberIn = (typed: string) => Number(readTypedAmount(typed) ?? NaN)

function typedNumbersOf(form: CommissionForm): string[] {
  const { bindWindowDays, repurchaseProtectDays, observeDays, levelPeriodMonths, ...others } = form
  return [
    ...[bindWindowDays, repurchaseProtectDays, observeDays, levelPeriodMonths],
    ...[others.defaultRatePercent, others.maxCommissionPerOrder],
    ...others.categoryRates.map(rate => rate.ratePercent),
    ...others.levelTiers.flatMap(tier => [tier.minAmount, tier.addPercent]),
  ]
}

export function toSettingsBody(form: CommissionForm) {
  return {
    ...form,
    repurchaseProtectMode: form.repurchaseProtectMode as AffiliateCommissionSettings['repurchaseProtectMode'],
    bindWindowDays: numberIn(form.bindWindowDays),
    repurchaseProtectDays: numberIn(form.repurchaseProtectDays),
    observeDays: numberIn(form.observeDays),
    defaultRatePercent: numberIn(form.defaultRatePercent),
    maxCommissionPerOrder: form.maxCommissionPerOrder.trim() ? numberIn(form.maxCommissionPerOrder) : null,
    categoryRates: form.categoryRates.map(({ key, ratePercent }) => ({ key, ratePercent: numberIn(ratePercent) })),
    levelPeriodMonths: numberIn(form.levelPeriodMonths),
    levelTiers: form.levelTiers.map(({ key, nameZh, nameEn, minAmount, addPercent }) => ({
      key,
      nameZh,
      nameEn,
      minAmount: numberIn(minAmount),
      addPercent: numberIn(addPercent),
    })),
    subAgentSharePercent: numberIn(form.subAgentSharePercent),
    masterAgentSharePercent: numberIn(form.masterAgentSharePercent),
  }
}
