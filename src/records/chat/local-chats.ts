/** All that chats leave on the phone, and when it goes. The start of the app loads this file, so it stays small. */
import { ref } from 'vue'
import { atLeastZero, toList, toText } from '@/base/fields'
import { deleteFile, listFiles } from '@/phone/storage/files'
import { storage } from '@/phone/storage/storage'
import { CS_CONV_ID_PREFIX } from './conversation-ids'

export const CS_MSG_CACHE_PREFIX = 'cs_msg_cache_v1_'
export const CS_DRAFT_PREFIX = 'cs_draft_v1_'
export const SENT_MEDIA_KEY = 'cs_chat_media_dedup_v1'
export const CHAT_SENT_DIR = '_doc/chat-sent'
/** The ids of conversations in which something is on its way. */
const UNSENT_KEY = 'cs_unsent_v1'
const OWNER_KEY = 'cs_chat_owner_v1'

/** Rises with each clearing. Whatever holds messages in memory drops them then, and stores nothing more. */
export const chatClearings = ref(0)

export function clearChatLocalCaches(): void {
  const prefixes = [CS_CONV_ID_PREFIX, CS_MSG_CACHE_PREFIX, CS_DRAFT_PREFIX, SENT_MEDIA_KEY, UNSENT_KEY]
  for (const key of storage.keys()) {
    if (prefixes.some(prefix => key.startsWith(prefix))) storage.remove(key)
  }
  chatClearings.value++
  listFiles(CHAT_SENT_DIR)
    .then(files => Promise.all(files.map(({ path }) => deleteFile(path))))
    .catch(() => {})
}

export const readUnsentChats = (): readonly number[] => toList(storage.get(UNSENT_KEY)).map(atLeastZero)

export function noteUnsentChat(conversationId: number, isUnsent: boolean): void {
  const known = readUnsentChats()
  if (known.includes(conversationId) === isUnsent) return
  storage.set(UNSENT_KEY, isUnsent ? [...known, conversationId] : known.filter(id => id !== conversationId))
}

const isOwner = (uid: number | string) => toText(storage.get(OWNER_KEY)) === toText(uid)

/**
 * At the start and with every change of the session: the next account on this phone finds nothing of the last one. As long
 * as nobody is signed in it stays, so that whoever was signed out finds what they had written.
 */
export function keepChatsOnlyOf(uid: number | string | undefined): void {
  if (!uid || isOwner(uid)) return
  clearChatLocalCaches()
  storage.set(OWNER_KEY, toText(uid))
}

export function forgetChatsOf(uid: number | string): void {
  if (isOwner(uid)) clearChatLocalCaches()
}
