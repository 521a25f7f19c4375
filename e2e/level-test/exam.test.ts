import { expect, test } from 'vitest'
import type { AssessmentResult } from '@/model/level-test/results/result-record'
import { middleOf, putFinger, tapAt } from '../support/finger'
import { followLink, frontPage, openPhone, reopenApp } from '../support/harness'
import { button, EXAM, holdToSpeak, humIntoMicrophone, skipSections, toast, untilQuestion } from '../support/level-test'
import { readStored } from '../support/sessions'

test('a double tap skips one question, not the next one too', async () => {
  const page = await openPhone({ doubleTaps: true, path: `/#${EXAM}?ageKey=9-10` })
  const place = await middleOf(button(page, '跳过本题'))
  const now = Date.now()
  await tapAt(page, place, now)
  await untilQuestion(page, 2)
  await tapAt(page, place, now + 100)
  await page.waitForTimeout(300)
  await untilQuestion(page, 2)
})

test('a guest takes a whole paper, a reload included, and gets the score that the answers deserve', async () => {
  const page = await openPhone()
  const playedToTheEnd = await page.evaluateHandle(() => {
    const texts: (string | null)[] = []
    const { play } = Audio.prototype
    Audio.prototype.play = function (this: HTMLAudioElement) {
      const text = new URL(this.src).searchParams.get('text')
      this.addEventListener('ended', () => texts.push(text), { once: true })
      return play.call(this)
    }
    return texts
  })
  await humIntoMicrophone(page)
  await followLink(page, `${EXAM}?ageKey=5-6`)
  // The first paper of a new server takes long on a busy machine.
  await page.locator('#question-1').waitFor({ timeout: 60_000 })
  // So does its voice.
  await button(page, /还可再听 1 次/).tap({ timeout: 60_000 })
  await button(page, /已听完/).tap({ timeout: 60_000 })
  await toast(page, '本题已播放 2 次啦')
  const heard = await playedToTheEnd.jsonValue()
  await button(page, /写作/).tap()
  await toast(page, '请按顺序先完成「阅读」')

  const SKIPPED = 35
  const RELOADED = 25
  for (let index = 0; index < 40; index++) {
    if (index === RELOADED) await page.reload()
    await untilQuestion(page, index + 1)
    if (index === SKIPPED) {
      await button(page, '跳过本题').tap()
      continue
    }
    if (index >= 10 && index < 20) {
      await holdToSpeak(page)
      await button(page, '本题已完成打分').waitFor()
    } else {
      await page
        .getByRole('radio')
        .nth(index % 3)
        .tap()
    }
    await button(page, index < 39 ? '下一题' : '交卷').tap()
  }

  await page.getByText('游客模式仅显示本次结果').waitFor()
  const storedResult = () => readStored<AssessmentResult>(page, 'cefr_assessment_last_result')
  await expect.poll(storedResult).toBeDefined()
  const { questions, score, sessionMode } = (await storedResult())!
  const right = questions.filter(
    ({ section, answer }, at) => section === 'speaking' || (at !== SKIPPED && answer === at % 3),
  )
  expect({ score, sessionMode }).toEqual({ score: right.length * 2.5, sessionMode: 'guest' })
  const prompt = ['Listening 1', questions[0]!.vocabWord]
  expect(heard).toEqual([...prompt, ...prompt])
  expect(await frontPage(page).locator('.figures').innerText()).toContain(`${score}/100`)
}, 240_000)

test('a second test starts without the banks, and goes on without sound, microphone or judge', async () => {
  const page = await openPhone({ as: 'parent', path: `/#${EXAM}?ageKey=5-6` })
  await button(page, /还可再听 1 次/).waitFor()
  await page.context().route(/\/cefr\//, route => route.abort())
  await reopenApp(page, `/#${EXAM}?ageKey=5-6`)
  await toast(page, '语音播放失败，请点左侧按钮重试')
  await button(page, /每人每题最多 2 次/).waitFor()

  await skipSections(page, '听力')
  const failure = (text: string) => page.getByRole('alert').getByText(text).waitFor()
  await page.evaluate(() => {
    navigator.mediaDevices.getUserMedia = () => new Promise(allow => setTimeout(() => allow(new MediaStream()), 1200))
  })
  const early = await putFinger(page, await middleOf(page.locator('.record')))
  await page.waitForTimeout(900)
  await early.lift()
  await page.waitForTimeout(600)
  expect(await page.getByRole('alert').count(), 'time of the question counts as a word').toBe(0)

  await page.evaluate(() => {
    navigator.mediaDevices.getUserMedia = () => Promise.reject(new DOMException('refused', 'NotAllowedError'))
  })
  const finger = await putFinger(page, await middleOf(page.locator('.record')))
  await failure('未获得麦克风权限')
  await finger.lift()
  await humIntoMicrophone(page, 0)
  await holdToSpeak(page, { isSilent: true })
  await failure('未检测到有效声音')
  await humIntoMicrophone(page)
  const cutOff = await putFinger(page, await middleOf(page.locator('.record')))
  await page.locator('.question .progress').waitFor()
  await page.waitForTimeout(900)
  await cutOff.cancel()
  await page.locator('.record.idle').waitFor()
  await holdToSpeak(page)
  await failure('网络异常，请检查网络后重录')

  await skipSections(page, '口语', '阅读', '写作')
  await button(page, '交卷').tap()
  await toast(page, '评语朗读失败，请检查网络')
}, 120_000)
