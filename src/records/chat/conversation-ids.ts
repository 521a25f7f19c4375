/** Which conversation a person's chat with a school, a service or the platform is, so that it opens without asking. */
import { atLeastZero } from '@/base/fields'
import { storage } from '@/phone/storage/storage'

export const CS_CONV_ID_PREFIX = 'cs_conv_id_v1_'

/** 0 when none is known. `scope` is a `deskKey`. */
export function loadCachedConversationId(scope: string): number {
  return scope ? atLeastZero(storage.get(CS_CONV_ID_PREFIX + scope)) : 0
}

export function saveCachedConversationId(scope: string, id: unknown): void {
  if (scope && atLeastZero(id)) storage.set(CS_CONV_ID_PREFIX + scope, atLeastZero(id))
}

export function clearCachedConversationId(scope: string): void {
  storage.remove(CS_CONV_ID_PREFIX + scope)
}
