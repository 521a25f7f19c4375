import { writeLogLine } from '@/base/log'
import type { InstitutionAuditItem } from '@/model/institution/admin-item'
import { pageUrl, pushPage } from '@/phone/pages'
import { notifyInstitutionChanged } from '@/records/institutions/detail-cache'
import {
  approveAdminInstitution,
  deleteAdminInstitution,
  rejectAdminInstitution,
  reportInstitutionReviewOpened,
} from '@/records/institutions/institution-calls'
import { stashInstitutionEditSeed } from '@/records/staff/admin-lists'
import { askForReason } from '../shell/decisions'
import { useWorkbench } from '../shell/workbench'
import { institutionAuditName, institutionAuditPending } from './institution-audit'

export function useInstitutionActions() {
  const { decide, isBusy, refresh } = useWorkbench()
  const markOf = ({ id }: InstitutionAuditItem) => `school ${id}`

  /** From then on its sender can't withdraw it. Nothing waits for the answer. */
  function markInstitutionReviewOpened(item: InstitutionAuditItem): void {
    if (!institutionAuditPending(item)) return
    reportInstitutionReviewOpened(item.id).catch((error: Error) =>
      writeLogLine('warn', 'admin', 'mark review opened', error.message),
    )
  }

  function onApproveInstitution(item: InstitutionAuditItem): void {
    markInstitutionReviewOpened(item)
    const approve = () => approveAdminInstitution(item)
    void decide(markOf(item), () => approve().then(() => notifyInstitutionChanged(item.id)), {
      confirm: {
        title: '确认通过',
        text: `确定通过「${institutionAuditName(item)}」的审核？${item.corrections.length > 0 ? '平台对其中内容的修改将一并上线。' : ''}`,
      },
      done: '已通过',
    })
  }

  async function onRejectInstitution(item: InstitutionAuditItem): Promise<void> {
    markInstitutionReviewOpened(item)
    const typed = await askForReason(markOf(item), '驳回原因', '请填写驳回说明')
    if (typed === null) return
    const reason = typed.trim() || '请修改后重新提交'
    await decide(markOf(item), () => rejectAdminInstitution(item.id, reason), { said: '已驳回' })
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
