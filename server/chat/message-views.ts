/** What the app gets to see of a message. */
import type { MediaValue } from '@/base/media-ref'
import type { ChatLocale, ChatMessage } from '@/model/chat/chat-answers'
import { messagePreviewText } from '@/model/chat/chat-messages'
import { Users } from '../account/records'
import type { Documents, Stored } from '../core/documents'
import type { Texts } from '../core/problem'
import { describeDesk } from './desks'
import { Messages, type Conversation, type Message } from './records'
import { AgentProfiles } from '../chat-settings/records'

/** Gives the name and the picture of each sender in a conversation. Agents appear as their desk, never by their account. */
function facesIn(db: Documents, conversation: Conversation) {
  const desk = describeDesk(db, conversation)
  const customer = db.collection(Users).get(conversation.userUid)
  return ({ senderUid, senderRole }: Message): { name: Texts; avatar: MediaValue } => {
    const own =
      senderRole === 'agent' && conversation.kind === 'platform' && db.collection(AgentProfiles).get(senderUid)
    const { displayNickName, displayAvatarUrl } = own || {}
    const nickName = senderRole === 'user' ? (customer?.nickName ?? '') : displayNickName || null
    return {
      name: nickName === null ? desk.name : [nickName, nickName],
      avatar: senderRole === 'user' ? (customer?.avatarUrl ?? '') : displayAvatarUrl || desk.avatar,
    }
  }
}

/** Gives the function that shows the messages of one conversation. */
export function messageViewer(db: Documents, conversation: Conversation, locale: ChatLocale) {
  const faceOf = facesIn(db, conversation)
  const nickOf = (message: Message) => faceOf(message).name[locale === 'en' ? 1 : 0]
  return (message: Stored<Message>): ChatMessage => {
    const { id, clientMsgId, senderUid, senderRole, type, content, mediaKey, videoThumb, replyToId, createdAt } =
      message
    const quoted = replyToId === null ? undefined : db.collection(Messages).get(replyToId)
    return {
      id,
      clientMsgId,
      senderUid,
      senderRole,
      senderNick: nickOf(message),
      senderAvatar: faceOf(message).avatar,
      type,
      content,
      imageUrl: mediaKey && { key: mediaKey, updatedAt: createdAt },
      videoThumb,
      replyTo: quoted
        ? {
            id: quoted.id,
            type: quoted.type,
            preview: messagePreviewText(quoted, locale),
            senderRole: quoted.senderRole,
            senderNick: nickOf(quoted),
          }
        : null,
      createdAt: new Date(createdAt).toISOString(),
    }
  }
}

/** What a push or the summary of unread things says of a message. */
export function noticeOf(db: Documents, conversation: Stored<Conversation>, message: Message) {
  const { id: conversationId, kind, subjectId } = conversation
  const body: Texts = [messagePreviewText(message, 'zh-Hans'), messagePreviewText(message, 'en')]
  const payload = {
    type: 'cs',
    conversationId,
    ...(kind === 'institution' && { institutionId: subjectId }),
    ...(kind === 'hub' && { hubItemId: subjectId }),
  }
  return { title: facesIn(db, conversation)(message).name, body, payload }
}
