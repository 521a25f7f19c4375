import { optional, readInput, text, wholeNumber } from '../input'
import { readPage } from '../pages'
import type { Routes } from '../services'

/** For building and trying the app on one's own machine: nobody else may read codes or send pushes. */
const routes: Routes = (app, { outbox, development }) => {
  // Outside development no route is registered at all, so these paths don't exist there.
  if (!development) return

  app.get('/dev/push', { websocket: true }, (socket, { query }) => {
    const { cid } = readInput(query, { cid: text({ min: 1, max: 64 }) })
    outbox.connectPhone(cid, socket)
  })

  app.get('/dev/outbox', async (_request, reply) => reply.type('text/html').send(await readPage('outbox.html')))

  app.get('/dev/outbox/sent', async () => ({ sent: outbox.sent, phones: outbox.connectedPhones }))

  app.post('/dev/outbox/push', async ({ body }) => {
    const { clientId, type, title, content, badge } = readInput(body, {
      clientId: text({ min: 1, max: 64 }),
      type: text({ max: 40 }),
      title: text({ max: 50 }),
      content: text({ max: 200 }),
      badge: optional(wholeNumber()),
    })
    // `??` turns only a missing badge into undefined; 0 is passed on.
    const arrived = outbox.sendPush(clientId, { title, content, payload: { type }, badge: badge ?? undefined })
    return { arrived }
  })
}

export default routes
