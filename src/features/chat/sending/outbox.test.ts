import { beforeEach, expect, test, vi } from 'vitest'
import { ApiError } from '@/api/api-error'
import type { ChatMessageView } from '@/model/chat/chat-messages'
import { storage } from '@/phone/storage/storage'
import { openConversationStore, type ConversationStore } from '@/records/chat/conversation-store'
import { clearChatLocalCaches, CS_MSG_CACHE_PREFIX } from '@/records/chat/local-chats'
import { deliver, resumeInterrupted, setOff } from './outbox'

/** What the server says to each message, by its content. */
let answers: Record<string, () => unknown>
let received: string[]

async function transfer(_: ConversationStore, { clientMsgId, content }: ChatMessageView) {
  const answer = await answers[content]?.()
  if (answer) return answer
  received.push(content)
  return { busy: false, message: { id: received.length, clientMsgId, content } }
}

const deleted = vi.hoisted((): string[] => [])
vi.mock('@/phone/storage/files', () => ({
  listFiles: async () => [],
  copyFile: async (_: string, to: string) => to,
  deleteFile: async (path: string) => void deleted.push(path),
}))
vi.mock('@/phone/layers/feedback', () => ({ showToast: () => {} }))
vi.mock('@/media/cache/prefetch', () => ({ invalidateStaleMediaForRecord: () => [] }))
vi.mock('./transfers', () => ({
  transfers: { text: transfer, image: transfer, video: transfer },
}))

beforeEach(() => {
  clearChatLocalCaches()
  answers = {}
  received = []
})

const refuse = (statusCode?: number, code?: string) => () => {
  throw new ApiError('no', { statusCode, code })
}

test.each([
  ['no network', refuse(), 'failed'],
  ['a closed desk', refuse(409, 'INST_CS_UNAVAILABLE'), 'failed'],
  ['a busy agent', () => ({ busy: true }), 'failed'],
  ['an upload that broke off', refuse(400, 'BROKEN_UPLOAD'), 'failed'],
  ['a damaged picture', refuse(400, 'INVALID_IMAGE'), 'gone'],
  ['one that is too large', refuse(413, 'TOO_LARGE'), 'gone'],
])('%s', async (_, answer, expected) => {
  const store = openConversationStore(1)
  answers = { a: answer }
  await Promise.all([setOff(store, false, { type: 'image', content: 'a' }), setOff(store, false, { content: 'b' })])
  const [first] = store.cache.messages
  expect(first?.uploadFailed ? 'failed' : 'gone').toBe(expected)
  expect(received).toEqual(['b'])
  if (expected === 'gone') return
  answers = {}
  expect(await deliver(store, first!.clientMsgId)).toBe(true)
  expect(store.cache.messages.map(({ content }) => content)).toEqual(['b', 'a'])
})

test('what a bad line swallows twice still arrives before what was sent after it', async () => {
  const store = openConversationStore(1)
  let tries = 0
  answers = { a: () => (++tries < 3 ? refuse()() : undefined) }
  await Promise.all(['a', 'b'].map(content => setOff(store, false, { content })))
  expect(received).toEqual(['a', 'b'])
})

test('a repeated try sends what the one before has made of the message, such as a smaller picture', async () => {
  const store = openConversationStore(1)
  answers = {
    large: () => {
      store.patchSentMessage(store.cache.messages[0]!.clientMsgId, { content: 'small' })
      refuse()()
    },
  }
  await setOff(store, false, { type: 'image', content: 'large' })
  expect(received).toEqual(['small'])
})

test('a refused text comes back into the composer', async () => {
  const store = openConversationStore(1)
  answers = { a: refuse(400) }
  store.draft.value = 'typing'
  await setOff(store, false, { content: 'a' })
  expect([store.cache.messages, store.draft.value]).toEqual([[], 'a\ntyping'])
})

test('all arrive in the order of sending, a long video holds up nobody, and a restart goes on with the rest', async () => {
  const store = openConversationStore(1)
  const never = () => new Promise(() => {})
  answers = { slow: () => new Promise(resolve => setTimeout(resolve, 20)), video: never, last: never }
  const sent = ['slow', 'next'].map(content => setOff(store, false, { type: 'image', content }))
  void setOff(store, false, { type: 'video', content: 'video' })
  sent.push(setOff(store, false, { content: 'text' }))
  void setOff(store, false, { content: 'last' })
  expect(store.cache.messages.map(({ content }) => content)).toEqual(['slow', 'next', 'video', 'text', 'last'])
  expect(await Promise.all(sent)).toEqual([true, true, true])
  expect(received).toEqual(['slow', 'next', 'text'])

  // What is stored when the app ends is read by a store that knows of no sending.
  store.saveNow()
  storage.set(`${CS_MSG_CACHE_PREFIX}2`, storage.get(`${CS_MSG_CACHE_PREFIX}1`))
  const restarted = openConversationStore(2)
  answers = {}
  resumeInterrupted(restarted)
  await vi.waitFor(() => expect(received).toEqual(['slow', 'next', 'text', 'video', 'last']))
})

test.each(['the answer', 'the socket', 'a picture without a message'])(
  'a server that does not repeat the name of a message has it once: %s comes first',
  async first => {
    const store = openConversationStore(3)
    const stored = { id: 7, senderUid: 0, type: 'image', content: 'a' }
    let sent = 0
    answers = {
      a: () => {
        sent++
        if (first === 'the socket') store.applyMessages([stored])
        return first.startsWith('a picture') ? { imageUrl: '/a.jpg' } : { busy: false, message: stored }
      },
    }
    await setOff(store, false, { type: 'image', content: 'a' })
    store.applyMessages([stored])
    resumeInterrupted(store)
    await new Promise(resolve => setTimeout(resolve, 30))
    expect([store.cache.messages.map(({ id }) => id), sent]).toEqual([[7], 1])
  },
)

test('of a picture that was picked, only the copy in the chat stays on the phone', async () => {
  const path = '_doc/app_temp/a.jpg'
  await setOff(openConversationStore(1), false, { type: 'image', content: 'a', localPreview: path })
  expect(deleted).toEqual([path])
})
