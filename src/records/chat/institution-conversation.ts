/** The chat of the signed-in person with a school. */
import { atLeastZero, toRecord } from '@/base/fields'
import { deskKey } from '@/model/chat/desk'
import { getCurrentUser, isLoggedIn } from '@/session/session-store'
import { fetchInstitutionCsConversation } from './chat-calls'
import { loadCachedConversationId, saveCachedConversationId } from './conversation-ids'

const scopeOf = (institutionId: unknown) => deskKey({ kind: 'institution', subjectId: atLeastZero(institutionId) })

/** By person and school. */
const lookups = new Map<string, Promise<number>>()

/** Without asking; 0 when none is known. */
export function getCachedInstitutionConvId(institutionId: unknown): number {
  return atLeastZero(institutionId) ? loadCachedConversationId(scopeOf(institutionId)) : 0
}

/** Asks the server when it has to. Never rejects: 0 when there is none, as for people who are not signed in. */
export function ensureInstitutionConvId(institutionId: unknown): Promise<number> {
  const id = atLeastZero(institutionId)
  if (!id || !isLoggedIn()) return Promise.resolve(0)
  const key = `${getCurrentUser()?.uid}:${id}`
  const lookup = lookups.get(key) ?? lookUp(id).finally(() => lookups.delete(key))
  lookups.set(key, lookup)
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
    saveCachedConversationId(scopeOf(institutionId), toRecord(conversation).id)
    return getCachedInstitutionConvId(institutionId)
  } catch {
    return 0
  }
}
