/*
 * Drives the chat API over injected HTTP requests and sockets, with demo accounts as callers, and
 * checks access, states, unread counts, paging and live frames. One server and one database,
 * opened when the module loads, are shared, so what a test changes is still there for the next.
 * The order therefore matters: the socket test takes the agent's rights away and clears the chat
 * records, which is why it comes after the tests that need both. The shift cases at the end call
 * `isOnDuty` directly and depend on no stored data.
 */
import { once } from 'node:events'
import { expect, test, vi } from 'vitest'
import type { ChatMessage, CsSocketFrame } from '@/model/chat/chat-answers'
import { normalizeCsConfig } from '@/model/chat/cs-config'
import { Users } from '../account/records'
import { openTestServer } from '../core/test-server'
import { demoAccounts } from '../demo/accounts'
import { longChat } from '../demo/conversations'
import { familyUid } from '../demo/families'
import { Institutions } from '../institutions/records'
import { Conversations } from './records'
import { isOnDuty } from '../chat-settings/service-hours'
import { AgentDefaults } from '../chat-settings/records'

type Caller = keyof typeof demoAccounts
const { api, as, services } = await openTestServer()
const { db } = services

/**
 * A payload turns the request into a POST. The HTTP status is spread in last, so it wins over a
 * `status` field at the top of the body.
 */
async function call(caller: Caller, url: string, payload?: object) {
  const answer = await api.inject({ method: payload ? 'POST' : 'GET', url, payload, headers: as(caller) })
  return { ...answer.json(), status: answer.statusCode }
}

/**
 * The GET begins the conversation if there is none yet, so asking twice for the same caller and
 * desk gives the same id.
 */
async function chatOf(caller: Caller, path = '/cs/conversation/mine') {
  const { id } = (await call(caller, path)).conversation
  return { id: id as number, path: `/cs/conversations/${id}` }
}

test('only its customer, its agents and auditors get into a conversation', async () => {
  const platform = await chatOf('parent')
  const school = await chatOf('parent', '/cs/institution/102/conversation')
  // Each row expects one status for reading and one for writing. The platform's agent is kept out
  // of the school's chat and the school's merchant out of the platform's, while the admin may read
  // the school's chat (200) but not write there (403).
  const cases: [Caller, string, asAgent: boolean, read: number, write: number][] = [
    ['parent', platform.path, false, 200, 200],
    ['parent', platform.path, true, 403, 403],
    ['promoter', platform.path, false, 403, 403],
    ['agent', platform.path, true, 200, 200],
    ['merchant', platform.path, true, 403, 403],
    ['agent', school.path, true, 403, 403],
    ['merchant', school.path, true, 200, 200],
    ['admin', school.path, true, 200, 403],
    ['parent', '/cs/conversations/9999', false, 404, 404],
  ]
  for (const [caller, path, asAgent, ...statuses] of cases) {
    const read = await call(caller, `${path}/messages?asAgent=${Number(asAgent)}`)
    const written = await call(caller, `${path}/messages`, { asAgent, content: 'hello' })
    expect([read.status, written.status], `${caller} in ${path}`).toEqual(statuses)
  }
  // From here on administrators may write, and the setting stays on for the tests below.
  db.write(AgentDefaults, { ...db.read(AgentDefaults), adminCanReply: true })
  const readByAgent = async () => (await call('merchant', `${school.path}?asAgent=1`)).conversation.agentLastReadMsgId
  const before = await readByAgent()
  // An administrator who looks at a chat must not mark it as read for the school's own agents,
  // even with an id far beyond the newest message.
  await call('admin', `${school.path}/read`, { asAgent: true, lastMessageId: 1e6 })
  expect(await readByAgent()).toBe(before)
  const { message } = await call('admin', `${school.path}/messages`, { asAgent: true, content: 'hello' })
  expect(message.senderNick).not.toBe(demoAccounts.admin.nickName)
  expect((await call('parent', '/cs/institution/103/conversation')).error).toBe('INST_CS_UNAVAILABLE')
  // The same search gives the merchant nothing and the platform's agent one hit, so results are
  // limited to the chats each of them answers.
  expect((await call('merchant', '/cs/agent/messages/search?q=寒假')).list).toEqual([])
  expect((await call('agent', '/cs/agent/messages/search?q=寒假')).list).toMatchObject([
    { conversationId: platform.id },
  ])
})

