import {
  SYSTEM_SETTINGS_DEFAULTS,
  TRANSLATE_SETTINGS_DEFAULTS,
  type OcrKeyField,
} from '@/model/system-settings/settings'
import { defineCollection, defineSetting } from '../core/documents'

const { enrollmentOrderEnabled: _orderSwitch, levelTestOpen: _testSwitch, ...defaults } = SYSTEM_SETTINGS_DEFAULTS

/** Without the switches that everybody may read and that therefore stand in `AppConfig`. */
export const SystemSettings = defineSetting('system-settings', defaults)

/** Encrypted, and apart from the settings so that no answer can carry them along. */
export const OcrKeys = defineSetting<Partial<Record<OcrKeyField, string>>>('ocr-keys', {})

export const TranslateSettings = defineSetting('translate-settings', TRANSLATE_SETTINGS_DEFAULTS)

/** How much a service was used on a day: passports by their provider, or characters by "translation". */
export const DailyUses = defineCollection<{ service: string; day: string; amount: number }>('daily-uses', ['service'])
