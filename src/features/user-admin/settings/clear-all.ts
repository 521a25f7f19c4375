/** What an administrator can delete for everybody, and what then has to go from this phone too. */
import { toNumber } from '@/base/fields'
import { clearAllConversations } from '@/model/chat/calls'
import { clearAllContentLists } from '@/model/favorites/calls'
import type { ClearAllAnswer } from '@/model/system-settings/settings-answers'
import { storage } from '@/phone/storage/storage'
import { clearChatLocalCaches } from '@/records/chat/local-chats'
import { wipeLocalContentRecords } from '@/records/favorites/content-records'
import { wipeLocalResults } from '@/records/level-test/result-store'
import { myReviewsCacheKey, setReviewsPendingWipeAt, wipeLocalReviewData } from '@/records/reviews/pending-reviews'

export interface ClearAll {
  /** Its texts are "sysSettings.clear" + name + "Title" and so on. */
  name: 'CsChat' | 'Audit' | 'Assessment' | 'Content' | 'Reviews'
  path: string
  clearPhone?: (counts: ClearAllAnswer['counts']) => void
}

export const CLEAR_ALL_ACTIONS: readonly ClearAll[] = [
  { name: 'CsChat', path: clearAllConversations.path, clearPhone: clearChatLocalCaches },
  { name: 'Audit', path: '/admin/clear-all-audit-records' },
  { name: 'Assessment', path: '/admin/cefr/clear-all-assessment-results', clearPhone: wipeLocalResults },
  { name: 'Content', path: clearAllContentLists.path, clearPhone: () => wipeLocalContentRecords() },
  {
    name: 'Reviews',
    path: '/admin/clear-all-user-reviews',
    clearPhone(counts) {
      wipeLocalReviewData()
      setReviewsPendingWipeAt(toNumber(counts?.pendingWipeAt) || Date.now())
      storage.remove(myReviewsCacheKey())
    },
  },
]
