import type { InstitutionAuditItem } from '@/model/institution/admin-item'
import { USUAL_REJECT_REASON } from '@/model/institution/audit/rejection'
import { pageUrl, pushPage } from '@/phone/pages'
import { deleteAdminInstitution, rejectAdminInstitution } from '@/records/institutions/institution-calls'
import { stashInstitutionEditSeed } from '@/records/staff/admin-lists'
import { approveSubmission, markSubmissionOpened } from '@/records/staff/decide-submission'
import { askForReason } from '../shell/ask-for-reason'
import { useWorkbench } from '../shell/workbench'
import { institutionAuditName, institutionAuditPending } from './institution-audit'

export function useInstitutionActions() {
  const { decide, isBusy, refresh } = useWorkbench()
  const markOf = ({ id }: InstitutionAuditItem) => `school ${id}`

  function markInstitutionReviewOpened(item: InstitutionAuditItem): void {
    if (institutionAuditPending(item)) markSubmissionOpened(item.id)
  }

  function onApproveInstitution(item: InstitutionAuditItem): void {
    markInstitutionReviewOpened(item)
    void decide(markOf(item), () => approveSubmission(item), {
      confirm: {
        title: '确认通过',
        text: `确定通过「${institutionAuditName(item)}」的审核？${item.corrections.length > 0 ? '平台对其中内容的修改将一并上线。' : ''}`,
      },
      done: '已通过',
    })
  }

  async function onRejectInstitution(item: InstitutionAuditItem): Promise<void> {
    markInstitutionReviewOpened(item)
    const typed = await askForReason(markOf(item), {
      title: '驳回原因',
      text: institutionAuditName(item),
      placeholder: '请填写驳回说明',
    })
    if (typed === null) return
    const reason = typed.trim() || USUAL_REJECT_REASON
    await decide(markOf(item), () => rejectAdminInstitution(item, reason), { said: '已驳回' })
  }

  function onDeleteInstitutionAudit(item: InstitutionAuditItem): void {
    const name = institutionAuditName(item)
    const question =
      item.status === 'draft'
        ? { title: '删除草稿', text: `确定删除「${name}」？` }
        : { title: '删除机构', text: `确定永久删除已下架机构「${name}」？` }
    void decide(markOf(item), () => deleteAdminInstitution(item.id), {
      confirm: { ...question, isHarmful: true },
      done: '已删除',
      failed: '删除失败',
    })
  }

  function goEditInstitution(item: InstitutionAuditItem): void {
    markInstitutionReviewOpened(item)
    refresh.markStale()
    stashInstitutionEditSeed(item)
    void pushPage(pageUrl('/subPkgAdmin/institution-edit/institution-edit', { id: item.id, admin: 1 }))
  }

  return {
    isActing: (item: InstitutionAuditItem) => isBusy(markOf(item)),
    markInstitutionReviewOpened,
    onApproveInstitution,
    onRejectInstitution,
    onDeleteInstitutionAudit,
    goEditInstitution,
  }
}
