/** How much waits to be read. The server's answers and the app's badges count by this. */
import { atLeastZero } from '@/base/fields'
import type { CsUnreadCounts } from '../chat/chat-answers'

/** By what a person is to those who wrote. */
export interface Unread {
  /** In the chats in which they are the customer. */
  own: number
  notices: number
  /** By the id of the school that they answer for. */
  schools: Readonly<Record<number, number>>
  promoter: number
  platform: number
}

/** Servers that don't tell chats apart have them all in `own`. */
export type KnownUnread = Pick<Unread, 'own' | 'notices'> & Partial<Unread>

export interface UnreadAnswer {
  csUnread: number
  systemUnread: number
  /** What the two are made of. */
  unread?: Unread
}

export function readUnread({ csUnread, systemUnread, unread }: Partial<UnreadAnswer>): KnownUnread {
  return unread ?? { own: atLeastZero(csUnread), notices: atLeastZero(systemUnread) }
}

const sum = (counts: readonly number[]) => counts.reduce((total, count) => total + count, 0)

export const unreadInSchools = ({ schools = {} }: Partial<Unread>): number => sum(Object.values(schools))

/** For an agent, too. */
export function unreadInChats({ own, promoter = 0, platform = 0, schools }: Omit<KnownUnread, 'notices'>): number {
  return own + unreadInSchools({ schools }) + promoter + platform
}

/** Of lists of chats, for a server that doesn't tell them apart. */
export function unreadInRows(rows: readonly { readonly unreadCount: number }[]): number {
  return sum(rows.map(({ unreadCount }) => unreadCount))
}

/** Who answers for others counts what waits for an answer, everybody else the answers. */
export function pickCsUnreadCount(
  { userUnread, agentUnread }: Partial<CsUnreadCounts>,
  user: { readonly isCsAgent?: boolean; readonly isInstitutionCsMerchant?: boolean },
): number {
  return atLeastZero(user.isCsAgent || user.isInstitutionCsMerchant ? agentUnread : userUnread)
}
