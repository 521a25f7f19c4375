import { hubItemPending } from '@/model/hub/hub-fields'
import type { Stored } from '../core/documents'
import type { Texts } from '../core/problem'
import type { Notices } from '../notices/notices'
import type { StoredHubItem } from './records'

const APPROVED: Texts = ['服务已通过审核', 'Your service is approved']
const REJECTED: Texts = ['服务未通过审核', 'Your service was not approved']

/** Tells whoever handed the item in what an administrator has made of it. */
export function tellAboutDecision(
  notices: Notices,
  by: number,
  before: StoredHubItem,
  { title, title_en, status, reject_reason, submitted_by, ...item }: Stored<StoredHubItem>,
): void {
  const isDecided = hubItemPending(before) && !hubItemPending({ status, ...item }) && status !== 'deleted'
  if (!isDecided || !submitted_by || submitted_by === by) return
  const name = title_en || title
  const [heading, body]: [Texts, Texts] = reject_reason
    ? [REJECTED, [`「${title}」驳回原因：${reject_reason}`, `${name}: ${reject_reason}`]]
    : status === 'online'
      ? [APPROVED, [`「${title}」提交的内容已经上线。`, `What was submitted for ${name} is online.`]]
      : [APPROVED, [`「${title}」已经下线。`, `${name} is offline now.`]]
  notices.tell(submitted_by, heading, body, { type: 'system', hubItemId: item.id })
}
