/** Sends travelers when the app or the form leaves the front, and when the app comes back. Neither call rejects. */
import { buildApiUrl } from '@/api/base-url'
import { requestOf } from '@/api/calls'
import { bearer, isSuccess, isWebPage } from '@/api/request'
import { readAccessToken } from '@/api/tokens'
import { writeLogLine } from '@/base/log'
import type { MdacCloudTraveler, TravelersAnswer } from '@/model/arrival-card/answers'
import { saveTravelers } from '@/model/arrival-card/calls'
import { sendWhileClosing } from '@/phone/network/http'
import { send } from '@/session/auth-request'
import { isSignedInAs } from '@/session/owner/owner-sync'
import { getUserOwnerKey } from '@/session/session-store'
import { collectLocalTravelersForCloud, markTravelersSent } from './cloud-sync'

const RESENDS_MS = [200, 600]

/** Every named traveler, by a request that also arrives when the app is closed right after. */
export async function flushMdacTravelersOnHide(): Promise<boolean> {
  const owner = getUserOwnerKey()
  const token = readAccessToken()
  const travelers = collectLocalTravelersForCloud(owner)
  if (!token || !isSignedInAs(owner) || travelers.length === 0) return false
  try {
    const { path, method, data } = requestOf(saveTravelers, { travelers })
    const answer = await sendWhileClosing({ url: buildApiUrl(path), method, headers: bearer(token), data })
    const hasArrived = isSuccess(answer.statusCode) && !isWebPage(answer.data)
    if (!hasArrived) writeLogLine('warn', 'mdac', 'sync hide flush status', answer.statusCode)
    else if (isSignedInAs(owner)) markTravelersSent(travelers, owner)
    return hasArrived
  } catch (error) {
    writeLogLine('warn', 'mdac', 'sync hide flush failed', (error as Error).message)
    return false
  }
}

/** The travelers that the server lacks. */
export async function flushMdacTravelersOnResume(): Promise<TravelersAnswer | null> {
  const owner = getUserOwnerKey()
  const travelers = collectLocalTravelersForCloud(owner, { dirtyOnly: true })
  if (!isSignedInAs(owner) || travelers.length === 0) return null
  try {
    const answer = await send(saveTravelers, { travelers })
    if (!isSignedInAs(owner)) return null
    markTravelersSent(travelers, owner)
    for (const ms of RESENDS_MS) setTimeout(() => resendUnchanged(travelers, owner), ms)
    return answer
  } catch (error) {
    writeLogLine('warn', 'mdac', 'app resume flush failed', (error as Error).message)
    return null
  }
}

function resendUnchanged(sent: readonly MdacCloudTraveler[], owner: string): void {
  const stored = collectLocalTravelersForCloud(owner)
  const unchanged = sent.filter(({ id, updatedAt }) => stored.some(now => now.id === id && now.updatedAt === updatedAt))
  if (unchanged.length > 0 && isSignedInAs(owner)) send(saveTravelers, { travelers: unchanged }).catch(() => {})
}
