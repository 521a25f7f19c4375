/** The level test: from a tap until its first question stands, and from one question to the next. */
import { repeat, report, START_UP_MS, timeFromTap, type Bench } from '../bench-kit'

const EXAM = '#/subPkgCefr/cefr-assessment/exam?ageKey=5-6'

export default async function ({ open, signInAs }: Bench) {
  await signInAs('parent')
  const page = await open('/', START_UP_MS)
  await page.evaluate(href => {
    document.body.insertAdjacentHTML(
      'beforeend',
      `<a id="exam" style="position:fixed;top:0;right:0" href="${href}">test</a>`,
    )
  }, EXAM)

  const first = await timeFromTap(page.locator('#exam'), '.question')
  report('From a tap to the first question, with nothing cached', first, { target: 1000 })

  const steps = await repeat(39, async round => {
    await page.waitForTimeout(400)
    return timeFromTap(page.getByRole('button', { name: '跳过本题' }), `#question-${round + 2}`)
  })
  report('From a tap to the next question', steps, { target: 100 })
}
