/*
 * Sends requests as the demo accounts to one test server and checks who may set up which desk,
 * what a save keeps or refuses, and how agents, quick replies and defaults behave. The server is
 * opened once for all tests, so what one test changes is still there for those after it, and their
 * order matters. Ids such as 102 or 531 and the demo accounts come from the data the server starts
 * with. Most checks go through the HTTP answers alone, with a later read or a returned list
 * showing what was stored.
 */
import { expect, test } from 'vitest'
import type { AgentQuickRepliesAnswer } from '@/model/chat/chat-answers'
import type { CsSettingsAnswer, PlatformQuickRepliesAnswer } from '@/model/chat/settings-answers'
import { openTestServer } from '../core/test-server'
import { demoAccounts } from '../demo/accounts'

type Caller = keyof typeof demoAccounts
const { api, as } = await openTestServer()

/**
 * inject hands the request to the server without a network connection, with the headers of the
 * given account.
 */
const call = (caller: Caller, method: 'GET' | 'POST' | 'PUT' | 'PATCH' | 'DELETE', url: string, payload?: object) =>
  api.inject({ method, url, payload, headers: as(caller) })

const SCHOOL = '/merchant/institutions/102/cs-config'
const PROMOTER = '/cs/affiliate/agent/cs-config'

// Each row lists the accounts that may enter; the test expects 403 for all other demo accounts.
// The rows come in pairs to show that access hangs on the single desk: the merchant has school 102
// but not 101, the sport agent hub 531 but not 532.
test.each<[string, Caller[]]>([
  [SCHOOL, ['merchant', 'admin']],
  ['/merchant/institutions/101/cs-config', ['admin']],
  ['/cs/sport/hub/531/cs-config', ['sportSupervisor', 'admin', 'sportAgent']],
  ['/cs/sport/hub/532/cs-config', ['sportSupervisor', 'admin']],
  [PROMOTER, ['promoter']],
])('%s is open to %s alone', async (url, owners) => {
  for (const caller of Object.keys(demoAccounts) as Caller[]) {
    const isOwner = owners.includes(caller)
    expect((await call(caller, 'GET', url)).statusCode, caller).toBe(isOwner ? 200 : 403)
    // The config is empty, yet the answer must be 403, so the right to the desk is checked before
    // the content. Owners are left out, which keeps this test from changing any settings.
    if (!isOwner) expect((await call(caller, 'PATCH', url, { csConfig: {} })).statusCode, caller).toBe(403)
  }
})

test('a save keeps the counts and the agent that the server knows, and refuses what does not fit', async () => {
  // Read before the reply is used, so the counts in this copy are outdated by the time it is
  // saved.
  const csConfig = (await call('merchant', 'GET', SCHOOL)).json<CsSettingsAnswer>().csConfig!
  const { id } = csConfig.quickReplies.categories[0]!.replies[0]!
  await call('merchant', 'POST', `/cs/institution/102/agent/quick-replies/${id}/use`)
  // Sends the outdated counts and a made-up agent. The server must keep the count of 1 from the
  // use above and put back the school's own merchant, 1002.
  const saved = await call('merchant', 'PATCH', SCHOOL, { csConfig: { ...csConfig, agentUid: 1 } })
  expect(saved.json().csConfig).toMatchObject({ agentUid: 1002, quickReplies: { usage: { [id]: { count: 1 } } } })

  // An address that isn't a reference to an uploaded file is refused.
  const foreignAvatar = { ...csConfig, displayAvatarUrl: 'https://tracker.example/pixel.png' }
  expect((await call('merchant', 'PATCH', SCHOOL, { csConfig: foreignAvatar })).statusCode).toBe(400)
  // 0 and 91 lie just outside the range of 1 to 90, 1.5 is inside it but not whole, and 90 is the
  // last value allowed.
  for (const [idleCloseDays, status] of [
    [0, 400],
    [91, 400],
    [1.5, 400],
    [90, 200],
  ]) {
    expect((await call('promoter', 'PATCH', PROMOTER, { csConfig: { idleCloseDays } })).statusCode).toBe(status)
  }
})

