import { expect, test } from 'vitest'
import { frontPage, openPhone } from '../support/harness'

test('the second tap of a double tap does nothing on the page that the first one has opened', async () => {
  const page = await openPhone({ path: '/#/dev/page-stack?number=1' })
  await frontPage(page).getByRole('heading', { name: 'Page 1' }).waitFor()
  // In the browser, since a busy machine can't tap twice within a quarter of a second.
  await page.evaluate(async () => {
    const findPush = () =>
      [...document.querySelectorAll('.page:not([class*=covered]) button')].find(
        button => button.textContent?.trim() === 'Push',
      )
    const first = findPush()!
    function tap(button: Element) {
      button.dispatchEvent(new PointerEvent('pointerdown', { bubbles: true }))
      button.dispatchEvent(new MouseEvent('click', { bubbles: true, detail: 1 }))
    }
    tap(first)
    while ((findPush() ?? first) === first) await new Promise(requestAnimationFrame)
    tap(findPush()!)
  })
  await page.waitForTimeout(500)
  expect(
    await frontPage(page)
      .getByText(/^Page \d$/)
      .textContent(),
  ).toBe('Page 2')
})
