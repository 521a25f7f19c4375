/*
 * Checks over HTTP who may open which inbox, what the lists and threads contain, and that the
 * unread badges agree with them. The tests run against one server filled with demo data, and what
 * one test writes is still there for the next. Where earlier messages could shift a number, a test
 * reads the state first and compares against it; other expectations rest on the demo data as it
 * stands at that point, so adding or moving a test can change them.
 */
import { expect, test } from 'vitest'
import type { CsInboxAnswer, CsUserThreadsAnswer } from '@/model/chat/inbox-answers'
import { openTestServer } from '../core/test-server'
import { demoAccounts } from '../demo/accounts'
import { familyUid } from '../demo/families'
import { promoterCustomers } from '../demo/inboxes'
import { HubItems } from '../hub/records'

type Caller = keyof typeof demoAccounts
const { api, as, services } = await openTestServer()

/**
 * A payload turns the request into a POST; without one it is a GET.
 */
const call = (caller: Caller, url: string, payload?: object) =>
  api.inject({ method: payload ? 'POST' : 'GET', url, payload, headers: as(caller) })

/**
 * Joins both parts of the answer, today's first, which keeps the newest on top and makes the tests
 * independent of the day on which the demo messages fall.
 */
async function inboxOf(caller: Caller, url: string) {
  const { todayItems = [], historyItems = [], counts } = (await call(caller, url)).json<CsInboxAnswer>()
  const entries = [...todayItems, ...historyItems]
  return { entries, names: entries.map(({ userNickName }) => userNickName), counts }
}

test.each<[string, Caller]>([
  ['/cs/agent', 'agent'],
  ['/cs/institution/102/agent', 'merchant'],
  ['/cs/affiliate/agent', 'promoter'],
])('%s is open to the %s alone', async (path, owner) => {
  // Five callers times three addresses: fifteen requests for each row of the table, of which three
  // succeed. The label names the pair that failed.
  for (const caller of ['parent', 'agent', 'merchant', 'promoter', 'admin'] as const) {
    for (const end of ['inbox', 'inbox/counts', 'recent']) {
      expect((await call(caller, `${path}/${end}`)).statusCode, `${caller} ${end}`).toBe(caller === owner ? 200 : 403)
    }
  }
  // Having one inbox opens no other: the merchant of school 102 is refused at school 101 too.
  expect((await call(owner, '/cs/institution/101/agent/inbox')).statusCode).toBe(403)
})

test('an inbox lists what was written to its own desk, by status, and a chat that was only opened not at all', async () => {
  // Opens a conversation without writing, so its `lastMessageId` is still 0 and the inbox has to
  // leave it out.
  const { conversation } = (await call('supervisor', '/cs/conversation/mine')).json()
  const before = await inboxOf('agent', '/cs/agent/inbox')
  expect(before.names).not.toContain('周敏')
  expect(before.names).not.toContain('Mia妈')
  expect((await inboxOf('merchant', '/cs/institution/102/agent/inbox')).names).toEqual(['Mia妈', '林晓雯', '王先生'])

  // The first message is what brings the conversation into the inbox.
  await call('supervisor', `/cs/conversations/${conversation.id}/messages`, { content: '你好' })
  const fresh = await inboxOf('agent', '/cs/agent/inbox?status=new')
  // The greeting that answers by itself does not hide the question.
  expect(fresh.entries[0]).toMatchObject({
    userNickName: '周敏',
    lastPreview: '你好',
    unreadCount: 1,
    statusLabel: '新咨询',
  })
  // The counts cover the whole inbox although only new entries were asked for: `all` grows by the
  // one conversation just written to, while `new` equals the length of the filtered list.
  expect(fresh.counts).toMatchObject({ all: before.entries.length + 1, new: fresh.entries.length, blocked: 1 })
  expect((await inboxOf('agent', '/cs/agent/inbox?status=blocked')).names).toEqual(['Kevin'])
})

test('threads begin with the platform, also for somebody who never wrote', async () => {
  const threadsOf = async (caller: Caller) =>
    (await call(caller, '/cs/conversations/threads')).json<CsUserThreadsAnswer>().threads
  // Matching against an array also checks its length, so the platform is the one thread here. Id 0
  // shows that listing it began no conversation.
  expect(await threadsOf('sportSupervisor')).toMatchObject([
    { kind: 'platform', conversationId: 0, lastMessageAt: null },
  ])
  // Opened but not written to, so school 101 must be missing from the threads below while 102
  // stays.
  await call('parent', '/cs/institution/101/conversation')
  expect(await threadsOf('parent')).toMatchObject([{ kind: 'platform' }, { kind: 'institution', institutionId: 102 }])
})

test('a promoter begins chats only with their own customers', async () => {
  const begin = (userUid: number) => call('promoter', '/cs/affiliate/agent/conversations', { userUid })
  expect((await call('promoter', '/cs/affiliate/agent/customers')).json().list).toHaveLength(promoterCustomers.length)
  expect((await begin(familyUid('Ananya'))).json().conversation.id).toBeGreaterThan(0)
  // The parent is a real account but not attributed to this promoter, which is what the 403
  // depends on.
  expect((await begin(demoAccounts.parent.id)).statusCode).toBe(403)
})

test('the badge counts only what its owner finds in a list', async () => {
  const unreadOf = async (caller: Caller) => (await call(caller, '/cs/unread-count')).json()
  // Opens the chat at a desk, writes to it as a customer and returns its id.
  const write = async (caller: Caller, desk: string) => {
    const { conversation } = (await call(caller, `/cs/${desk}/conversation`)).json()
    await call(caller, `/cs/conversations/${conversation.id}/messages`, { content: 'hello' })
    return conversation.id
  }
  const before = await unreadOf('agent')
  const service = services.db.collection(HubItems).first({ module: 'sport', status: 'online' })!
  // A question about a service lands in the platform's inbox, titled with the service. It accounts
  // for the one extra unread expected of the agent below.
  const withPlatform = await write('parent', `hub/${service.id}`)
  const { entries } = await inboxOf('agent', '/cs/agent/inbox')
  expect(entries.find(({ id }) => id === withPlatform)?.subject).toBe(service.title)
  const withSchool = await write('agent', 'institution/102')
  // The school's answer is unread for the agent as a customer, yet `userUnread` must stay 0: for
  // platform agents the inbox takes the place of their own threads, so they would find it in no
  // list.
  const answer = await call('merchant', `/cs/conversations/${withSchool}/messages`, { asAgent: true, content: 'yes' })
  expect(answer.statusCode).toBe(200)
  expect(await unreadOf('agent')).toEqual({ userUnread: 0, agentUnread: before.agentUnread + 1 })
  expect((await unreadOf('sportAgent')).agentUnread).toBe(0)
  const summaryOf = async (caller: Caller) => (await call(caller, '/user/notifications/summary')).json()
  // `csUnread` is the sum of the parts: 0 + 2 + 0 + 0.
  expect(await summaryOf('merchant')).toMatchObject({
    csUnread: 2,
    unread: { own: 0, schools: { 102: 2 }, promoter: 0, platform: 0 },
  })
  expect(await summaryOf('promoter')).toMatchObject({
    csUnread: 1,
    unread: { own: 0, schools: {}, promoter: 1, platform: 0 },
  })
})
