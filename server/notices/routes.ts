/*
 * Lets people read, mark and clear what the platform has told them, and registers the phones that
 * get their pushes. The account comes from the signed-in request and is part of each query on
 * messages, so ids in the input cannot reach another person's. Messages and phones are separate
 * collections: clearing the former leaves pushes working. Both are emptied for an account through
 * the deletion hook.
 */
import {
  clearSystemMessages,
  listSystemMessages,
  markSystemMessages,
  readNotificationSummary,
  registerPushPhone,
  testPushes,
} from '@/model/notices/calls'
import { unreadInChats } from '@/model/notices/unread'
import { deviceOf, requireAdmin, requireUser } from '../core/access'
import { on } from '../core/calls'
import { flag, list, optional, readInput, text, wholeNumber } from '../core/input'
import { speaksEnglish, textFor } from '../core/problem'
import type { Routes } from '../core/services'
import { PushPhones, SystemMessages } from './records'
import { unreadChatsOf, unreadNoticesOf } from './unread'

const routes: Routes = (app, { db, notices, deletion }) => {
  const messages = db.collection(SystemMessages)
  const phones = db.collection(PushPhones)

  // --- system messages -----------------------------------------------------------------------------------------------

  on(app, readNotificationSummary, async request => {
    const user = requireUser(request)
    // The device matters because a phone does not count the alert about its own sign-in.
    const notices = unreadNoticesOf(db, user.id, deviceOf(request).id)
    const { counts, newest: chat } = unreadChatsOf(db, user)
    const [system] = notices
    // A chat has to be strictly newer to come first: at 200 it beats a notice of 100, but not one
    // of 200. A `security_login` notice at the head stays there however new the chat is.
    const isChatNewer = chat && chat.createdAt > (system?.createdAt ?? 0) && system?.payload.type !== 'security_login'
    // `messageId` stands for a system message, so the chat's id is taken out before it could be
    // mistaken for one.
    const newest = isChatNewer ? { ...chat, id: undefined } : system
    return {
      csUnread: unreadInChats(counts),
      systemUnread: notices.length,
      unread: { ...counts, notices: notices.length },
      latest: newest && {
        type: newest.payload.type,
        title: textFor(request, newest.title),
        body: textFor(request, newest.body),
        messageId: newest.id,
        payload: newest.payload,
      },
    }
  })

  on(app, listSystemMessages, async request => {
    const { id: uid } = requireUser(request)
    const { limit, beforeId } = readInput(request.query, {
      limit: optional(wholeNumber({ min: 1, max: 100 })),
      beforeId: optional(wholeNumber({ min: 1 })),
    })
    // Pages run backwards by id, and `beforeId` itself is left out: after a page that ends with
    // 61, asking with 61 goes on below it.
    const found = messages.find(
      { uid, ...(beforeId && { id: { lt: beforeId } }) },
      { order: '-id', limit: limit ?? 30 },
    )
    return {
      list: found.map(({ id, title, body, payload, isRead, createdAt }) => ({
        id,
        title: textFor(request, title),
        body: textFor(request, body),
        payload,
        isRead,
        createdAt,
      })),
      systemUnread: messages.count({ uid, isRead: false }),
      unread: { notices: unreadNoticesOf(db, uid, deviceOf(request).id).length },
    }
  })

  on(app, markSystemMessages, async request => {
    const { id: uid } = requireUser(request)
    const { ids, all } = readInput(request.body, {
      ids: optional(list(wholeNumber())),
      all: optional(flag()),
    })
    // `all` wins over `ids`. With neither, the list of ids is empty. Ids of other people's
    // messages are passed over in silence.
    const read = all ? messages.find({ uid, isRead: false }) : messages.find({ uid, id: ids ?? [] })
    db.transaction(() => read.forEach(({ id }) => messages.update(id, message => (message.isRead = true))))
    return { ok: true }
  })

  on(app, clearSystemMessages, async request => {
    messages.delete({ uid: requireUser(request).id })
    return { ok: true }
  })

  // --- pushes --------------------------------------------------------------------------------------------------------

  on(app, registerPushPhone, async request => {
    const { id: uid } = requireUser(request)
    const { clientId } = readInput(request.body, { clientId: text({ min: 1, max: 64 }) })
    // Removes the row of whoever used this phone before; otherwise their pushes would still arrive
    // on it.
    phones.delete({ clientId })
    // Bound to the session, so pushes stop once that ends. The language is taken from this request
    // and holds until the phone registers again.
    phones.insert({ clientId, uid, sessionId: request.session!.id, speaksEnglish: speaksEnglish(request) })
    return { ok: true }
  })

  /** Lets an administrator see whether pushes reach their own phones. */
  on(app, testPushes, async request => {
    const { id: uid } = requireAdmin(request)
    const arrived = notices.push(
      { uid },
      ['推送测试', 'Push test'],
      ['看到这条通知，说明推送正常', 'If you can read this, pushes work'],
      { type: 'system' },
    )
    // Tells only of having no phone to try. With two phones and one connected, the answer is
    // `clients` 2, `sent` 1 and an empty reason.
    const reason = arrived.length ? '' : 'NO_CLIENT'
    return { clients: arrived.length, sent: arrived.filter(Boolean).length, reason }
  })

  deletion.cleanUpBy(uid => {
    messages.delete({ uid })
    phones.delete({ uid })
  })
}

export default routes
