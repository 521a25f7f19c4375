/** What is typed for one conversation. It outlasts a reload. */
import { computed, ref } from 'vue'
import { toRecord } from '@/base/fields'
import { storage } from '@/phone/storage/storage'
import { CS_DRAFT_PREFIX } from './local-chats'

export function openChatDraft(conversationId: number, mayStore: () => boolean) {
  const key = CS_DRAFT_PREFIX + conversationId
  const stored = toRecord(storage.get(key))
  const typed = ref(typeof stored.text === 'string' ? stored.text : '')
  return computed({
    get: () => typed.value,
    set(text: string) {
      typed.value = text
      if (!mayStore()) return
      if (text) storage.set(key, { text })
      else storage.remove(key)
    },
  })
}
