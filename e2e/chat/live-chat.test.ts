import { messagesIn } from '../support/arrange'
import type { Page, Response, WebSocketRoute } from 'playwright-core'
import { expect, test } from 'vitest'
import { signIn, signOut } from '../support/accounts'
import { followLink, frontPage, openPhone, reopenApp, setOnline, startOwnServer } from '../support/harness'
import { OWN_SCHOOL } from '../support/school-changes'
import { CHAT_PAGE, composerOf, drawPhotos, platformChatOf, say, sendFromAlbum, textsOf } from './chat-steps'

const WAIT = { timeout: 20_000 }

test('a family and an agent see the same messages, whatever happens to socket, network and server', async () => {
  const server = await startOwnServer()
  const id = await platformChatOf('supervisor', server)
  const family = await openPhone({ as: 'supervisor', server })
  const agent = await openPhone({ as: 'agent', server, path: `${CHAT_PAGE}?conversationId=${id}&asAgent=1` })
  const sockets: WebSocketRoute[] = []
  let isSocketCut = false
  await family.routeWebSocket(/\/cs\/ws/, socket => {
    if (isSocketCut) return void socket.close()
    sockets.push(socket)
    socket.connectToServer()
  })
  await reopenApp(family, CHAT_PAGE)
  await expect.poll(() => sockets.length, WAIT).toBe(1)

  /** Its bubble shows before the server has it. */
  async function agentSends(text: string): Promise<void> {
    const isSent = (answer: Response) => answer.request().method() === 'POST' && /\/messages(\?|$)/.test(answer.url())
    await Promise.all([agent.waitForResponse(isSent), say(agent, text)])
  }
  const expected: string[] = []
  async function bothSee(...texts: string[]): Promise<void> {
    expected.push(...texts)
    for (const phone of [family, agent]) await expect.poll(() => textsOf(phone), WAIT).toEqual(expected)
  }

  await say(family, '有人在吗')
  await bothSee('有人在吗', '您好，请问有什么可以帮到您？')
  await frontPage(agent).getByRole('button', { name: '快捷' }).tap()
  await agent.getByRole('button', { name: '问候' }).click()
  await agent.getByRole('button', { name: '请稍等，我帮您查一下。' }).tap()
  await bothSee('请稍等，我帮您查一下。')

  // Without a socket, the family's own later message must not hide the agent's earlier one.
  isSocketCut = true
  await sockets[0]!.close()
  await agentSends('a1')
  for (const text of ['f1', 'f2', 'f3']) await say(family, text)
  await bothSee('a1', 'f1', 'f2', 'f3')

  const sendAgain = (page: Page) => frontPage(page).getByRole('button', { name: '重新发送' }).tap()
  await setOnline(family, false)
  await say(family, 'f4')
  await frontPage(family).getByText('发送失败').waitFor(WAIT)
  await agentSends('a2')
  await setOnline(family, true)
  await sendAgain(family)
  await bothSee('a2', 'f4')

  // The server has the message, and only its answer is lost: sent again, it is still there once.
  await family.route(/\/messages(\?|$)/, async route => {
    if (route.request().method() === 'POST') await route.fetch()
    await route.abort()
  })
  await say(family, 'f5')
  await frontPage(family).getByText('发送失败').waitFor(WAIT)
  await family.unrouteAll({ behavior: 'wait' })
  await bothSee('f5')

  await server.stop()
  await say(agent, 'a3')
  await frontPage(agent).getByText('发送失败').waitFor(WAIT)
  await server.start()
  await sendAgain(agent)
  await bothSee('a3')
  await frontPage(family).locator('.talk', { hasText: 'f5' }).getByText('客服已阅').waitFor()
  await frontPage(agent).locator('.talk', { hasText: 'a3' }).getByText('用户已阅').waitFor()
}, 150_000)

test('with another server, too, words and photos of both sides arrive once', async () => {
  const server = await startOwnServer({ plain: true })
  const id = await platformChatOf('supervisor', server)
  const family = await openPhone({ as: 'supervisor', server, path: CHAT_PAGE })
  const agent = await openPhone({ as: 'agent', server, path: `${CHAT_PAGE}?conversationId=${id}&asAgent=1` })
  const [photo = ''] = await drawPhotos()
  await say(family, '有人在吗')
  await sendFromAlbum(family, [photo])
  await say(agent, '在的')
  await sendFromAlbum(agent, [photo])
  const bothSee = async () => {
    for (const phone of [family, agent]) {
      await expect.poll(() => textsOf(phone), WAIT).toEqual(['有人在吗', '您好，请问有什么可以帮到您？', '在的'])
      await expect.poll(() => frontPage(phone).getByRole('button', { name: '图片' }).count(), WAIT).toBe(2)
    }
  }
  await bothSee()
  // What counts as unsent would be sent anew now.
  await reopenApp(family, CHAT_PAGE)
  await bothSee()
  await frontPage(family).getByText('客服已阅').first().waitFor()
  expect(messagesIn(server, id)).toBe(5)
})

