/** The lists of conversations: a family's threads, and the inboxes of the platform, a school and a promoter. */
import type { FastifyRequest } from 'fastify'
import type { Sent } from '@/base/calls'
import {
  listAllConversations,
  listCustomers,
  listThreads,
  openCustomerConversation,
  platformInbox,
  promoterInbox,
  schoolInbox,
  type InboxCalls,
} from '@/model/chat/calls'
import type { ChatRole, ConversationStatus } from '@/model/chat/chat-answers'
import { messagePreviewText } from '@/model/chat/chat-messages'
import { PLATFORM_DESK, type Desk } from '@/model/chat/desk'
import {
  AUDIT_SCOPES,
  INBOX_TABS,
  MOST_INBOX_ENTRIES,
  type ConversationSummary,
  type CsInboxItem,
  type CsUserThread,
  type InboxCounts,
  type InboxTab,
} from '@/model/chat/inbox-answers'
import { Users } from '../account/records'
import { requireUser } from '../core/access'
import { on } from '../core/calls'
import type { Stored } from '../core/documents'
import { oneOf, optional, readInput, wholeNumber } from '../core/input'
import { DAY_MS, HOUR_MS } from '../core/limits'
import { ApiProblem, localeOf, textFor, type Texts } from '../core/problem'
import type { Routes } from '../core/services'
import { AffiliateAgents, AffiliateAttributions } from '../promotion/records'
import { conversationView, findOrBeginConversation, statusOf, subjectOf, unreadCountOf } from './conversations'
import { advisorDeskOf, describeDesk, isAgentOf } from './desks'
import { inboxOf, type InboxRow } from './inboxes'
import { Conversations, Messages, type Conversation, type Message } from './records'

/**
 * Applied after the inbox is sorted, so the recent list holds the 20 conversations with the latest
 * messages.
 */
const MOST_RECENT = 20
const PLATFORM_KINDS = ['platform', 'hub'] as const

const STATUS_LABELS: Readonly<Record<ConversationStatus, Texts>> = {
  new: ['新咨询', 'New'],
  replied: ['已回复', 'Replied'],
  closed: ['已办结', 'Closed'],
  suspended: ['已挂起', 'Suspended'],
  blocked: ['已拉黑', 'Blocked'],
}

/**
 * A time of 0 stands for "nothing yet" and becomes null; otherwise it would go out as a date in
 * 1970.
 */
const isoTime = (time: number) => (time ? new Date(time).toISOString() : null)
/** In Malaysia and China, where the agents work. */
const dayNumber = (time: number) => Math.floor((time + 8 * HOUR_MS) / DAY_MS)
const notYourInbox = () => new ApiProblem(403, 'FORBIDDEN', ['无权查看这些咨询', 'You have no access to this inbox'])

/**
 * Both fields may be left out. The list then has no status filter and stops at
 * `MOST_INBOX_ENTRIES`.
 */
const readInboxQuery = ({ query }: { query: Sent<{ status: InboxTab; limit?: number }> }) =>
  readInput(query, {
    status: optional(oneOf(INBOX_TABS)),
    limit: optional(wholeNumber({ min: 1, max: MOST_INBOX_ENTRIES })),
  })

