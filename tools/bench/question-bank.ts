/** The question-bank manager, turning from one section's page of 30 questions to another's. */
import { repeat, report, START_UP_MS, timeFromTap, type Bench } from '../bench-kit'

export default async function ({ signInAs, open }: Bench) {
  await signInAs('admin')
  const page = await open('/#/subPkgCefr/cefr-bank-manage/cefr-bank-manage', START_UP_MS)
  const tab = (name: string) => page.getByRole('tab', { name })
  await tab('题库管理').tap()
  const times = await repeat(5, async () => {
    // Each round first goes to the other section, waits for its questions and rests two more
    // seconds, so that the timed tap is a real change of section and starts from a quiet page.
    await tab('写作').tap()
    await page.locator('.question-card .gaps').first().waitFor()
    await page.waitForTimeout(2000)
    return timeFromTap(tab('口语'), '.question-card .word-picture')
  })
  report('From a tap to a page of 30 questions', times, { target: 300 })
}
