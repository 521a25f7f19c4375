/*
 * Compares the symbol ids in the sprite's text with the list of names, sorted because their order
 * is free.
 */
import { expect, test } from 'vitest'
import { ICON_NAMES } from './icon-names'
import sprite from './sprite.svg?raw'

test('every icon that the app may name is in the sprite, and the other way round', () => {
  const drawn = [...sprite.matchAll(/<symbol id="i-(\w+)"/g)].map(match => match[1])
  expect(drawn.sort()).toEqual([...ICON_NAMES].sort())
})
