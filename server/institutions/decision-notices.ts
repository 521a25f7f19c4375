import type { Stored } from '../core/documents'
import type { Texts } from '../core/problem'
import type { Services } from '../core/services'
import { institutionNames } from './institution-contents'
import type { Institution } from './records'

/** Tells the school's owner, and whoever handed it in, that it was approved or why it was not. */
export function tellAboutDecision({ db, notices }: Services, institution: Stored<Institution>): void {
  const { id, merchantUid, submitterUid, rejectReason } = institution
  const [zh, en] = institutionNames(db, id)
  const title: Texts = rejectReason
    ? ['机构资料未通过审核', 'Your school page was not approved']
    : ['机构资料已通过审核', 'Your school page is approved']
  const body: Texts = rejectReason
    ? [`「${zh}」驳回原因：${rejectReason}`, `${en}: ${rejectReason}`]
    : [`「${zh}」提交的内容已经上线。`, `What was submitted for ${en} is online.`]
  for (const uid of new Set([merchantUid, submitterUid])) {
    if (uid !== null) notices.tell(uid, title, body, { type: 'institution_audit', institutionId: id })
  }
}
