/** Whether the signed-in person is a promoter: the middle of the tab bar depends on it. */
import { shallowRef } from 'vue'
import type { AffiliateAgent } from '@/model/promotion/affiliate-answers'
import { fetchMyAffiliateAgent } from '@/records/promotion/affiliate-calls'
import { getCurrentUser, isLoggedIn } from '@/session/session-store'
import { isPhoneVerified } from '@/session/user'

const agent = shallowRef<AffiliateAgent | null>(null)
/** The account to which `agent` belongs. */
let owner: number | string | undefined

/** As it was last loaded. Reactive. */
export function getCachedAffiliateAgent(): AffiliateAgent | null {
  return agent.value
}

/** For the start, and whenever the account has changed. */
export async function loadAffiliateAgent(): Promise<void> {
  const uid = getCurrentUser()?.uid
  if (uid !== owner) agent.value = null
  owner = uid
  if (!isLoggedIn()) return
  const answer = await fetchMyAffiliateAgent().catch(() => null)
  if (answer && uid === owner) agent.value = answer.agent ?? null
}

/** For a page that has just loaded the signed-in person's record, so that the tab bar follows an approval. */
export function noteAffiliateAgent(record: AffiliateAgent | null): void {
  owner = getCurrentUser()?.uid
  agent.value = record
}

export function isActiveAffiliateAgent(record: AffiliateAgent | null): record is AffiliateAgent {
  return record?.status === 'active' && record.agentCode.trim() !== ''
}

/** What the middle of the tab bar is: a way to share, the choice between that and the promotion tab, or that tab. */
export function promoShareMode(): 'direct' | 'choice' | 'hub' {
  if (!isPhoneVerified(getCurrentUser())) return 'direct'
  return isActiveAffiliateAgent(agent.value) ? 'hub' : 'choice'
}
