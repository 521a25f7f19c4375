import { computed, ref, watch } from 'vue'
import { unreadInRows, unreadInSchools } from '@/model/notices/unread'
import { fetchAgentRecentChats } from '../inbox-calls'
import type { useUnread } from '../notices/use-unread'
import type { useAffiliateInbox } from './use-affiliate-inbox'
import type { AgentInbox } from './use-inbox'

/** What waits in the inboxes of schools and promoters. Where the server doesn't tell, the rows of their chats do. */
export function useInboxUnread(
  { counts, csUnreadCount }: ReturnType<typeof useUnread>,
  { institutions, institutionId, entries }: AgentInbox,
  affiliate: ReturnType<typeof useAffiliateInbox>,
) {
  const inShownInbox = computed(() => unreadInRows(entries.value))
  /** In all chats of a merchant, their own ones included. */
  const ofMerchant = computed(() => csUnreadCount.value || inShownInbox.value)

  const countedBySchool = ref<Record<number, number>>({})
  async function countRows(): Promise<void> {
    if (counts.value.schools || institutions.value.length < 2) return
    const found = institutions.value.map(async ({ id }) => [id, unreadInRows((await fetchAgentRecentChats(id)).items)])
    countedBySchool.value = Object.fromEntries(await Promise.all(found))
  }
  watch([institutions, ofMerchant], () => countRows().catch(() => {}))

  const bySchool = computed<Readonly<Record<number, number>>>(() => {
    if (counts.value.schools) return counts.value.schools
    return institutions.value.length > 1 ? countedBySchool.value : { [institutionId.value]: inShownInbox.value }
  })

  return {
    ofMerchant,
    bySchool,
    ofSchools: computed(() => unreadInSchools({ schools: bySchool.value })),
    ofPromoter: computed(() => counts.value.promoter ?? unreadInRows(affiliate.entries.value)),
  }
}
