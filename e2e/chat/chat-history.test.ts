import type { Page } from 'playwright-core'
import { expect, test } from 'vitest'
import type { CsMessageDatesAnswer } from '@/model/chat/chat-answers'
import { longChat } from '../../server/demo/conversations'
import { apiAs, frontPage, openPhone, startOwnServer } from '../support/harness'
import { CHAT_PAGE, platformChatOf, say } from './chat-steps'

/** Scrolls screen by screen until that many messages have been drawn. Gives their ids, and how far rows have jumped. */
function scrollThrough(page: Page, direction: 1 | -1, count: number) {
  return frontPage(page)
    .getByRole('log')
    .evaluate(
      async (list, { direction, count }) => {
        const seen = new Set<number>()
        const rows = () => [...list.querySelectorAll<HTMLElement>('.talk')]
        let jump = 0
        let isInOrder = true
        for (const start = Date.now(); seen.size < count && Date.now() - start < 60_000;) {
          list.scrollTop += direction * 300
          const row = rows().find(each => each.getBoundingClientRect().top > 0)!
          const { top } = row.getBoundingClientRect()
          for (let frame = 0; frame < 3; frame++) await new Promise(requestAnimationFrame)
          jump = Math.max(jump, Math.abs(row.getBoundingClientRect().top - top))
          const ids = rows().map(each => Number(each.id.replace('cs-msg-', '')))
          isInOrder &&= ids.every((id, at) => id === ids[0]! + at)
          for (const id of ids) seen.add(id)
        }
        return { count: seen.size, isInOrder, jumps: jump > 2 }
      },
      { direction, count },
    )
}

test('an agent jumps to a day, quotes from it, and scrolls through 600 messages without a hole or a jolt', async () => {
  const server = await startOwnServer()
  const id = await platformChatOf(longChat, server)
  const { dates } = await apiAs('agent', server).get<CsMessageDatesAnswer>(
    `/cs/conversations/${id}/messages/dates?asAgent=1`,
  )
  const page = await openPhone({ as: 'agent', server, path: `${CHAT_PAGE}?conversationId=${id}&asAgent=1` })
  const chat = frontPage(page)
  const topOf = async (text: string) => (await chat.locator('p.bubble', { hasText: text }).first().boundingBox())?.y
  await chat.getByText('第 60 天').waitFor()

  const [year, month, day] = dates[19]!.date.split('-').map(Number)
  await chat.getByRole('button', { name: '聊天记录' }).tap()
  const calendar = page.getByRole('dialog')
  await calendar.getByText(/年/).waitFor()
  while (!(await calendar.getByText(`${year}年${month}月`).count())) await calendar.getByLabel('上个月').tap()
  await calendar.getByRole('button', { name: String(day), exact: true }).tap()
  await expect.poll(() => topOf('第 20 天'), { timeout: 10_000 }).toSatisfy(top => top > 80 && top < 200)

  await expect
    .poll(
      async () => {
        await chat.getByText('第 20 天').click({ delay: 600 })
        return page.getByRole('button', { name: '引用' }).count()
      },
      { timeout: 10_000 },
    )
    .toBe(1)
  await page.getByRole('button', { name: '引用' }).click()
  await say(page, '就是这一天')
  await chat.locator('.quoted').tap()
  await chat.locator('.highlighted', { hasText: '第 20 天' }).waitFor()

  expect(await scrollThrough(page, 1, 200)).toMatchObject({ isInOrder: true, jumps: false })
  await chat.getByLabel('回到最新消息').tap()
  await chat.getByText('就是这一天').waitFor()
  const back = await scrollThrough(page, -1, longChat.messages + 1)
  expect(back).toMatchObject({ count: longChat.messages + 1, jumps: false })
  await expect.poll(() => chat.locator('.talk').count(), { timeout: 10_000 }).toBeLessThanOrEqual(50)
}, 180_000)
