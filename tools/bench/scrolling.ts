/*
 * Measures the longest task that holds up the browser while lists scroll. Each list is opened,
 * scrolled by the same distance and closed five times, so that no round starts where the one
 * before it stopped.
 */
import { longestTaskDuring, repeat, report, scrollBy, START_UP_MS, type Bench } from '../bench-kit'

const LISTS = { 'the home list': '/', 'a long list': '/#/dev/long-list', '300 pictures': '/#/dev/pictures' }

export default async function ({ open, listManySchools }: Bench) {
  await listManySchools()
  for (const [name, path] of Object.entries(LISTS)) {
    const tasks = await repeat(5, async () => {
      const page = await open(path, START_UP_MS)
      const task = await longestTaskDuring(page, () => scrollBy(page, 12_000))
      await page.close()
      return task
    })
    report(`Longest task while scrolling ${name}`, tasks, { target: 33 })
  }
}
