import { ref } from 'vue'
import type { MessagePair } from './family'
import { loadedMessages } from './loaded-messages'
import type * as families from './messages'

export type AppLocale = 'zh-Hans' | 'en'

type KeysOf<T> = {
  [K in keyof T & string]: T[K] extends MessagePair ? K : `${K}.${KeysOf<T[K]>}`
}[keyof T & string]

/**
 * A family and a key, joined by a dot. A key composed at run time is cast to it, and begins with its family spelled
 * out (`family.${name}`): that is how the build knows which texts a file needs.
 */
export type MessageKey = KeysOf<typeof families>

type MessageValues = Readonly<Record<string, unknown>>

/** Reactive, so that every text on the screen follows a change of the language by itself. */
const currentLocale = ref<AppLocale>('zh-Hans')

export function getAppLocale(): AppLocale {
  return currentLocale.value
}

/** Sets the language of this run only; `setAppLocale` is what a person's choice goes through. */
export function applyLocale(locale: AppLocale): void {
  currentLocale.value = locale
}

let writesChinese = false
let isPageChinese = () => false

/** Some pages have no English. `isChinese` tells whether the texts of the moment are for one of them. */
export function followPageLanguage(isChinese: () => boolean): void {
  isPageChinese = isChinese
}

/** One of two texts that come with their record, or that no screen says. What a screen says has a key: see `t`. */
export function localText([zh, en]: MessagePair): string {
  return currentLocale.value === 'en' && !writesChinese && !isPageChinese() ? en : zh
}

/** The texts that `write` puts together, in Chinese: for pages that have no English. */
export function inChinese<T>(write: () => T): T {
  writesChinese = true
  try {
    return write()
  } finally {
    writesChinese = false
  }
}

/** For a search, which takes the words of either language. */
export function bothTexts(key: MessageKey): MessagePair {
  return loadedMessages.get(key) ?? [key, key]
}

/**
 * The text of a key in the current language, `$t` in templates. "{name}" in it is filled by the member `name` of the
 * values. A key that no table holds comes back as it is.
 */
export function t(key: MessageKey, values?: MessageValues): string {
  const pair = loadedMessages.get(key)
  const text = pair ? localText(pair) : key
  return values ? fillIn(text, values) : text
}

function fillIn(text: string, values: MessageValues): string {
  return Object.entries(values).reduce(
    (filled, [name, value]) => filled.replaceAll(`{${name}}`, () => String(value ?? '')),
    text,
  )
}
