/** What is typed for one conversation. It outlasts a reload, and takes back the texts that could not be sent. */
import { computed, ref } from 'vue'
import { toList, toRecord, toText } from '@/base/fields'
import { newClientMsgId } from '@/model/chat/chat-messages'
import { storage } from '@/phone/storage/storage'
import { CS_DRAFT_PREFIX } from './local-chats'

interface TypedText {
  content: string
  clientMsgId: string
}

export function openChatDraft(conversationId: number, mayStore: () => boolean) {
  const key = CS_DRAFT_PREFIX + conversationId
  const stored = toRecord(storage.get(key))
  const typed = ref(typeof stored.text === 'string' ? stored.text : '')
  /** Texts whose sending failed. The server may have them all the same, when only its answer was lost. */
  let returned: TypedText[] = toList(stored.returned)
    .map(toRecord)
    .map(each => ({ content: toText(each.content), clientMsgId: toText(each.clientMsgId) }))

  const text = computed({
    get: () => typed.value,
    set(value: string) {
      typed.value = value
      if (!mayStore()) return
      if (value) storage.set(key, { text: value, returned })
      else storage.remove(key)
    },
  })

  /** Empties the composer. A text that is sent again unchanged keeps its name, so that the server keeps it once. */
  function take(): TypedText {
    const content = text.value.trim()
    const clientMsgId = returned.find(each => each.content === content)?.clientMsgId ?? newClientMsgId()
    returned = []
    text.value = ''
    return { content, clientMsgId }
  }

  /** It goes behind the texts that came back before it, and before what has been typed since. */
  function giveBack(failed: TypedText): void {
    const earlier = returned.map(({ content }) => content).join('\n')
    const before = text.value.startsWith(earlier) ? earlier : ''
    const after = text.value.slice(before.length).replace(/^\n/, '')
    returned = [...returned, failed]
    text.value = [before, failed.content, after].filter(Boolean).join('\n')
  }

  /** A message has come in. When it is one that seemed to have failed, it leaves the composer. */
  function noteArrival(clientMsgId: string): void {
    const arrived = returned.find(each => each.clientMsgId === clientMsgId)
    if (!arrived) return
    returned = returned.filter(each => each !== arrived)
    text.value = `\n${text.value}\n`.replace(`\n${arrived.content}\n`, '\n').slice(1, -1)
  }

  return { text, take, giveBack, noteArrival }
}
