import { expect, it } from 'vitest'
import { messagesNamedIn } from './messages-plugin.mjs'

it.each<[code: string, keys: string[], families: string[]]>([
  [`t(open ? 'cart.title' : "tab.home")`, ['cart.title', 'tab.home'], []],
  ['t(`cart.${name}`)', [], ['cart']],
  ['t(`cart.title${kind}`)', [], ['cart']],
  [`t('cart.title' + kind)`, [], ['cart']],
  [`const prefix = 'instEdit.'`, [], ['instEdit']],
  ['t(`${family}.pressBackAgainToExit`)', ['app.pressBackAgainToExit'], []],
  [`open('home.png', 'index.html', cart.title)`, [], []],
])('finds the texts of %s', async (code, keys, families) => {
  const { texts, wholeFamilies } = await messagesNamedIn(code)
  expect([Object.keys(texts), [...wholeFamilies]]).toEqual([keys, families])
})
