/** Every `performance.mark('home list')` of the app gets a line here, as time since the start. */
import { repeat, report, type Bench } from '../bench-kit'

const TARGETS: Record<string, number> = { 'home list': 300 }

export default async function ({ open, listManySchools }: Bench) {
  await listManySchools()
  // After these starts the browser has compiled code, and the app a stored list of schools.
  await repeat(2, async () => (await open('/', 4000)).close())
  const starts = await repeat(15, async () => {
    const page = await open('/')
    const moments = await page.evaluate(() =>
      [...performance.getEntriesByName('first-contentful-paint'), ...performance.getEntriesByType('mark')].map(
        ({ name, startTime }) => [name.replaceAll('-', ' '), startTime] as const,
      ),
    )
    await page.close()
    return Object.fromEntries(moments)
  })
  for (const name of Object.keys(starts[0] ?? {})) {
    const times = starts.map(start => start[name] ?? NaN)
    report(`Warm start to ${name}`, times, { target: TARGETS[name] })
  }
}
