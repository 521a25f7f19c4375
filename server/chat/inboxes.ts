/** What waits for agents. Of long inboxes only the fields are read that lists and counts go by. */
import { PLATFORM_DESK, type Desk } from '@/model/chat/desk'
import type { User } from '../account/records'
import type { Documents, Stored } from '../core/documents'
import { Institutions } from '../institutions/records'
import { AffiliateAgents } from '../promotion/records'
import { unreadCountOf } from './conversations'
import { isPlatformAgent } from './desks'
import { Conversations, INBOX_FIELDS } from './records'

/** The newest come first. A chat that was only opened is in none. */
export function inboxOf(db: Documents, desk: Desk) {
  return desk.kind === 'platform' ? db.keepUntilChange([Conversations], readPlatformInbox) : readInbox(db, desk)
}

export type InboxRow = ReturnType<typeof inboxOf>[number]

function readInbox(db: Documents, where: Pick<Desk, 'kind'> & Partial<Desk>) {
  const rows = db.collection(Conversations).pick(INBOX_FIELDS, { ...where, lastMessageId: { gt: 0 } })
  return rows.sort((a, b) => b.lastMessageAt - a.lastMessageAt || b.id - a.id)
}

/** Its agents also answer what families ask about services. */
function readPlatformInbox(db: Documents) {
  const both = (['platform', 'hub'] as const).flatMap(kind => readInbox(db, { kind }))
  return both.sort((a, b) => b.lastMessageAt - a.lastMessageAt || b.id - a.id)
}

function desksOf(db: Documents, user: Stored<User>): Desk[] {
  const schools = db.collection(Institutions).findIds({ merchantUid: user.id })
  const promoters = db.collection(AffiliateAgents).findIds({ userUid: user.id, status: 'active' })
  return [
    ...(isPlatformAgent(user) ? [PLATFORM_DESK] : []),
    ...schools.map(subjectId => ({ kind: 'institution' as const, subjectId })),
    ...promoters.map(subjectId => ({ kind: 'affiliate' as const, subjectId })),
  ]
}

export function conversationIdsOfAgent(db: Documents, user: Stored<User>): number[] {
  return desksOf(db, user).flatMap(desk => inboxOf(db, desk).map(({ id }) => id))
}

/** For each desk the conversations with messages that its agent has not read, and how many. */
export function waitingForAgent(db: Documents, user: Stored<User>) {
  return desksOf(db, user).map(desk => ({
    desk,
    waiting:
      desk.kind === 'platform'
        ? db.keepUntilChange([Conversations], waitingAtPlatform)
        : waitingIn(db, inboxOf(db, desk)),
  }))
}

const waitingAtPlatform = (db: Documents) => waitingIn(db, inboxOf(db, PLATFORM_DESK))

function waitingIn(db: Documents, inbox: readonly InboxRow[]) {
  return inbox
    .filter(({ lastMessageId, agentLastReadMsgId }) => lastMessageId > agentLastReadMsgId)
    .map(row => ({ id: row.id, lastMessageId: row.lastMessageId, count: unreadCountOf(db, 'agent', row) }))
    .filter(({ count }) => count > 0)
}
