/** What journeys set up, and look up, in the data of a server of their own where no screen and no call does it. */
import { AppConfig } from '../../server/app/records'
import { Users, type User } from '../../server/account/records'
import { AgentDefaults } from '../../server/chat-settings/records'
import { PLATFORM_DESK } from '@/model/chat/desk'
import type { InstitutionRecord } from '@/model/institution/institution'
import { Messages } from '../../server/chat/records'
import { DAY_MS } from '../../server/core/limits'
import { writeConversation } from '../../server/demo/conversations'
import { demoAccounts } from '../../server/demo/accounts'
import { Orders } from '../../server/enrollment/records'
import { HubItems } from '../../server/hub/records'
import { readContent, writeContent } from '../../server/institutions/institution-contents'
import { LearnerProfiles, SpouseInvites } from '../../server/learners/records'
import { PushPhones, SystemMessages } from '../../server/notices/records'
import { Commissions } from '../../server/promotion/records'
import { Reviews } from '../../server/reviews/records'
import type { AppServer } from './server'

/**
 * Taken from the accounts themselves, so an unknown name doesn't compile.
 */
type DemoAccount = keyof typeof demoAccounts

// --- accounts ----------------------------------------------------------------------------------------------------------

export const changeAccount = (server: AppServer, uid: number, changes: Partial<User>) =>
  server.services.db.collection(Users).update(uid, user => Object.assign(user, changes))

/**
 * Counts over all accounts, so the number belongs to one phone only if the server has no others.
 */
export const phonesWithPushes = (server: AppServer) => server.services.db.collection(PushPhones).count()

/**
 * Puts notices straight into the store without sending a push. With `times` at 0 nothing is added.
 */
export function tellOften(server: AppServer, account: DemoAccount, times: number): void {
  // Built once, so the notices share one creation time and can't be ordered by it. `as const`
  // keeps 'system' a literal type and the body a pair.
  const notice = { body: ['内容', ''], payload: { type: 'system' }, isRead: false, createdAt: Date.now() } as const
  // Starts at 1 because the number goes into the title: three times gives '第 1 条' to '第 3 条'.
  for (let at = 1; at <= times; at++) {
    server.services.db
      .collection(SystemMessages)
      .insert({ ...notice, uid: demoAccounts[account].id, title: [`第 ${at} 条`, ''] })
  }
}

/** Codes are random. */
export function replaceInviteCode(server: AppServer, code: string, by: string): void {
  // `by` is the new code, not a person. It lets a test use a code that it knows beforehand.
  const invites = server.services.db.collection(SpouseInvites)
  // An invite with `code` must exist: the exclamation mark only quiets the type check and doesn't
  // handle a miss.
  invites.update(invites.first({ code })!.id, invite => (invite.code = by))
}

export const childWithIdCard = (server: AppServer, idCardNo: string) =>
  server.services.db.collection(LearnerProfiles).first({ idCardNo })

// --- orders ------------------------------------------------------------------------------------------------------------

export const openOrdersOf = (server: AppServer, account: DemoAccount) =>
  server.services.db.collection(Orders).find({ uid: demoAccounts[account].id, status: ['pending', 'paid'] })

/**
 * Does two things in one write: orders are switched off, and the level test is opened.
 */
export const stopOrders = (server: AppServer) =>
  server.services.db.write(AppConfig, { enrollmentOrderEnabled: false, levelTestOpen: true })

/**
 * The empty filter matches everything, so the commissions of all accounts go, not just those of
 * one promoter.
 */
export const forgetCommissions = (server: AppServer) => server.services.db.collection(Commissions).delete({})

// --- schools, services, reviews ----------------------------------------------------------------------------------------

export const storedSchool = (server: AppServer, id: number, version: 'review' | 'published') =>
  readContent(server.services.db, id, version)!

/**
 * Names the 'review' version only. To compare it with what is published, read both through
 * storedSchool.
 */
export const writeReviewVersion = (server: AppServer, id: number, content: InstitutionRecord) =>
  writeContent(server.services.db, id, 'review', content)

/** The path of an uploaded file. */
export const storedFile = (server: AppServer, key: string) => server.services.media.prepare(key)

/**
 * No filter, so services that takeServiceOffline has changed are still among them.
 */
export const storedServices = (server: AppServer) => server.services.db.collection(HubItems).find()

/**
 * Changes the status and keeps the record, so its reviews still have a service to point to.
 */
export const takeServiceOffline = (server: AppServer, id: number) =>
  server.services.db.collection(HubItems).update(id, item => (item.status = 'offline'))

/**
 * The target's single field is joined to the user's id: { institutionId: 113 } searches for that
 * user's reviews of school 113 alone. It gives a list, so callers can also check that there is no
 * second review.
 */
export const reviewsOf = (server: AppServer, uid: number, target: { institutionId: number } | { hubItemId: number }) =>
  server.services.db.collection(Reviews).find({ uid, ...target })

/**
 * Sets the status and nothing else: text, rating and the count of resubmissions stay as they are.
 * The id must be that of a stored review, as parentReviews gives it.
 */
export const rejectReview = (server: AppServer, id: number) =>
  server.services.db.collection(Reviews).update(id, review => (review.auditStatus = 'rejected'))

// --- chats -------------------------------------------------------------------------------------------------------------

export const messagesIn = (server: AppServer, conversationId: number) =>
  server.services.db.collection(Messages).count({ conversationId })

export function letAdministratorsReply({ services: { db } }: AppServer): void {
  // The current settings are spread first and the permission comes after them, so the others are
  // kept. In the reverse order an old `adminCanReply` would win.
  db.write(AgentDefaults, { ...db.read(AgentDefaults), adminCanReply: true })
}

/** Half of them two days ago. Gives how many there are. */
export function letAllFamiliesWrite({ services: { db } }: AppServer): number {
  // Only accounts with the role 'user'; staff get no conversation.
  const families = db.collection(Users).find({ role: 'user' })
  for (const [at, { id }] of families.entries()) {
    // The remainder alternates between 0 and 1: the families at 0 and 2 write now, those at 1 and
    // 3 two days earlier. With an odd number of families, the recent ones are one more.
    writeConversation(db, id, PLATFORM_DESK, 0, Date.now() - (at % 2) * 2 * DAY_MS, [['user', '你好']])
  }
  // Equals the number of conversations written, which a test can compare with what the desk lists.
  return families.length
}
