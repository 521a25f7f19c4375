/** Which conversation a person's chat with a school, a service or the platform is, so that it opens without asking. */
import { atLeastZero, toRecord } from '../base/fields'
import { storage } from '../phone/storage'
import { getCurrentUser, isLoggedIn } from '../session/session-store'
import { fetchInstitutionCsConversation } from './chat-calls'

const PREFIX = 'cs_conv_id_v1_'

export function csConversationScopeKey(institutionId: unknown, hubItemId: unknown = 0): string {
  if (atLeastZero(hubItemId)) return `hub_${atLeastZero(hubItemId)}`
  return atLeastZero(institutionId) ? `inst_${atLeastZero(institutionId)}` : 'platform'
}

/** 0 when none is known. */
export function loadCachedConversationId(scope: string): number {
  return scope ? atLeastZero(storage.get(PREFIX + scope)) : 0
}

export function saveCachedConversationId(scope: string, id: unknown): void {
  if (scope && atLeastZero(id)) storage.set(PREFIX + scope, atLeastZero(id))
}

export function getCachedInstitutionConvId(institutionId: unknown): number {
  return atLeastZero(institutionId) ? loadCachedConversationId(csConversationScopeKey(institutionId)) : 0
}

const lookups = new Map<number, Promise<number>>()

/** Asks the server when it has to. Never rejects: 0 when there is none, as for people who are not signed in. */
export function ensureInstitutionConvId(institutionId: unknown): Promise<number> {
  const id = atLeastZero(institutionId)
  if (!id || !isLoggedIn()) return Promise.resolve(0)
  const lookup = lookups.get(id) ?? lookUp(id).finally(() => lookups.delete(id))
  lookups.set(id, lookup)
  return lookup
}

async function lookUp(institutionId: number): Promise<number> {
  const known = getCachedInstitutionConvId(institutionId)
  if (known) return known
  const uid = getCurrentUser()?.uid
  try {
    const { conversation } = toRecord(await fetchInstitutionCsConversation(institutionId))
    // By now somebody else may have signed in.
    if (uid !== getCurrentUser()?.uid) return 0
    saveCachedConversationId(csConversationScopeKey(institutionId), toRecord(conversation).id)
    return getCachedInstitutionConvId(institutionId)
  } catch {
    return 0
  }
}
