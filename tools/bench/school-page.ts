/** The page of the fullest demo school: how soon it slides in, and how it scrolls to its end. */
import { longestTaskDuring, repeat, report, scrollBy, START_UP_MS, timeFromTap, type Bench } from '../bench-kit'

export default async function ({ open }: Bench) {
  const rounds = await repeat(5, async () => {
    const page = await open('/', START_UP_MS)
    const name = page.locator('#home-inst-101 h3')
    // The name is brought into view and the list left to rest first, so that this scrolling does
    // not count as part of the tap.
    await name.scrollIntoViewIfNeeded()
    await page.waitForTimeout(600)
    const start = await timeFromTap(name, '.slide')
    await page.locator('.slide .reviews article').first().waitFor()
    await page.waitForTimeout(600)
    // Read after the first review has come, because content that arrives makes the page higher,
    // and a scroll by an earlier height could stop short of the end.
    const height = await page.locator('.slide .page-scroll').evaluate(area => area.scrollHeight)
    const task = await longestTaskDuring(page, () => scrollBy(page, height))
    await page.close()
    return { start, task }
  })
  const starts = rounds.map(({ start }) => start)
  const tasks = rounds.map(({ task }) => task)
  report('From a tap on the fullest school until it moves', starts, { target: 100 })
  report('Longest task while scrolling to its end', tasks, { target: 50 })
}
