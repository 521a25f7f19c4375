/** The working copies of the settings page, from the server's records and back. */
import { toNumber } from '@/base/fields'
import type { SystemSettingsChange } from '@/model/system-settings/calls'
import {
  OCR_KEY_FIELDS,
  providerList,
  SYSTEM_SETTINGS_DEFAULTS,
  TRANSLATE_SETTINGS_DEFAULTS,
  type OcrKeyField,
  type SettingOf,
  type SystemSettings,
  type TranslateSettings,
} from '@/model/system-settings/settings'

export type NumberField = SettingOf<number>

/** A number is text once somebody has typed it. Fields that this app doesn't know go back as they came. */
export type SettingsForm = Omit<SystemSettings, NumberField> &
  Record<NumberField, number | string> &
  Record<OcrKeyField, string> &
  Partial<Record<`${OcrKeyField}Configured`, boolean>>

const isKeyField = (name: string) => OCR_KEY_FIELDS.some(field => field === name)
const orDefault = (names: string[], fallback: readonly string[]) => (names.length ? names : [...fallback])

export function withoutKeys<Fields extends object>(record: Fields): Fields {
  return Object.fromEntries(Object.entries(record).filter(([name]) => !isKeyField(name))) as Fields
}

export function toSettingsForm(settings: Partial<SystemSettings> = {}): SettingsForm {
  const { passportOcrProviderOrder, tencentOcrRegion } = SYSTEM_SETTINGS_DEFAULTS
  return {
    ...SYSTEM_SETTINGS_DEFAULTS,
    ...settings,
    ...(Object.fromEntries(OCR_KEY_FIELDS.map(name => [name, ''])) as Record<OcrKeyField, string>),
    enrollmentOrderEnabled: settings.enrollmentOrderEnabled !== false,
    levelTestOpen: settings.levelTestOpen === true,
    passportOcrProviderOrder: orDefault(providerList(settings.passportOcrProviderOrder), passportOcrProviderOrder),
    tencentOcrRegion: settings.tencentOcrRegion || tencentOcrRegion,
  }
}

/** "007" and very long rows of digits stay texts: as numbers they would be something else. */
function numberIfSpelled(value: unknown): unknown {
  return typeof value === 'string' && /^\d+$/.test(value) && String(Number(value)) === value ? Number(value) : value
}

export function buildPayload(form: SettingsForm): SystemSettingsChange {
  const sent = Object.entries(form).filter(([name, value]) => value !== '' || !isKeyField(name))
  return {
    ...Object.fromEntries(sent.map(([name, value]) => [name, numberIfSpelled(value)])),
    passportOcrProviderOrder: form.passportOcrProviderOrder.join(','),
    phoneReverifyDeadlineDate: form.phoneReverifyDeadlineDate || null,
  }
}

export function toTranslateForm(settings: Partial<TranslateSettings> = {}): TranslateSettings {
  return {
    autoEnabled: settings.autoEnabled !== false,
    paidEnabled: Boolean(settings.paidEnabled),
    dailyCharLimit: toNumber(settings.dailyCharLimit) ?? 0,
    monthlyCharLimit: toNumber(settings.monthlyCharLimit) ?? 0,
    maxRetries: toNumber(settings.maxRetries) || TRANSLATE_SETTINGS_DEFAULTS.maxRetries,
    providerOrder: orDefault(providerList(settings.providerOrder), TRANSLATE_SETTINGS_DEFAULTS.providerOrder),
  }
}
