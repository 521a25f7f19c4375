/** Types a word into the search of the home list, and deletes it again. */
import { repeat, report, type Bench } from '../bench-kit'

const TEXTS = ['e', 'en', 'eng', 'en', 'e', '']

export default async function ({ open, listManySchools }: Bench) {
  await listManySchools()
  await (await open('/', 4000)).close()
  const rounds = await repeat(5, async () => {
    const page = await open('/')
    const times = await repeat(TEXTS.length, async index => {
      const time = await page.locator('.page input').evaluate(async (field, value) => {
        const start = performance.now()
        // The value is set and the event sent inside the browser, so the time leaves out what it
        // takes to drive the page from Node.js.
        Object.assign(field, { value }).dispatchEvent(new Event('input', { bubbles: true }))
        // The timeout is set in the frame's callback and runs after it, so the wait takes in the
        // drawing of the result.
        await new Promise(drawn => requestAnimationFrame(() => setTimeout(drawn)))
        return performance.now() - start
      }, TEXTS[index])
      // Lets the list settle, so that late work for one text does not count for the next.
      await page.waitForTimeout(300)
      return time
    })
    await page.close()
    return times
  })
  report('From a key to what it finds on the home list', rounds.flat(), { target: 100 })
  report('The slowest key', Math.max(...rounds.flat()))
}
