import { atLeastZero, toFlag, toRecord, type LooseRecord } from '@/base/fields'
import { listenToChats } from '@/model/chat/calls'
import { requireUser } from '../core/access'
import type { Routes } from '../core/services'
import { mayRead } from './conversations'
import { conversationTopic, EVERY_CHAT_SOCKET, inboxTopic } from './live'
import { Conversations } from './records'

const FRAME_MAX_LENGTH = 1000
const UNSUPPORTED_DATA = 1003

function readFrame(text: string): LooseRecord | null {
  try {
    return text.length > FRAME_MAX_LENGTH ? null : toRecord(JSON.parse(text))
  } catch {
    return null
  }
}

const routes: Routes = (app, { db, sockets }) => {
  app.get(listenToChats.path, { websocket: true }, (socket, request) => {
    const user = requireUser(request)
    const role = toFlag(toRecord(request.query).asAgent) ? 'agent' : 'user'
    sockets.subscribe(socket, EVERY_CHAT_SOCKET)
    socket.on('message', data => {
      const frame = readFrame(String(data))
      if (!frame) return socket.close(UNSUPPORTED_DATA, 'not a frame of the chat')
      if (frame.type === 'listen_inbox') sockets.subscribe(socket, inboxTopic(user.id))
      // A refused socket stays open and silent: closed, its phone would try again every second.
      const conversation =
        frame.type === 'subscribe' && db.collection(Conversations).get(atLeastZero(frame.conversationId))
      if (conversation && mayRead(db, { conversation, user, role })) {
        sockets.subscribe(socket, conversationTopic(conversation.id, role, user.id))
      }
    })
  })
}

export default routes