test('a school answers from its approval on, and a closed desk promises no hours', async () => {
  const schools = db.collection(Institutions)
  // A school without a stored config must fall back to defaults that are switched on, with weekday
  // hours from 09:00 to 18:00.
  schools.update(102, school => (school.csConfig = null))
  const { path } = await chatOf('parent', '/cs/institution/102/conversation')
  expect((await call('parent', path)).serviceHours.lines).toEqual(['周一至周五 09:00–18:00'])
  const { list } = await call('parent', '/institutions/public')
  expect(list.find(({ id }: { id: number }) => id === 102).institutionCsEnabled).toBe(true)
  // Switching the desk off leaves the existing conversation readable. Only its hours disappear,
  // and new messages are refused.
  schools.update(102, school => (school.csConfig = { ...normalizeCsConfig(null), enabled: false }))
  expect((await call('parent', path)).serviceHours).toBeNull()
  expect((await call('parent', `${path}/messages`, { content: 'hello' })).error).toBe('INST_CS_UNAVAILABLE')
})

test('a picture of a chat is signed for its readers alone', async () => {
  const { path } = await chatOf('parent')
  const imageBase64 = Buffer.from('GIF89a      ').toString('base64')
  const { key } = (await call('parent', `${path}/messages/image-json`, { imageBase64 })).message.imageUrl
  // `toMatchObject` also compares the length of arrays, so asking for the picture and its
  // thumbnail has to give a single item, under the key of the picture itself.
  const keys = [key, `thumbnails/list/${key}.webp`]
  for (const caller of ['parent', 'agent', 'admin', 'merchant'] as const) {
    const { items } = await call(caller, '/media/sign', { keys })
    expect(items, caller).toMatchObject(caller === 'merchant' ? [] : [{ key }])
  }
  // Without a login the answer is an empty list and not an error.
  const guest = await api.inject({ method: 'POST', url: '/media/sign', payload: { keys } })
  expect(guest.json().items).toEqual([])
})

test('a conversation goes through its states, and counts what is unread', async () => {
  const { path } = await chatOf('supervisor')
  const say = (content: string, more = {}) => call('supervisor', `${path}/messages`, { content, ...more })
  const status = async () => (await call('supervisor', path)).conversation.status

  const first = await say('one', { clientMsgId: 'a' })
  expect(first.welcome.content).toBe('您好，请问有什么可以帮到您？')
  // Sending again with the same `clientMsgId` gives back the first message, so a retry by the app
  // creates no duplicate.
  expect((await say('one', { clientMsgId: 'a' })).message.id).toBe(first.message.id)
  expect((await say('two')).welcome).toBeUndefined()
  expect(await status()).toBe('new')

  const { message } = await call('agent', `${path}/messages`, {
    asAgent: true,
    content: 'yes',
    replyToId: first.message.id,
  })
  expect([await status(), message.replyTo.preview]).toEqual(['replied', 'one'])
  // The two unread messages are the welcome and the reply, since both come from the agents' side.
  expect(await call('supervisor', '/user/notifications/summary')).toMatchObject({
    csUnread: 2,
    latest: { body: 'yes' },
  })
  // A mark beyond the newest message is cut back to that message, and a later, lower mark does not
  // move it back.
  await call('supervisor', `${path}/read`, { lastMessageId: message.id + 1000 })
  await call('supervisor', `${path}/read`, { lastMessageId: 1 })
  expect((await call('supervisor', path)).conversation.userLastReadMsgId).toBe(message.id)
  expect((await call('supervisor', '/cs/unread-count')).userUnread).toBe(0)

  await call('agent', `${path}/block`, { duration: '15m' })
  // A blocked customer gets no error on sending: the answer only says `busy`.
  expect([await status(), (await say('three')).busy]).toEqual(['blocked', true])
  await call('agent', `${path}/unblock`, {})
  await call('agent', `${path}/close`, { note: '' })
  // Writing into a closed conversation opens it again as new, with a fresh welcome in the language
  // sent along with the message.
  expect((await say('four', { locale: 'en' })).welcome.content).toBe('Hello! How can we help you?')
  expect(await status()).toBe('new')
  // Closing is done from the agents' side, so the customer is refused even in their own
  // conversation.
  expect((await call('supervisor', `${path}/close`, {})).status).toBe(403)
})

