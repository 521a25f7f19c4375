/*
 * Holds the whole message table to its rules. All families first go into the map that `t` reads
 * and are then flattened into one list, from which each rule collects the keys that break it. The
 * last two tests check that files and families match and that the types reject a misspelt key.
 */
import { expect, it } from 'vitest'
import type { ComponentCustomProperties } from 'vue'
import { addMessages, loadedMessages } from './loaded-messages'
import { applyLocale, t, type AppLocale, type MessageKey } from './lookup'
import * as families from './messages'

addMessages(families)

interface Message {
  key: MessageKey
  zh: string
  en: string
}

const MESSAGES: Message[] = [...loadedMessages].map(([key, [zh, en]]) => ({ key: key as MessageKey, zh, en }))

function placeholdersOf(text: string): string[] {
  // Sorted and without repeats, so the two languages may use the same names in a different order.
  // A text without placeholders gives an empty list, as a Set accepts the null of `match`.
  return [...new Set(text.match(/(?<=\{)\w+(?=\})/g))].sort()
}

function comesOutWhole({ key, zh, en }: Message, locale: AppLocale): boolean {
  applyLocale(locale)
  // Names from both texts are filled, so a placeholder that only one language has is left to the
  // rule on placeholders.
  const values = Object.fromEntries(placeholdersOf(zh + en).map(name => [name, 1]))
  return t(key) === (locale === 'en' ? en : zh) && !/[{}｛｝]/.test(t(key, values))
}

const CHINESE = /\p{Script=Han}/u

it.each<{ rule: string; broken: (message: Message) => boolean; except: string[] }>([
  {
    rule: 'speaks both languages',
    broken: ({ zh, en }) => !zh.trim() || !en.trim(),
    // Chinese ends these phrases with a word that English does without.
    except: ['home.mdacTipSuffix', 'instEdit.regionUnit'],
  },
  {
    rule: 'has Chinese first, English second',
    broken: ({ zh, en }) => CHINESE.test(en) && !CHINESE.test(zh),
    except: [],
  },
  {
    rule: 'has the same placeholders in both languages',
    broken: ({ zh, en }) => String(placeholdersOf(zh)) !== String(placeholdersOf(en)),
    // Its Chinese text spells out the 90 days.
    except: ['instDetail.followupWindowDays'],
  },
  {
    rule: 'comes out of the lookup whole, with every placeholder filled',
    broken: message => !comesOutWhole(message, 'zh-Hans') || !comesOutWhole(message, 'en'),
    except: [],
  },
])('every text $rule', ({ broken, except }) => {
  const faulty = MESSAGES.filter(broken)
  // An exact match: an exception that no longer breaks its rule fails the test too, and several
  // must stand in table order.
  expect(faulty.map(({ key }) => key)).toEqual(except)
})

it('has each family in a file of its own name, where the build looks for it', () => {
  const files = Object.entries(import.meta.glob<object>(['./messages/*.ts', '!**/index.ts'], { eager: true }))
  for (const [file, exported] of files)
    expect([file]).toEqual(Object.keys(exported).map(name => `./messages/${name}.ts`))
  // The loop does not look at the index; the count catches a file that the index leaves out.
  expect(files).toHaveLength(Object.keys(families).length)
})

it('gets no unknown key past the type check', () => {
  const $t: ComponentCustomProperties['$t'] = t
  // @ts-expect-error
  expect(t('settings.titel')).toBe('settings.titel')
  // @ts-expect-error
  expect($t('settings.titel')).toBe('settings.titel')
})
