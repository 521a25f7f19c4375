import type { CsInboxItem } from '@/model/chat/inbox-answers'

/** As much of an inbox entry as is known: a search result or a notice gives little more than the id. */
export type KnownEntry = Pick<CsInboxItem, 'id'> & Partial<CsInboxItem>

const MOST_CHIPS = 12
const RECENT_MS = 24 * 60 * 60 * 1000

const timeOf = (first?: string | null, second?: string | null) => Date.parse(first || second || '') || 0

/** The conversations that an agent can switch to from the open one. Those that are `shown` keep their places. */
export function rebuildAgentSwitchList(
  entries: readonly KnownEntry[],
  open: KnownEntry,
  shown: readonly KnownEntry[],
  now = Date.now(),
): KnownEntry[] {
  const byId = new Map<number, KnownEntry>()
  for (const entry of entries) {
    const earlier = byId.get(entry.id)
    byId.set(entry.id, {
      ...earlier,
      ...entry,
      unreadCount: Math.max(earlier?.unreadCount ?? 0, entry.unreadCount ?? 0),
      lastUserMsgAt: entry.lastUserMsgAt || earlier?.lastUserMsgAt,
      lastMessageAt: entry.lastMessageAt || earlier?.lastMessageAt,
    })
  }
  if (!byId.has(open.id)) byId.set(open.id, { ...open, unreadCount: 0, lastMessageAt: new Date(now).toISOString() })

  const isWanted = ({ id, unreadCount, status, lastUserMsgAt, lastMessageAt }: KnownEntry) =>
    id === open.id ||
    Boolean(unreadCount) ||
    (status !== 'closed' && status !== 'blocked' && now - timeOf(lastUserMsgAt, lastMessageAt) <= RECENT_MS)
  const places = new Map(shown.map(({ id }, place) => [id, place]))
  const placeOf = ({ id }: KnownEntry) => places.get(id) ?? shown.length
  const activityOf = (entry: KnownEntry) => timeOf(entry.lastMessageAt, entry.lastUserMsgAt)

  const chips = [...byId.values()]
    .filter(isWanted)
    .sort((a, b) => placeOf(a) - placeOf(b) || activityOf(b) - activityOf(a))
    .slice(0, MOST_CHIPS)
  // Only its chip tells an agent to whom they are writing.
  return chips.some(({ id }) => id === open.id) ? chips : [byId.get(open.id)!, ...chips.slice(0, -1)]
}
