/** What administrators set for the whole platform, and what everybody may know of it. */
import { call, type NoFields } from '@/base/calls'
import type { OcrKeyField, SettingOf, SystemSettings, TranslateSettings } from './settings'
import type {
  AppConfig,
  ClearAllAnswer,
  PassportOcrQuota,
  SystemSettingsAnswer,
  TranslateSettingsAnswer,
} from './settings-answers'

export const readAppConfig = call<NoFields, AppConfig>('GET', '/app/config')

/** A mistyped number goes as a text, for the server to refuse. An access key that is left out stays. */
export type SystemSettingsChange = Partial<
  Omit<SystemSettings, SettingOf<number> | 'passportOcrProviderOrder'> &
    Record<SettingOf<number>, number | string> &
    Record<OcrKeyField, string> & {
      /** The first is tried first: "tencent,baidu", or a list. */
      passportOcrProviderOrder: string | readonly string[]
    }
>
export const readSystemSettings = call<NoFields, SystemSettingsAnswer>('GET', '/admin/system-settings')
export const saveSystemSettings = call<SystemSettingsChange & { revision?: number }, SystemSettingsAnswer>(
  'PUT',
  '/admin/system-settings',
)
export const readOcrQuota = call<NoFields, PassportOcrQuota>('GET', '/admin/passport-ocr-quota')

export const readTranslateSettings = call<NoFields, TranslateSettingsAnswer>('GET', '/admin/translate-settings')
export const saveTranslateSettings = call<TranslateSettings & { revision?: number }, TranslateSettingsAnswer>(
  'PUT',
  '/admin/translate-settings',
)

// Each deletes one kind of record for everybody. Chats, favourites and orders have theirs with their subject.
export const clearAllReviews = call<{ confirm: true }, ClearAllAnswer>('POST', '/admin/clear-all-user-reviews')
export const clearAllTestResults = call<{ confirm: true }, ClearAllAnswer>(
  'POST',
  '/admin/cefr/clear-all-assessment-results',
)
export const clearAllAudits = call<{ confirm: true }, ClearAllAnswer>('POST', '/admin/clear-all-audit-records')