const routes: Routes = (app, { db }) => {
  const conversations = db.collection(Conversations)
  const users = db.collection(Users)
  const attributions = db.collection(AffiliateAttributions)

  /** An agent sees what the family asked, not the greeting that has answered it by itself. */
  function lastMessageFor(role: ChatRole, { id, lastMessageId }: Stored<Conversation>): Stored<Message> | undefined {
    const messages = db.collection(Messages)
    const last = messages.get(lastMessageId)
    // An automatic greeting is stored with sender 0. For an agent it is passed over in favour of
    // the family's newest message, and shown after all when the family has written none. The
    // family's own view keeps the true last message.
    const isAutomatic = role === 'agent' && last?.senderUid === 0
    return (isAutomatic && messages.first({ conversationId: id, senderRole: 'user' }, '-id')) || last
  }

  function summaryOf(
    request: FastifyRequest,
    role: ChatRole,
    conversation?: Stored<Conversation>,
  ): ConversationSummary {
    // Without a conversation there is no last message, so the preview is empty, the time null and
    // the unread count 0. The time sent is that of the message picked here, while lists are sorted
    // by the conversation's own `lastMessageAt`, so the two can differ.
    const last = conversation && lastMessageFor(role, conversation)
    const unreadCount = last ? unreadCountOf(db, role, conversation) : 0
    return {
      lastPreview: last ? messagePreviewText(last, localeOf(request)) : '',
      lastMessageAt: isoTime(last?.createdAt ?? 0),
      unreadCount,
      hasUnread: unreadCount > 0,
    }
  }

  // --- a family's threads --------------------------------------------------------------------------------------------

  function threadOf(request: FastifyRequest, address: Desk, conversation?: Stored<Conversation>): CsUserThread {
    const { kind, subjectId } = address
    const { subject, avatar } = describeDesk(db, address)
    // At most one of the three ids is set, the one that fits the kind. School 102 gives
    // `institutionId` 102 and 0 for the others; the platform gives three zeros. A `conversationId`
    // of 0 means that no conversation was passed in.
    return {
      kind,
      institutionId: kind === 'institution' ? subjectId : 0,
      hubItemId: kind === 'hub' ? subjectId : 0,
      affiliateAgentId: kind === 'affiliate' ? subjectId : 0,
      conversationId: conversation?.id ?? 0,
      title: textFor(request, subject),
      avatarUrl: avatar,
      ...summaryOf(request, 'user', conversation),
    }
  }

  /** The platform comes first. It and the family's advisor are listed before anybody has written. */
  on(app, listThreads, async request => {
    const { id: userUid } = requireUser(request)
    const advisor = advisorDeskOf(db, userUid)
    // Has to come before the query below: a conversation begun here is then found among the
    // family's own. Reading the list can therefore create a record.
    const withAdvisor = advisor && findOrBeginConversation(db, userUid, advisor)
    const own = conversations.find({ userUid }, { order: '-lastMessageAt' })
    const withPlatform = own.find(({ kind }) => kind === 'platform')
    // The platform's thread is left out because it is put in front by hand. A chat that was opened
    // without a message is dropped unless it is the advisor's. That one is compared by id, since
    // it was fetched separately and need not be the same object.
    const others = own.filter(each => each !== withPlatform && (each.lastMessageId > 0 || each.id === withAdvisor?.id))
    // A conversation carries `kind` and `subjectId` itself, so it serves as its own desk address
    // in the second argument.
    return {
      threads: [threadOf(request, PLATFORM_DESK, withPlatform), ...others.map(each => threadOf(request, each, each))],
    }
  })

  // --- inboxes -------------------------------------------------------------------------------------------------------

  function entryOf(request: FastifyRequest, conversation: Stored<Conversation>): CsInboxItem {
    // Status and block end are taken from the view, and label and `isBlocked` follow from that
    // same status, so they can't contradict each other.
    const { id, kind, status, blockedUntil } = conversationView(db, conversation)
    const customer = users.get(conversation.userUid)
    return {
      id,
      kind,
      subject: subjectOf(db, conversation, localeOf(request)),
      userUid: conversation.userUid,
      userNickName: customer?.nickName ?? '',
      userAvatarUrl: customer?.avatarUrl ?? '',
      status,
      statusLabel: textFor(request, STATUS_LABELS[status]),
      blockedUntil,
      isBlocked: status === 'blocked',
      lastUserMsgAt: isoTime(conversation.lastUserMsgAt),
      ...summaryOf(request, 'agent', conversation),
    }
  }

  function countsOf(inbox: readonly InboxRow[]): InboxCounts {
    // Each row adds to exactly one status, so the five add up to `all`. Two new rows and a blocked
    // one give all 3, new 2, blocked 1.
    const counts = { all: inbox.length, new: 0, replied: 0, closed: 0, suspended: 0, blocked: 0 }
    for (const conversation of inbox) counts[statusOf(db, conversation)]++
    return counts
  }

  /** `deskFor` names the inbox that a request asks for. */
  function addInbox<Whose>(
    calls: InboxCalls<Whose>,
    deskFor: (request: FastifyRequest & { params: Sent<Whose> }) => Desk,
  ): void {
    // All three calls of an inbox pass through here. The desk is worked out first, then the
    // caller's right to it is checked, and only then are rows read.
    function inboxFor(request: FastifyRequest & { params: Sent<Whose> }): readonly InboxRow[] {
      const desk = deskFor(request)
      if (!isAgentOf(db, requireUser(request), desk)) throw notYourInbox()
      return inboxOf(db, desk)
    }
    // Rows hold just the fields that lists go by, so the full record is fetched per entry. Filter
    // and cut before calling this, or a long inbox is loaded whole. The `!` relies on the ids
    // coming from the same collection, with no await in between.
    const entriesOf = (request: FastifyRequest, rows: readonly InboxRow[]) =>
      rows.map(({ id }) => entryOf(request, conversations.get(id)!))

    on(app, calls.list, async request => {
      // Comes before the query is read, so somebody without access gets the 403 whatever else they
      // sent.
      const inbox = inboxFor(request)
      const { status, limit } = readInboxQuery(request)
      const isListed = (row: InboxRow) => !status || status === 'all' || statusOf(db, row) === status
      // Filtering precedes the cut, so `limit` counts matching entries. The counts further down
      // are taken from the uncut inbox and stay the same under any filter.
      const listed = inbox.filter(isListed).slice(0, limit ?? MOST_INBOX_ENTRIES)
      // Days change at 16:00 UTC: 17:00 UTC plus 8 hours is 25 hours, which already belongs to the
      // next day number.
      const today = dayNumber(Date.now())
      const isOfToday = ({ lastMessageAt }: InboxRow) => dayNumber(lastMessageAt) === today
      return {
        todayItems: entriesOf(request, listed.filter(isOfToday)),
        historyItems: entriesOf(
          request,
          listed.filter(row => !isOfToday(row)),
        ),
        counts: countsOf(inbox),
      }
    })

    on(app, calls.count, async request => ({ counts: countsOf(inboxFor(request)) }))
    on(app, calls.listRecent, async request => ({
      items: entriesOf(request, inboxFor(request).slice(0, MOST_RECENT)),
    }))
  }

  addInbox(platformInbox, () => PLATFORM_DESK)
  // The school's id comes from the path and proves nothing by itself; `isAgentOf` compares the
  // school's merchant with the caller afterwards.
  addInbox(schoolInbox, request => ({
    kind: 'institution',
    subjectId: readInput(request.params, { id: wholeNumber() }).id,
  }))
  // No id is asked for: the desk follows from the caller's own active promoter record, and
  // somebody without one is refused before `isAgentOf` runs.
  addInbox(promoterInbox, request => ({ kind: 'affiliate', subjectId: requirePromoter(request).id }))

  on(app, listAllConversations, async request => {
    const { scope, limit } = readInput(request.query, {
      scope: oneOf(AUDIT_SCOPES),
      limit: optional(wholeNumber({ min: 1, max: MOST_INBOX_ENTRIES })),
    })
    // Questions about hub services are answered by the platform's agents, so its scope covers both
    // kinds. Any other scope is itself a kind.
    const kind = scope === 'platform' ? PLATFORM_KINDS : scope
    // Conversations without a message are left out, as in the inboxes. The limit is part of the
    // query, with 100 when none is given.
    const found = conversations.find(
      { kind, lastMessageId: { gt: 0 } },
      { order: '-lastMessageAt', limit: limit ?? 100 },
    )
    return { items: found.map(each => entryOf(request, each)) }
  })

  // --- a promoter's customers ----------------------------------------------------------------------------------------

  function requirePromoter(request: FastifyRequest) {
    // A promoter whose record is not active is treated like somebody who has none.
    const promoter = db.collection(AffiliateAgents).first({ userUid: requireUser(request).id, status: 'active' })
    if (!promoter) throw notYourInbox()
    return promoter
  }

  on(app, listCustomers, async request => {
    const { agentCode } = requirePromoter(request)
    const { limit } = readInput(request.query, { limit: optional(wholeNumber({ min: 1, max: 200 })) })
    // An attribution has the family's user id as its own id, which is why it is looked up among
    // the users. Ids without a user are dropped after the limit was applied, so the list can be
    // shorter than asked for.
    const list = attributions
      .find({ agentCode, status: 'active' }, { order: '-createdAt', limit: limit ?? 50 })
      .flatMap(({ id }) => users.get(id) ?? [])
      .map(({ id, nickName, avatarUrl }) => ({ userUid: id, nickName, avatarUrl: avatarUrl ?? '' }))
    return { list }
  })

  on(app, openCustomerConversation, async request => {
    const promoter = requirePromoter(request)
    const { userUid } = readInput(request.body, { userUid: wholeNumber({ min: 1 }) })
    const desk = advisorDeskOf(db, userUid)
    // Also refuses when the family has no active advisor, as `undefined` equals no id. Comparing
    // ids is enough because `advisorDeskOf` yields no other kind of desk. The check stands before
    // `findOrBeginConversation`, so a refused request leaves no conversation behind.
    if (desk?.subjectId !== promoter.id) {
      throw new ApiProblem(403, 'FORBIDDEN', ['该用户不是您的归属客户', 'This person is not your customer'])
    }
    return { conversation: conversationView(db, findOrBeginConversation(db, userUid, desk)) }
  })
}

export default routes