test('a message is told to the other side, and never to its sender', async () => {
  const push = vi.spyOn(services.notices, 'push')
  async function toldOf(caller: Caller, path: string, asAgent = false) {
    // Calls from earlier sends are dropped first, so the result holds only the recipients of this
    // one message.
    push.mockClear()
    await call(caller, `${path}/messages`, { asAgent, content: 'hello' })
    return push.mock.calls.map(([to]) => to)
  }
  const uidOf = (caller: Caller) => ({ uid: demoAccounts[caller].id })
  const family = await chatOf('parent')
  expect(await toldOf('parent', family.path)).toEqual([uidOf('agent')])
  expect(await toldOf('agent', family.path, true)).toEqual([uidOf('parent')])
  // Here the agent is the customer of the very desk they answer for, so they would be told of
  // their own question if senders were not left out.
  const ownQuestion = await chatOf('agent')
  expect(await toldOf('agent', ownQuestion.path)).toEqual([])
})

test('pages join up in both directions, and days are those of the phone', async () => {
  const { id } = db.collection(Conversations).first({ userUid: familyUid(longChat.nickName) })!
  const page = (query: string) => call('agent', `/cs/conversations/${id}/messages${query}&asAgent=1`)
  const idsOf = ({ messages }: { messages: ChatMessage[] }) => messages.map(each => each.id)
  const newest = await page('?')
  const before = await page(`?beforeId=${idsOf(newest)[0]}`)
  // Going back from the oldest message of the newest page and then forward again must land on
  // exactly that page, with no message lost or repeated at the seam.
  expect(idsOf(await page(`?afterId=${idsOf(before).at(-1)}`))).toEqual(idsOf(newest))
  expect([newest.hasMore, newest.hasNewer, before.hasNewer]).toEqual([true, false, true])

  const [{ date, firstId }] = (await page('/dates?utcOffset=-300')).dates
  // The day has to be asked for with the same offset as the list of dates, or its limits would
  // shift and `firstId` would no longer be the first message.
  const day = await page(`?date=${date}&utcOffset=-300`)
  expect([idsOf(day)[0], day.messages.length, day.hasMore]).toEqual([firstId, 10, false])
})

test('a socket hears only what its owner may read, and a bad frame closes no other', async () => {
  const { id, path } = await chatOf('parent')
  await api.ready()
  async function listen(caller: Caller, asAgent: number) {
    // The socket takes its token from the query, so the seven characters of "Bearer " are cut off
    // the header value.
    const socket = await api.injectWS(`/cs/ws?token=${as(caller).authorization.slice(7)}&asAgent=${asAgent}`)
    const heard: string[] = []
    socket.on('message', data => heard.push((JSON.parse(String(data)) as CsSocketFrame).type))
    // All sockets ask for both the conversation and the inbox. The frames they hear show which of
    // the requests were granted.
    socket.send(JSON.stringify({ type: 'subscribe', conversationId: id }))
    socket.send(JSON.stringify({ type: 'listen_inbox' }))
    return { socket, heard }
  }
  const [parent, agent, stranger, broken] = [
    await listen('parent', 0),
    await listen('agent', 1),
    await listen('merchant', 1),
    await listen('parent', 0),
  ]
  broken.socket.send('{')
  // Waiting for the close makes sure that the bad frame has been dealt with before the other
  // sockets are put to use.
  await once(broken.socket, 'close')

  await call('parent', `${path}/messages`, { content: 'heard' })
  // The agent loses the role while already subscribed, so the second message must not reach that
  // socket: rights count when a frame is sent, not just when a socket subscribes.
  db.collection(Users).update(demoAccounts.agent.id, user => (user.isCsAgent = false))
  await call('parent', `${path}/messages`, { content: 'no longer' })
  await call('admin', '/admin/cs/clear-all-chat-records', { confirm: true })
  // Frames arrive asynchronously, so the lists are compared again until they match or the wait
  // times out.
  await vi.waitFor(() => {
    expect(parent.heard).toEqual(['message', 'message', 'chat_cleared'])
    expect(agent.heard).toEqual(['message', 'inbox_update', 'chat_cleared'])
    expect(stranger.heard).toEqual(['chat_cleared'])
  })
  for (const { socket } of [parent, agent, stranger]) socket.terminate()
})

// 11 September 2026 is a Friday. Saturday 01:59 still belongs to Friday's shift, whereas Friday
// 01:00 would belong to a shift begun on Thursday, and there is none.
test.each([
  ['2026-09-11T21:59+08:00', false],
  ['2026-09-11T22:00+08:00', true],
  ['2026-09-12T01:59+08:00', true],
  ['2026-09-11T01:00+08:00', false],
])('a Friday night shift at %s', (time, expected) => {
  expect(isOnDuty({ weekdays: [5], startTime: '22:00', endTime: '02:00' }, Date.parse(time))).toBe(expected)
})
