import { expect, it } from 'vitest'
import { interpolatingTranslate } from './lookup'

it('has the texts that a file names or composes, and no others', () => {
  const say = (family: string, name: string) => interpolatingTranslate([family, name].join('.'))
  const name = 'examTitle'
  expect(interpolatingTranslate('tab.home')).toBe('首页')
  expect(interpolatingTranslate(`cefrPage.${name}`)).toBe('正在答题')
  expect(say('tab', 'cart')).toMatch(/^tab\W/)
})
