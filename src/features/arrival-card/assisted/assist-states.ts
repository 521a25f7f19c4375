import type { MessageKey } from '@/locale/lookup'
import type { AssistState } from '@/model/arrival-card/answers'

/** In the order of the tabs. */
export const ASSIST_STATES: Readonly<Record<AssistState, { label: MessageKey; empty: MessageKey; tone: string }>> = {
  pending: { label: 'familyMdac.pending', empty: 'familyMdac.noPendingRequests', tone: 'warm' },
  done: { label: 'travel.done', empty: 'familyMdac.noDoneRequests', tone: 'good' },
  cancelled: { label: 'common.cancelled', empty: 'familyMdac.noCancelledRequests', tone: 'quiet' },
}
