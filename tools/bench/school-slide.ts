/** A school's page slides in over the home list. */
import { longestTaskDuring, repeat, report, START_UP_MS, timeFromTap, type Bench } from '../bench-kit'

export default async function ({ open, listManySchools }: Bench) {
  await listManySchools()
  const page = await open('/', START_UP_MS)
  // The page has arrived once its left edge has reached that of the window.
  const hasArrived = () => document.querySelector('.slide')!.getBoundingClientRect().left <= 0
  const openings = await repeat(9, async round => {
    // Rounds 0 to 8 take cards 0 to 4 and then 0 to 3 again, so four schools are opened twice.
    const card = page.locator('[id^=home-inst-]').nth(round % 5)
    await card.scrollIntoViewIfNeeded()
    await page.waitForTimeout(600)
    // Set inside the watched action, since one tap gives both figures: the time until the page
    // moves, and the longest task until it has arrived.
    let start = NaN
    const task = await longestTaskDuring(page, async () => {
      start = await timeFromTap(card.locator('h3'), '.slide')
      await page.waitForFunction(hasArrived)
    })
    await page.goBack()
    await page.waitForTimeout(900)
    return { start, task }
  })
  const starts = openings.map(({ start }) => start)
  const tasks = openings.map(({ task }) => task)
  report('From a tap on a school until its page moves', starts, { target: 100 })
  report('Longest task while it slides in', tasks)
}
