import { getAppLocale } from '@/locale/lookup'

/** Sample words in the language of the moment. */
export function say(zh: string, en: string): string {
  return getAppLocale() === 'en' ? en : zh
}
