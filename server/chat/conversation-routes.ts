import { requireUser } from '../core/access'
import type { Routes } from '../core/services'
import { Conversations, Messages } from './records'

const routes: Routes = (app, { db, media, deletion }) => {
  const conversations = db.collection(Conversations)
  const messages = db.collection(Messages)

  app.get('/cs/conversation/mine', async request => {
    const { id: userUid } = requireUser(request)
    const conversation = conversations.first({ userUid }) ?? conversations.insert({ userUid, createdAt: Date.now() })
    return { conversation: { id: conversation.id } }
  })

  deletion.cleanUpBy(userUid => {
    for (const { id: conversationId } of conversations.find({ userUid })) {
      const keys = messages.find({ conversationId }).map(({ mediaKey }) => mediaKey)
      messages.delete({ conversationId })
      // An agent may have sent a file on to another family.
      for (const key of keys) if (!messages.first({ mediaKey: key })) media.delete(key)
    }
    conversations.delete({ userUid })
  })
}

export default routes
