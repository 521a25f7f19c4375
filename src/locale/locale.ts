/** Which language the app speaks: the person's choice, else the phone's. */
import { appEventBus } from '@/base/event-bus'
import { getCachedSystemInfo } from '@/phone/device/system'
import { showToast } from '@/phone/layers/feedback'
import { isPageChinese } from '@/phone/pages'
import { storage } from '@/phone/storage/storage'
import { setPhoneLanguage } from '@/phone/texts'
import { applyLocale, followPageLanguage, getAppLocale, t, type AppLocale } from './lookup'

const APP_LOCALE_STORAGE_KEY = 'app_locale_v1'
const APP_LOCALE_CHANGED_EVENT = 'app-locale-changed'

export const APP_LOCALE_OPTIONS: readonly { code: AppLocale; label: string }[] = [
  { code: 'zh-Hans', label: '简体中文' },
  { code: 'en', label: 'English' },
]

/** A locale code of the app, or "" for anything that names none. */
function normalizeAppLocale(code: unknown): AppLocale | '' {
  const text = String(code || '').trim()
  if (text === 'zh-Hans' || text === 'en') return text
  const lower = text.toLowerCase()
  if (lower === 'zh' || lower.startsWith('zh-cn') || lower.startsWith('zh-hans')) return 'zh-Hans'
  return lower.startsWith('en') ? 'en' : ''
}

function readSystemLanguage(): string {
  return getCachedSystemInfo().language.trim()
}

/** Every kind of Chinese starts in Chinese, every other language in English. */
function defaultLocaleForSystem(): AppLocale {
  const language = readSystemLanguage().toLowerCase().replaceAll('_', '-')
  return language === 'zh' || language.startsWith('zh-') ? 'zh-Hans' : 'en'
}

/** Runs once at the start, when the storage can be read. */
export function startLocale(): void {
  followPageLanguage(isPageChinese)
  speak(normalizeAppLocale(storage.get(APP_LOCALE_STORAGE_KEY)) || defaultLocaleForSystem())
}

function speak(locale: AppLocale): void {
  applyLocale(locale)
  setPhoneLanguage(locale)
}

/** True when the code names a language of the app, also when it is the current one. */
export function setAppLocale(code: unknown): boolean {
  const locale = normalizeAppLocale(code)
  if (!locale) return false
  if (locale === getAppLocale()) return true
  speak(locale)
  storage.set(APP_LOCALE_STORAGE_KEY, locale)
  appEventBus.emit(APP_LOCALE_CHANGED_EVENT, locale)
  return true
}

/** What the language buttons do. */
export function switchLanguage(): void {
  setAppLocale(getAppLocale() === 'en' ? 'zh-Hans' : 'en')
  showToast(t('common.languageSwitched'))
}
