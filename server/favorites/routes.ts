import { isDeepStrictEqual } from 'node:util'
import { toFlag, toNumber, toText, type LooseRecord } from '@/base/fields'
import {
  clearAllContentLists,
  syncContentLists,
  type ContentRecordTombstone,
  type KeptFavorite,
  type KeptView,
} from '@/model/favorites/calls'
import { MAX_HISTORY } from '@/model/favorites/history'
import { requireUser } from '../core/access'
import { on } from '../core/calls'
import { flag, list, readInput, record, wholeNumber } from '../core/input'
import type { Routes } from '../core/services'
import { keepWhatFits, requireRoom } from '../core/storage-bounds'
import { ContentLists, ContentWipe, type ContentEntry } from './records'

/** For each list: room for more than a thousand marks of removal. */
const REMOVALS_BYTES = 100_000

const records = list(record({ maxBytes: 50_000 }), { max: 5000 })

const syncInput = {
  favorites: records,
  history: records,
  removedFavorites: records,
  removedHistory: records,
  clearHistory: flag(),
  historyClearedAt: wholeNumber(),
}

/** A record as a phone has sent it: its values may be anything. */
type Unchecked<Fields> = { readonly [Name in keyof Fields]?: unknown }

const routes: Routes = (app, { db, deletion }) => {
  const lists = db.collection(ContentLists)
  deletion.cleanUpBy(uid => lists.delete({ id: uid }))

  on(app, syncContentLists, async request => {
    const { id } = requireUser(request)
    const sent = readInput(request.body, syncInput)
    const stored = lists.get(id) ?? lists.insert({ id, favorites: [], history: [], historyClearedAt: 0 })
    const wipedAt = db.read(ContentWipe).at
    // A clock that runs ahead would clear with every sync what others have viewed since.
    const isCleared = sent.clearHistory || sent.historyClearedAt <= Date.now()
    const historyClearedAt = Math.max(stored.historyClearedAt, isCleared ? notInFuture(sent.historyClearedAt) : 0)

    const favorites = mergeEntries(
      stored.favorites,
      sent.favorites.map((favorite: Unchecked<KeptFavorite>) => entryOf(favorite, favorite.favoritedAt, favorite)),
      sent.removedFavorites.map((removed: Unchecked<ContentRecordTombstone>) => entryOf(removed, removed.removedAt)),
      wipedAt,
    )
    const history = mergeEntries(
      stored.history,
      sent.history.map((view: Unchecked<KeptView>) => entryOf(view, view.viewedAt, view)),
      sent.removedHistory.map((removed: Unchecked<ContentRecordTombstone>) => entryOf(removed, removed.removedAt)),
      Math.max(wipedAt, historyClearedAt),
    )
    const views = history.filter(isListed).slice(0, MAX_HISTORY)
    const kept = {
      favorites: [...favorites.filter(isListed), ...latestRemovals(favorites)],
      history: [...views, ...latestRemovals(history)],
    }
    requireRoom(kept)
    lists.update(id, each => Object.assign(each, kept, { historyClearedAt }))
    // The lists can be large, and mostly the phone has just sent them as they are. A removal is confirmed by its list.
    const newsOf = (merged: LooseRecord[], listed: LooseRecord[], removed: LooseRecord[]) =>
      removed.length > 0 || !isDeepStrictEqual(merged, listed) ? merged : undefined
    const favorited = favorites.filter(isListed).map(({ record, at }) => ({ ...record, favoritedAt: at }))
    const viewed = views.map(({ record, at }) => ({ ...record, viewedAt: at }))
    return {
      favorites: newsOf(favorited, sent.favorites, sent.removedFavorites),
      history: newsOf(viewed, sent.history, sent.removedHistory),
      historyClearedAt,
      contentRecordsWipedAt: wipedAt,
    }
  })

  on(app, clearAllContentLists, async ({ body }) => {
    readInput(body, { confirm: value => toFlag(value) || undefined })
    const counts = { favorites: 0, browseHistory: 0 }
    for (const { favorites, history } of lists.find()) {
      counts.favorites += favorites.filter(isListed).length
      counts.browseHistory += history.filter(isListed).length
    }
    lists.delete({})
    db.write(ContentWipe, { at: Date.now() })
    return { counts }
  })
}

const isListed = ({ record }: ContentEntry) => record !== null
const latestRemovals = (entries: readonly ContentEntry[]) =>
  keepWhatFits(
    entries.filter(entry => !isListed(entry)),
    REMOVALS_BYTES,
  )
const notInFuture = (time: unknown) => Math.min(toNumber(time) ?? 0, Date.now())

function entryOf({ type, id }: Unchecked<KeptFavorite>, at: unknown, record: LooseRecord | null = null): ContentEntry {
  return { type: type === 'hub' ? 'hub' : 'institution', id: toText(id), at: notInFuture(at), record }
}

/** The latest word on each thing, newest first, without what is older than `since`. */
function mergeEntries(
  stored: readonly ContentEntry[],
  added: readonly ContentEntry[],
  removed: readonly ContentEntry[],
  since: number,
): ContentEntry[] {
  const latest = new Map<string, ContentEntry>()
  for (const entry of [...stored, ...added, ...removed]) {
    const key = `${entry.type}:${entry.id}`
    const known = latest.get(key)
    if (entry.id && entry.at >= since && (!known || known.at <= entry.at)) latest.set(key, entry)
  }
  return [...latest.values()].sort((a, b) => b.at - a.at)
}

export default routes
