/*
 * Shapes of what the settings calls in calls.ts resolve to. Top-level fields are optional and
 * `settings` is partial, so a reader has to cope with gaps.
 */
import type { OcrKeyField, SystemSettings, TranslateSettings } from './settings'

export interface AppConfig {
  enrollmentOrderEnabled?: boolean
  levelTestOpen?: boolean
}

interface OcrQuotaItem {
  id: string
  /** Passports that were read. */
  monthUsed: number
  totalUsed: number
  remainingLabel: string
  freeHint: string
  exhausted: boolean
}

export interface PassportOcrQuota {
  items?: OcrQuotaItem[]
  note?: string
}

export interface SystemSettingsAnswer {
  /**
   * `baiduOcrApiKey` becomes `baiduOcrApiKeyConfigured`: a boolean stands in for the key itself.
   */
  settings?: Partial<SystemSettings & Record<`${OcrKeyField}Configured`, boolean>>
  smsUsage?: { thisHour: number; today: number }
  passportOcrQuota?: PassportOcrQuota
  revision?: number
}

export interface TranslateSettingsAnswer {
  settings?: Partial<TranslateSettings>
  usage?: { dayChars: number; monthChars: number }
  /** Whether the server has keys for them. */
  providers?: { tencent: boolean; aliyun: boolean }
  revision?: number
}

export interface ClearAllAnswer {
  /**
   * A count may be null, which isn't the same as 0.
   */
  counts?: Record<string, number | null>
}
