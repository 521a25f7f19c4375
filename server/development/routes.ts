import { openToAnyone } from '../core/access'
import { optional, readInput, text, wholeNumber } from '../core/input'
import { readPage } from '../core/web/pages'
import type { Texts } from '../core/problem'
import type { Routes } from '../core/services'
import { PushPhones, SystemMessages } from '../notices/records'

/** For building and trying the app on one's own machine: nobody else may read codes or send pushes. */
const routes: Routes = (app, { db, outbox }) => {
  /** The app asks for the count right after a push, so the person must have as many messages as its badge says. */
  function fillUnread(clientId: string, badge: number, message: { title: string; content: string }): void {
    const uid = db.collection(PushPhones).first({ clientId })?.uid
    if (uid === undefined) return
    const messages = db.collection(SystemMessages)
    const title: Texts = [message.title, message.title]
    const body: Texts = [message.content, message.content]
    for (let unread = messages.count({ uid, isRead: false }); unread < badge; unread++) {
      messages.insert({ uid, title, body, payload: { type: 'system' }, isRead: false, createdAt: Date.now() })
    }
  }

  app.get('/dev/push', { websocket: true, ...openToAnyone }, (socket, { query }) => {
    const { cid } = readInput(query, { cid: text({ min: 1, max: 64 }) })
    outbox.connectPhone(cid, socket)
  })

  app.get('/dev/outbox', openToAnyone, async (_request, reply) =>
    reply.type('text/html').send(await readPage('notices/outbox.html')),
  )

  app.get('/dev/outbox/sent', openToAnyone, async () => ({ sent: outbox.sent, phones: outbox.connectedPhones }))

  app.post('/dev/outbox/push', openToAnyone, async ({ body }) => {
    const { clientId, type, title, content, badge } = readInput(body, {
      clientId: text({ min: 1, max: 64 }),
      type: text({ max: 40 }),
      title: text({ max: 50 }),
      content: text({ max: 200 }),
      badge: optional(wholeNumber({ max: 999 })),
    })
    if (badge) fillUnread(clientId, badge, { title, content })
    const arrived = outbox.sendPush(clientId, { title, content, payload: { type }, badge: badge ?? undefined })
    return { arrived }
  })
}

export default routes
