import type { MessagePair } from '@/locale/family'
import type { AssistState } from '@/model/arrival-card/answers'

/** In the order of the tabs. */
export const ASSIST_STATES: Readonly<Record<AssistState, { label: MessagePair; empty: MessagePair; tone: string }>> = {
  pending: { label: ['待处理', 'Pending'], empty: ['暂无待处理协助填写', 'No requests are waiting'], tone: 'warm' },
  done: { label: ['已完成', 'Done'], empty: ['暂无已完成记录', 'Nothing is done yet'], tone: 'good' },
  cancelled: { label: ['已取消', 'Cancelled'], empty: ['暂无已取消记录', 'Nothing was cancelled'], tone: 'quiet' },
}
