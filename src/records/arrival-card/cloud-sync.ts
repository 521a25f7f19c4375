/**
 * Keeps an account's travelers in step with the server. Nothing in here rejects, and nothing is sent or stored unless
 * the owner is the one who is signed in.
 */
import { ApiError } from '@/api/api-error'
import { writeLogLine } from '@/base/log'
import { sleepMs } from '@/base/timers'
import { toCloudTraveler, type MdacCloudTraveler, type TravelersAnswer } from '@/model/arrival-card/answers'
import { listTravelers, removeTraveler, saveTravelers } from '@/model/arrival-card/calls'
import { hasMdacTravelerName } from '@/model/arrival-card/form'
import { mergeCloudTravelers, readCloudTraveler, type CloudMergeOptions } from '@/model/arrival-card/profile-merge'
import { send } from '@/session/auth-request'
import { isSignedInAs } from '@/session/owner/owner-sync'
import { getUserOwnerKey } from '@/session/session-store'
import {
  countProfileChanges,
  deletedTravelerIds,
  loadMdacProfilesStore,
  migrateDraftToProfiles,
  saveMdacProfilesStore,
} from './profile-store'

/** A traveler first leaves the phone with a name. From then on the server also hears when the name is removed. */
export function collectLocalTravelersForCloud(owner: string, { dirtyOnly = false } = {}): MdacCloudTraveler[] {
  return loadMdacProfilesStore(owner)
    .profiles.filter(
      ({ form, dirty, cloud }) => (cloud || hasMdacTravelerName(form)) && (!dirtyOnly || dirty || !cloud),
    )
    .map(profile => toCloudTraveler(profile.id, profile.label, profile))
}

/** A traveler who was edited while the request was under way stays dirty. */
export function markTravelersSent(sent: readonly MdacCloudTraveler[], owner: string): void {
  const store = loadMdacProfilesStore(owner)
  const unsent = store.profiles.filter(({ cloud, dirty }) => !cloud || dirty)
  // A refresh that is under way takes whatever is stored here for an edit.
  if (unsent.length === 0) return
  for (const profile of unsent) {
    const copy = sent.find(({ id }) => id === profile.id)
    if (copy) Object.assign(profile, { cloud: true, dirty: profile.dirty && profile.updatedAt !== copy.updatedAt })
  }
  saveMdacProfilesStore(store, owner)
}

function mergeCloudTravelersIntoLocal(travelers: readonly unknown[], owner: string, options: CloudMergeOptions): void {
  const deleted = deletedTravelerIds.read(owner)
  const incoming = travelers.flatMap(each => readCloudTraveler(each) ?? []).filter(({ id }) => !deleted.includes(id))
  saveMdacProfilesStore(mergeCloudTravelers(migrateDraftToProfiles(owner), incoming, options), owner)
}

// --- exchanges ---------------------------------------------------------------------------------------------------------

let lastExchange: Promise<unknown> = Promise.resolve()

/** One at a time, so that no answer is older than what an earlier one has settled. */
function inTurn<Result>(exchange: () => Promise<Result>): Promise<Result> {
  const result = lastExchange.then(exchange)
  lastExchange = result.catch(() => {})
  return result
}

/** What fails stays noted, and is sent again with the next push. */
async function sendDeletions(owner: string): Promise<void> {
  for (const id of deletedTravelerIds.read(owner)) {
    if (!isSignedInAs(owner)) return
    try {
      await send(removeTraveler, { key: id })
    } catch (error) {
      // Without any answer the others would only wait as long.
      if (!(error instanceof ApiError && error.statusCode)) return
      // What the server doesn't have is deleted. Another refusal concerns this traveler alone.
      if (error.statusCode !== 404) continue
    }
    const remaining = deletedTravelerIds.read(owner).filter(other => other !== id)
    deletedTravelerIds.write(remaining, owner)
  }
}

/** Undefined when the server has sent none, which says nothing about anybody. */
function travelersIn(answer: TravelersAnswer | null): readonly unknown[] | undefined {
  const travelers = answer?.travelers ?? answer?.list
  return Array.isArray(travelers) ? travelers : undefined
}

