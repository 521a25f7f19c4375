import type { Page } from 'playwright-core'
import { middleOf, putFinger } from './finger'
import { frontPage } from './harness'

export const EXAM = '/subPkgCefr/cefr-assessment/exam'

export const button = (page: Page, name: string | RegExp) => frontPage(page).getByRole('button', { name })
export const toast = (page: Page, text: string) => page.locator('.toast', { hasText: text }).waitFor()
export const untilQuestion = (page: Page, number: number) => frontPage(page).locator(`#question-${number}`).waitFor()

/** From now on the microphone hears a steady tone, or nothing for a loudness of 0. */
export function humIntoMicrophone(page: Page, loudness = 0.3): Promise<void> {
  return page.evaluate(gain => {
    navigator.mediaDevices.getUserMedia = async () => {
      const context = new AudioContext()
      const tone = new OscillatorNode(context)
      const microphone = context.createMediaStreamDestination()
      tone.connect(new GainNode(context, { gain })).connect(microphone)
      tone.start()
      return microphone.stream
    }
  }, loudness)
}

/** Long enough for a recording to count, from when it has begun. */
export async function holdToSpeak(page: Page, { isSilent = false } = {}): Promise<void> {
  const finger = await putFinger(page, await middleOf(page.locator('.question .record')))
  if (isSilent) await toast(page, '检测到长时间静音')
  else {
    await page.locator('.question .progress i[style*="100%"]').waitFor()
    await page.waitForTimeout(900)
  }
  await finger.lift()
}

export async function skipSections(page: Page, ...labels: string[]): Promise<void> {
  for (const label of labels) await button(page, `跳过${label}`).tap()
}

/** As a child might: the first option of each question, three of the ten words aloud, and no more of those. */
export async function answerPaper(page: Page): Promise<void> {
  await humIntoMicrophone(page)
  for (let number = 1; number <= 40; number++) {
    await untilQuestion(page, number)
    if (number === 14) {
      await skipSections(page, '口语')
      number = 20
      continue
    }
    if (number > 10 && number < 14) {
      await holdToSpeak(page)
      await button(page, '本题已完成打分').waitFor()
    } else await frontPage(page).getByRole('radio').first().tap()
    await button(page, number < 40 ? '下一题' : '交卷').tap()
  }
}
