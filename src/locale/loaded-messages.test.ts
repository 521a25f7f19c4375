/*
 * Checks that the build loads 'tab.home' and a composed `cefrPage` key, but leaves 'tab.cart' out.
 */
import { expect, it } from 'vitest'
import { t, type MessageKey } from './lookup'

it('has the texts that a file names or composes, and no others', () => {
  // Joined like this, the key never spells out its family for the build.
  const say = (family: string, name: string) => t([family, name].join('.') as MessageKey)
  const name = 'examTitle'
  expect(t('tab.home')).toBe('首页')
  expect(t(`cefrPage.${name}`)).toBe('正在答题')
  expect(say('tab', 'cart')).toMatch(/^tab\W/)
})