test('the word that a keyboard is still composing is sent with the others', async () => {
  const page = await openPhone({ as: 'supervisor', server: await startOwnServer(), path: CHAT_PAGE })
  const keyboard = await page.context().newCDPSession(page)
  await composerOf(page).tap()
  const type = async (word: string) => {
    await keyboard.send('Input.insertText', { text: 'See you on ' })
    await keyboard.send('Input.imeSetComposition', { text: word, selectionStart: 6, selectionEnd: 6 })
  }
  await type('Monday')
  await frontPage(page).getByRole('button', { name: '发送', exact: true }).tap()
  await expect.poll(async () => (await textsOf(page))[0], WAIT).toBe('See you on Monday')
  expect(await composerOf(page).inputValue()).toBe('')
  await type('Friday')
  await page.keyboard.press('Enter')
  await expect.poll(() => textsOf(page), WAIT).toContain('See you on Friday')
})

test('a guest who asks a school lands in its chat after signing in, and the next account finds nothing of it', async () => {
  const server = await startOwnServer()
  const school = `/subPkg/institution-detail/institution-detail?id=${OWN_SCHOOL}`
  const page = await openPhone({ server, expectErrors: [/institution-detail.*网络错误/] })
  await followLink(page, school)
  await frontPage(page).getByRole('button', { name: '客服', exact: true }).tap()
  await page.getByText('请先登录后联系客服').waitFor()
  await signIn(page, '13800010001')
  await frontPage(page).getByText('孩子对花生过敏').waitFor()

  await frontPage(page).getByRole('button', { name: '足迹' }).tap()
  await page.locator('.footprint').first().click()
  await page.getByRole('button', { name: '发送给客服' }).tap()
  await frontPage(page).locator('.talk.mine article').waitFor()
  await composerOf(page).fill('还没发出的话')

  // A picture opens over the chat, and the back key closes one thing at a time.
  await frontPage(page).getByRole('button', { name: '图片', exact: true }).tap()
  await frontPage(page).getByText('保存至手机相册').waitFor()
  await page.goBack()
  await frontPage(page).locator('.chat-overlay.open').waitFor()
  await page.goBack()
  await frontPage(page).locator('.chat-overlay').waitFor({ state: 'hidden' })
  expect(
    await frontPage(page)
      .locator('.app')
      .first()
      .evaluate(app => app.scrollWidth),
  ).toBe(390)

  await signOut(page)
  await followLink(page, '/subPkg/login/login')
  await frontPage(page).getByRole('button', { name: '其它方式登录' }).click()
  await signIn(page, '13800010007')
  await setOnline(page, false)
  await followLink(page, `${school}&openCs=1`)
  // The school's page may offer the same for its reviews.
  await frontPage(page).locator('.chat-overlay').getByRole('button', { name: '再试一次' }).waitFor()
  expect([await textsOf(page), await composerOf(page).inputValue()]).toEqual([[], ''])
  await setOnline(page, true)
  await frontPage(page).getByRole('log').waitFor()
  expect(await textsOf(page)).toEqual([])

  // Nobody would read what is written to a school without support.
  await followLink(page, '/subPkg/institution-detail/institution-detail?id=103&openCs=1')
  await frontPage(page).getByText('该机构暂未开通客服').waitFor()
  expect(await composerOf(page).count()).toBe(0)

  // Over the home list too, and with an answer that comes by itself.
  await followLink(page, '/pages/index/index')
  await frontPage(page).locator('#home-inst-101 h3').click()
  await frontPage(page).getByRole('button', { name: '客服', exact: true }).click()
  await frontPage(page).getByRole('button', { name: '订单保留多久？' }).click()
  await frontPage(page).getByText('未付款的订单保留 24 小时').waitFor()
  await page.goBack()
  await frontPage(page).locator('.slide.open .chat-overlay:not(.open)').waitFor({ state: 'attached' })
}, 120_000)
