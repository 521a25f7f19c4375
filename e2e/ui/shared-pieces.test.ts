import { expect, test } from 'vitest'
import { openPhone } from '../support/harness'

test('yuan become ringgit and back while one types, and only one row stays open', async () => {
  const page = await openPhone({ path: '/#/dev/card-pieces' })
  await page.getByText('点一下换算').tap()
  const [cny, myr] = [page.getByLabel('人民币'), page.getByLabel('马币')]
  await page.keyboard.type('100')
  expect(await myr.inputValue()).toBe('59.52')
  await myr.fill('100')
  expect(await cny.inputValue()).toBe('168')

  const touch = await page.context().newCDPSession(page)
  const rows = page.locator('.swipe-row')
  async function pull(index: number, share: number): Promise<void> {
    const { x, y, height } = (await rows.nth(index).boundingBox())!
    const actions = (await rows.nth(index).locator('.actions').boundingBox())!.width
    const send = (type: 'touchStart' | 'touchMove' | 'touchEnd', moved?: number) =>
      touch.send('Input.dispatchTouchEvent', {
        type,
        touchPoints: moved === undefined ? [] : [{ x: x + 200 + moved, y: y + height / 2 }],
      })
    await send('touchStart', 0)
    for (const part of [0.2, 0.6, 1]) await send('touchMove', -actions * share * part)
    await send('touchEnd')
  }
  const open = () => rows.locator('.actions:not([inert])').count()
  await pull(0, 0.4)
  expect(await open()).toBe(0)
  await pull(0, 0.6)
  await expect.poll(open).toBe(1)
  await pull(1, 0.6)
  await expect.poll(() => rows.nth(1).locator('.actions:not([inert])').count()).toBe(1)
  expect(await open()).toBe(1)
})