async function sendChanges(owner: string, dirtyOnly: boolean): Promise<TravelersAnswer | null> {
  await sendDeletions(owner)
  const travelers = collectLocalTravelersForCloud(owner, { dirtyOnly })
  if (travelers.length === 0 || !isSignedInAs(owner)) return null
  try {
    const answer = await send(saveTravelers, { travelers })
    if (!isSignedInAs(owner)) return null
    markTravelersSent(travelers, owner)
    mergeCloudTravelersIntoLocal(travelersIn(answer) ?? [], owner, { skipsEdited: true })
    return answer
  } catch (error) {
    writeLogLine('warn', 'mdac', 'push travelers failed', (error as Error).message)
    return null
  }
}

export async function deleteMdacCloudTravelers(ids: readonly string[], owner: string): Promise<void> {
  if (owner === 'anonymous') return
  deletedTravelerIds.write([...new Set([...deletedTravelerIds.read(owner), ...ids])], owner)
  await inTurn(() => sendDeletions(owner))
}

/** Null when there was nothing to send, or it failed. */
export function pushLocalMdacTravelersToCloud(owner = getUserOwnerKey(), { dirtyOnly = true } = {}) {
  return inTurn(() => sendChanges(owner, dirtyOnly))
}

async function fetchMdacTravelers(owner: string, tries: number): Promise<readonly unknown[] | null> {
  for (let attempt = 0; attempt < tries; attempt++) {
    if (attempt > 0) await sleepMs(450)
    if (!isSignedInAs(owner)) break
    const travelers = travelersIn(await send(listTravelers).catch(() => null))
    if (travelers) return travelers
  }
  return null
}

/**
 * Sends what the server lacks, and then takes over its list. False when the server could not be asked. Without
 * `trustsEmptyList`, an empty list deletes nobody.
 */
export function refreshMdacTravelers(owner: string, { tries = 1, trustsEmptyList = true } = {}): Promise<boolean> {
  return inTurn(async () => {
    migrateDraftToProfiles(owner)
    await sendChanges(owner, true)
    const changesBefore = countProfileChanges(owner)
    const travelers = await fetchMdacTravelers(owner, tries)
    if (travelers && isSignedInAs(owner)) {
      const hasUnsent = loadMdacProfilesStore(owner).profiles.some(({ dirty }) => dirty)
      const isOutdated = countProfileChanges(owner) !== changesBefore
      if (travelers.length === 0 && !trustsEmptyList) {
        // Whom it doesn't take back has been deleted.
        const taken = travelersIn(await sendChanges(owner, false))
        if (taken) mergeCloudTravelersIntoLocal(taken, owner, { pruneMissingRemote: true, skipsEdited: true })
      } else if (isOutdated) mergeCloudTravelersIntoLocal(travelers, owner, { skipsEdited: true })
      else if (hasUnsent)
        mergeCloudTravelersIntoLocal(travelers, owner, { pruneMissingRemote: true, skipsEdited: true })
      else mergeCloudTravelersIntoLocal(travelers, owner, { forceRemote: true })
    }
    return travelers !== null
  })
}

// --- when changes are sent ---------------------------------------------------------------------------------------------

const RECHECKS_MS = [280, 700]

let pendingPushTimer: ReturnType<typeof setTimeout> | undefined

/** A burst of changes costs one push. Two later looks send what has changed in the meantime. */
export function schedulePushLocalMdacTravelersToCloud(owner = getUserOwnerKey(), delayMs = 80): void {
  if (!isSignedInAs(owner)) return
  clearTimeout(pendingPushTimer)
  pendingPushTimer = setTimeout(async () => {
    await pushLocalMdacTravelersToCloud(owner)
    for (const ms of RECHECKS_MS) setTimeout(() => void pushLocalMdacTravelersToCloud(owner), ms)
  }, delayMs)
}

export function cancelScheduledPushLocalMdacTravelersToCloud(): void {
  clearTimeout(pendingPushTimer)
}

export function flushPushLocalMdacTravelersToCloud(owner = getUserOwnerKey()): Promise<TravelersAnswer | null> {
  clearTimeout(pendingPushTimer)
  return pushLocalMdacTravelersToCloud(owner)
}