test('an agent has the inbox from being added until being removed, and their slots go with them', async () => {
  const { id: uid } = demoAccounts.parent
  // All seven days with equal start and end cover the whole clock, so the expected agent is on
  // duty whenever the test runs.
  const slot = { agentUid: uid, weekdays: [0, 1, 2, 3, 4, 5, 6], startTime: '00:00', endTime: '00:00' }
  // The parent isn't an agent yet, so the slot is refused; the same request is sent again once
  // they have been added.
  expect((await call('admin', 'POST', '/admin/cs/schedule', slot)).statusCode).toBe(404)
  await call('admin', 'POST', '/admin/cs/agents', { uid })
  await call('admin', 'POST', '/admin/cs/schedule', slot)
  // Removing the other agent must take their slots too: the schedule below is expected to hold
  // exactly one slot.
  await call('admin', 'DELETE', `/admin/cs/agents/${demoAccounts.agent.id}`)
  expect((await call('admin', 'GET', '/admin/cs/schedule')).json()).toMatchObject({
    slots: [slot],
    activeAgentUid: uid,
  })
  expect((await call('parent', 'GET', '/cs/agent/inbox')).statusCode).toBe(200)
  expect((await call('agent', 'GET', '/cs/agent/inbox')).statusCode).toBe(403)
})

test('the platform’s agents are offered what a sport hub has prepared', async () => {
  const quickReplies = {
    categories: [{ title: '试课', replies: [{ content: '周六可以试课' }] }],
    customReplies: [{ content: '请带泳帽' }],
  }
  await call('sportAgent', 'PATCH', '/cs/sport/hub/531/cs-config', { csConfig: { quickReplies } })
  const { categories } = (await call('admin', 'GET', '/cs/agent/quick-replies')).json<AgentQuickRepliesAnswer>()
  // Reduced to titles and texts, because the ids and places are of no interest here.
  const offered = categories.map(({ title, replies }) => [title, replies.map(({ content }) => content)])
  // Hub categories follow the platform's own, hence the last two. The hub's custom replies come
  // first under its bare title, then its category with the hub's title in front.
  expect(offered.slice(-2)).toEqual([
    ['小海豚体适能', ['请带泳帽']],
    ['小海豚体适能 · 试课', ['周六可以试课']],
  ])
})

test('an order from an outdated list loses no category', async () => {
  const idsIn = (answer: PlatformQuickRepliesAnswer) => answer.categories.map(({ id }) => id)
  const [first, second, third] = idsIn((await call('admin', 'GET', '/admin/cs/quick-replies')).json())
  // 999 doesn't exist, and the first two categories are missing from the request. They must follow
  // the third in their old order.
  const answer = await call('admin', 'PUT', '/admin/cs/quick-replies/categories/reorder', { orderedIds: [999, third] })
  expect(idsIn(answer.json())).toEqual([third, first, second])
})

test('the empty side of a default is translated, or else takes the other text', async () => {
  const { settings } = (await call('admin', 'GET', '/admin/cs/defaults')).json()
  // One pair lacks English and the other Chinese. The name has no translation and is copied, while
  // Thank you becomes 谢谢.
  const oneSided = {
    defaultAgentNickName: '小塔',
    defaultAgentNickNameEn: '',
    welcomeMessage: '',
    welcomeMessageEn: 'Thank you',
  }
  // Compared as a whole, so a setting that wasn't meant to change would show as well.
  expect((await call('admin', 'PUT', '/admin/cs/defaults', { ...settings, ...oneSided })).json().settings).toEqual({
    ...settings,
    ...oneSided,
    defaultAgentNickNameEn: '小塔',
    welcomeMessage: '谢谢',
  })
})

test('what an administrator sends again, because the answer was lost, is there once', async () => {
  const { categories } = (await call('admin', 'GET', '/admin/cs/quick-replies')).json<PlatformQuickRepliesAnswer>()
  const slot = { agentUid: demoAccounts.agent.id, weekdays: [6, 2], startTime: '07:00', endTime: '08:00' }
  const posts = {
    schedule: slot,
    'smart-replies': { question: '有校车吗？', questionEn: '', answer: '有', answerEn: '' },
    'quick-replies': { categoryId: categories[0]!.id, content: '马上回来', contentEn: '' },
    'quick-replies/categories': { title: '新分类' },
  }
  for (const [path, body] of Object.entries(posts)) {
    const send = async () => (await call('admin', 'POST', `/admin/cs/${path}`, body)).json()
    // The first answer is awaited before the second request goes out. The whole answers are
    // compared, so a new id or a second category of the same title would show.
    expect(await send(), path).toEqual(await send())
  }
})
