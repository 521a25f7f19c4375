/** What an administrator can delete for everybody, and what then has to go from this phone too. */
import type { Call } from '@/base/calls'
import { toNumber } from '@/base/fields'
import { clearAllConversations } from '@/model/chat/calls'
import { clearAllContentLists } from '@/model/favorites/calls'
import { clearAllAudits, clearAllReviews, clearAllTestResults } from '@/model/system-settings/calls'
import type { ClearAllAnswer } from '@/model/system-settings/settings-answers'
import { storage } from '@/phone/storage/storage'
import { clearChatLocalCaches } from '@/records/chat/local-chats'
import { wipeLocalContentRecords } from '@/records/favorites/content-records'
import { wipeLocalResults } from '@/records/level-test/result-store'
import { myReviewsCacheKey, setReviewsPendingWipeAt, wipeLocalReviewData } from '@/records/reviews/pending-reviews'

export interface ClearAll {
  /** Its texts are "sysSettings.clear" + name + "Title" and so on. */
  name: 'CsChat' | 'Audit' | 'Assessment' | 'Content' | 'Reviews'
  clearing: Call<{ confirm: true }, ClearAllAnswer>
  clearPhone?: (counts: ClearAllAnswer['counts']) => void
}

export const CLEAR_ALL_ACTIONS: readonly ClearAll[] = [
  { name: 'CsChat', clearing: clearAllConversations, clearPhone: clearChatLocalCaches },
  { name: 'Audit', clearing: clearAllAudits },
  { name: 'Assessment', clearing: clearAllTestResults, clearPhone: wipeLocalResults },
  { name: 'Content', clearing: clearAllContentLists, clearPhone: () => wipeLocalContentRecords() },
  {
    name: 'Reviews',
    clearing: clearAllReviews,
    clearPhone(counts) {
      wipeLocalReviewData()
      setReviewsPendingWipeAt(toNumber(counts?.pendingWipeAt) || Date.now())
      storage.remove(myReviewsCacheKey())
    },
  },
]
