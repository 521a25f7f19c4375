import { expect, test } from 'vitest'
import { demoLearners } from '../../server/demo/learners'
import { anyServer, frontPage, openPhone, reopenApp, startOwnServer } from '../support/harness'
import { button, EXAM, skipSections } from '../support/level-test'
import { storeValues } from '../support/sessions'

test.each(anyServer)(
  'a result is read and heard, reaches the server later, and stands in the history beside older ones (%s)',
  async (_name, options) => {
    const page = await openPhone({ as: 'parent', server: await startOwnServer(options) })
    await storeValues(page, { cefr_assessment_session_mode: 'account' })
    await reopenApp(page, `/#${EXAM}?ageKey=6-7&profileId=${demoLearners.daughter.id}`)
    await page.context().route('**/cefr/results', route => route.abort(), { times: 1 })
    await skipSections(page, '听力', '口语', '阅读', '写作')
    const comment = page.waitForResponse(/cefr\/tts.*lang=zh/)
    await button(page, '交卷').tap()

    const front = frontPage(page)
    await expect.poll(() => front.locator('.radar .earlier').count()).toBe(4)
    expect(await front.locator('.growth circle').count()).toBe(5)
    expect((await comment).status()).toBe(200)
    await button(page, '朗读中…').tap()
    await button(page, '朗读评语').waitFor()
    await front.locator('.radar').getByText('口语').tap()
    await page.getByRole('dialog').getByText('错题 10 道').waitFor()
    await button(page, '关闭').tap()
    await button(page, '再听一次').first().tap()
    await button(page, '播放中…').waitFor()
    await button(page, /口语.*错题 10 题/).tap()
    await front.locator('.mistake', { hasText: /第11题[^]*正确答案：[a-z]/ }).waitFor()

    await button(page, '评测记录').tap()
    const tests = front.locator('.tests .row')
    await expect.poll(() => tests.count()).toBe(5)
    await tests.nth(1).tap()
    await front.locator('.figures', { hasText: '85/100' }).waitFor()
    await page.goBack()
    await button(page, '陈思齐').tap()
    await front.getByRole('option', { name: '本人 林晓雯' }).tap()
    await expect.poll(() => tests.count()).toBe(1)
  },
  120_000,
)
