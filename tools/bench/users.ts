/** The user page with 10,000 accounts. */
import type { AppServer } from '../../e2e/support/server'
import { newUser, Users } from '../../server/account/records'
import { longestTaskDuring, repeat, report, scrollBy, START_UP_MS, type Bench } from '../bench-kit'

export default async function ({ signInAs, open }: Bench, { services: { db } }: AppServer) {
  // One transaction for all the accounts, so that the 10,000 inserts are committed together and
  // not one by one.
  db.transaction(() => {
    for (let number = 0; number < 10_000; number++) {
      db.collection(Users).insert(newUser({ phone: String(13_900_000_000 + number), nickName: `家长${number}` }))
    }
  })
  await signInAs('admin')
  const page = await open('/#/subPkgAdminExtra/user-manage/user-manage', START_UP_MS)
  // Counting starts at 0, so this waits for the hundredth card, which may lie below the window.
  await page.locator('.user-card').nth(99).waitFor({ state: 'attached' })
  const task = await longestTaskDuring(page, () => scrollBy(page, 6000))

  const times = await repeat(5, async round => {
    // The wait begins before the box is filled, or a quick answer could be missed.
    const answered = page.waitForEvent('requestfinished', request => request.url().includes('&q='))
    // The rounds look for numbers 12, 22, 32, 42 and 52, so the text changes each time.
    await page.getByRole('searchbox').fill(`家长${round + 1}2`)
    // This time counts from the start of the request, so the typing and any delay before the
    // request are left out.
    return (await answered).timing().responseEnd
  })
  report('A search in 10,000 accounts', times, { target: 100 })
  report('Longest task while 100 users scroll', task, { target: 50 })
}
