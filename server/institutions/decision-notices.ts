import type { Stored } from '../core/documents'
import type { Texts } from '../core/problem'
import type { Services } from '../core/services'
import { institutionNames } from './institution-contents'
import type { Institution } from './records'

/** Their phone shows the school at once, also when it has the app open. */
export function tellNewOwner({ db, notices }: Services, { id, merchantUid }: Stored<Institution>): void {
  if (merchantUid === null) return
  const [zh, en] = institutionNames(db, id)
  notices.tell(
    merchantUid,
    ['机构已绑定到您的账号', 'A school is now yours to manage'],
    [`您现在可以管理「${zh}」。`, `You can now manage ${en}.`],
    { type: 'institution_audit', institutionId: id },
  )
}

/** Tells whoever handed it in that it was approved, or why it was not. The owner also hears of what others have changed. */
export function tellAboutDecision({ db, notices }: Services, institution: Stored<Institution>): void {
  const { id, merchantUid, rejectReason } = institution
  const submitterUid = institution.submitterUid ?? merchantUid
  const [zh, en] = institutionNames(db, id)
  const tell = (uid: number | null, title: Texts, body: Texts) =>
    uid !== null && notices.tell(uid, title, body, { type: 'institution_audit', institutionId: id })
  if (rejectReason) {
    tell(
      submitterUid,
      ['机构资料未通过审核', 'Your school page was not approved'],
      [`「${zh}」驳回原因：${rejectReason}`, `${en}: ${rejectReason}`],
    )
    return
  }
  tell(
    submitterUid,
    ['机构资料已通过审核', 'Your school page is approved'],
    [`「${zh}」提交的内容已经上线。`, `What was submitted for ${en} is online.`],
  )
  if (merchantUid === submitterUid) return
  tell(
    merchantUid,
    ['机构资料有更新', 'Your school page has changed'],
    [`平台更新了「${zh}」的资料，请核对。`, `The platform team has updated ${en}. Please check it.`],
  )
}
