/** How customers are attributed and commissions worked out. */

export interface AffiliateCategoryRate {
  key: string
  labelZh: string
  ratePercent: number
}

export interface AffiliateLevelTier {
  key: string
  nameZh: string
  nameEn: string
  /** The sales volume at which the level begins, in yuan. */
  minAmount: number
  /** Percentage points on top of a category's rate. */
  addPercent: number
}

export interface AffiliateCommissionSettings {
  /** How long the first code keeps a customer who has not ordered yet. */
  bindWindowDays: number
  repurchaseProtectMode: 'days' | 'permanent'
  repurchaseProtectDays: number
  /** How long a commission waits until it can be withdrawn. */
  observeDays: number
  defaultRatePercent: number
  /** In yuan. */
  maxCommissionPerOrder: number | null
  categoryRates: AffiliateCategoryRate[]
  levelEnabled: boolean
  levelPeriodMonths: number
  levelTiers: AffiliateLevelTier[]
  hierarchyEnabled: boolean
  subAgentSharePercent: number
  masterAgentSharePercent: number
  /** Whether there may be sub-agents without a master. */
  allowPlatformDirectSub: boolean
}

/** Categories and levels keep their names. */
export interface CommissionSettingsChange extends Omit<AffiliateCommissionSettings, 'categoryRates' | 'levelTiers'> {
  categoryRates: Pick<AffiliateCategoryRate, 'key' | 'ratePercent'>[]
  levelTiers: Pick<AffiliateLevelTier, 'key' | 'minAmount' | 'addPercent'>[]
}

export interface CommissionSettingsAnswer {
  settings?: Partial<AffiliateCommissionSettings>
  revision?: number
}

export const COMMISSION_DEFAULTS: Readonly<AffiliateCommissionSettings> = {
  bindWindowDays: 90,
  repurchaseProtectMode: 'days',
  repurchaseProtectDays: 180,
  observeDays: 7,
  defaultRatePercent: 8,
  maxCommissionPerOrder: null,
  categoryRates: [],
  levelEnabled: true,
  levelPeriodMonths: 12,
  levelTiers: [],
  hierarchyEnabled: true,
  subAgentSharePercent: 75,
  masterAgentSharePercent: 25,
  allowPlatformDirectSub: true,
}

export function sharesAddUp(subPercent: number, masterPercent: number): boolean {
  const sum = Number((subPercent + masterPercent).toFixed(6))
  return sum >= 99.99 && sum <= 100.01
}
