/** The buttons by which an administrator moves a school or a service from one status to the next. */
import { t, type MessageKey } from '@/locale/lookup'
import { hubItemPending } from '@/model/hub/hub-fields'
import type { HubItem } from '@/model/hub/hub-items'
import { REJECT_REASON_LENGTH } from '@/model/institution/audit/rejection'
import { putSchoolOnline, restoreSchool, takeSchoolOffline } from '@/model/institution/calls'
import { askForText, showToast } from '@/phone/layers/feedback'
import {
  approveAdminHubItem,
  deleteAdminHubItem,
  rejectAdminHubItem,
  restoreAdminHubItem,
  setAdminHubItemStatus,
} from '@/records/hub/hub-calls'
import { notifyInstitutionChanged } from '@/records/institutions/detail-cache'
import { deleteAdminInstitution, rejectAdminInstitution } from '@/records/institutions/institution-calls'
import { approveSubmission, markSubmissionOpened } from '@/records/staff/decide-submission'
import { send } from '@/session/auth-request'
import { isAdmin } from '@/session/current-role'
import { createDecisions } from '@/ui/staff/decisions'
import { schoolName, type SchoolRow } from './content-rows'

export interface CardAction {
  label: MessageKey
  isHarmful?: boolean
  disabled: boolean
  run: () => unknown
}

interface Step<Row> {
  label: MessageKey
  question?: { title: MessageKey; text: MessageKey; isHarmful?: boolean }
  send: (row: Row) => Promise<unknown>
  done: MessageKey
  failed: MessageKey
}

const changeSchool =
  (step: typeof putSchoolOnline) =>
  ({ id }: SchoolRow) =>
    send(step, { id }).then(() => notifyInstitutionChanged(id))

const SCHOOL_OFFLINE: Step<SchoolRow> = {
  label: 'dataAdmin.offline',
  question: { title: 'dataAdmin.offlineTitle', text: 'dataAdmin.offlineContent' },
  send: changeSchool(takeSchoolOffline),
  done: 'dataAdmin.offlined',
  failed: 'dataAdmin.offlineFail',
}
const SCHOOL_ONLINE: Step<SchoolRow> = {
  label: 'dataAdmin.online',
  question: { title: 'dataAdmin.onlineTitle', text: 'dataAdmin.onlineContent' },
  send: changeSchool(putSchoolOnline),
  done: 'dataAdmin.onlined',
  failed: 'dataAdmin.onlineFail',
}
const SCHOOL_RESTORE: Step<SchoolRow> = {
  label: 'dataAdmin.restore',
  question: { title: 'dataAdmin.restoreTitle', text: 'dataAdmin.restoreContent' },
  send: changeSchool(restoreSchool),
  done: 'dataAdmin.restored',
  failed: 'dataAdmin.restoreFail',
}
const deleteSchool = (title: MessageKey, text: MessageKey): Step<SchoolRow> => ({
  label: 'dataAdmin.delete',
  question: { title, text, isHarmful: true },
  send: ({ id }) => deleteAdminInstitution(id).then(() => notifyInstitutionChanged(id)),
  done: 'dataAdmin.deleted',
  failed: 'dataAdmin.deleteFail',
})

const SCHOOL_STEPS: Partial<Record<SchoolRow['status'], readonly Step<SchoolRow>[]>> = {
  draft: [deleteSchool('dataAdmin.deleteDraftTitle', 'dataAdmin.deleteDraftContent')],
  approved: [SCHOOL_OFFLINE],
  offline: [SCHOOL_ONLINE, deleteSchool('dataAdmin.deleteInstTitle', 'dataAdmin.deleteInstContent')],
  deleted: [SCHOOL_RESTORE],
}

const SERVICE_OFFLINE: Step<HubItem> = {
  label: 'dataAdmin.offline',
  question: { title: 'dataAdmin.offlineTitle', text: 'dataAdmin.hubOfflineContent' },
  send: item => setAdminHubItemStatus(item, 'offline'),
  done: 'dataAdmin.hubOfflined',
  failed: 'dataAdmin.actionFail',
}
const SERVICE_ONLINE: Step<HubItem> = {
  label: 'dataAdmin.online',
  question: { title: 'dataAdmin.onlineTitle', text: 'dataAdmin.hubOnlineContent' },
  send: item => setAdminHubItemStatus(item, 'online'),
  done: 'dataAdmin.onlined',
  failed: 'dataAdmin.actionFail',
}
const SERVICE_RESTORE: Step<HubItem> = {
  ...SCHOOL_RESTORE,
  question: { title: 'dataAdmin.restoreTitle', text: 'dataAdmin.hubRestoreContent' },
  send: restoreAdminHubItem,
}
const deleteService = (title: MessageKey, text: MessageKey): Step<HubItem> => ({
  label: 'dataAdmin.delete',
  question: { title, text, isHarmful: true },
  send: deleteAdminHubItem,
  done: 'dataAdmin.hubDeleted',
  failed: 'dataAdmin.hubDeleteFail',
})

const SERVICE_STEPS: Partial<Record<HubItem['status'], readonly Step<HubItem>[]>> = {
  draft: [deleteService('dataAdmin.deleteDraftTitle', 'dataAdmin.hubDeleteDraftContent')],
  online: [SERVICE_OFFLINE],
  offline: [SERVICE_ONLINE, deleteService('dataAdmin.hubDeleteTitle', 'dataAdmin.hubDeleteContent')],
  deleted: [SERVICE_RESTORE],
}

export function useCardActions(reload: () => Promise<void>) {
  const { decide, isBusy } = createDecisions(reload)

  function buttonsOf<Row>(steps: readonly Step<Row>[], row: Row, entry: string, name: string): CardAction[] {
    const run = ({ question, send, done, failed }: Step<Row>) =>
      decide(entry, () => send(row), {
        done: t(done),
        failed: t(failed),
        confirm: question && {
          title: t(question.title),
          text: t(question.text, { name, title: name }),
          isHarmful: question.isHarmful,
        },
      })
    return (isAdmin() ? steps : []).map(step => ({
      label: step.label,
      isHarmful: step.label === 'dataAdmin.delete',
      disabled: isBusy(entry),
      run: () => run(step),
    }))
  }

  function reviewButtons(entry: string, approve: () => unknown, reject: () => unknown): CardAction[] {
    const disabled = isBusy(entry)
    return [
      { label: 'dataAdmin.approve', disabled, run: approve },
      { label: 'dataAdmin.reject', isHarmful: true, disabled, run: reject },
    ]
  }

  async function askForReason(entry: string, name: string): Promise<string | null> {
    const reason = await askForText({
      title: t('dataAdmin.rejectPrompt'),
      text: name,
      placeholder: t('dataAdmin.rejectPlaceholder'),
      maxLength: REJECT_REASON_LENGTH,
      about: entry,
    })
    return reason === null || reason.trim() ? reason : t('dataAdmin.rejectDefaultReason')
  }

  const schoolEntry = ({ id }: SchoolRow) => `school ${id}`
  const serviceEntry = ({ id }: HubItem) => `service ${id}`

  function approveSchool(row: SchoolRow): void {
    markSubmissionOpened(row.id)
    const name = schoolName(row, t('dataAdmin.unnamed'))
    const corrected = row.submitted ? t('dataAdmin.withStaffCorrections') : ''
    void decide(schoolEntry(row), () => approveSubmission(row), {
      confirm: {
        title: t('dataAdmin.approveConfirmTitle'),
        text: t('dataAdmin.approveConfirmContent', { name }) + corrected,
      },
      done: t('dataAdmin.approveOk'),
      failed: t('dataAdmin.actionFail'),
    })
  }

  async function rejectSchool(row: SchoolRow): Promise<void> {
    markSubmissionOpened(row.id)
    const reason = await askForReason(schoolEntry(row), schoolName(row, t('dataAdmin.unnamed')))
    if (reason === null) return
    await decide(schoolEntry(row), () => rejectAdminInstitution(row, reason), {
      said: t('dataAdmin.rejectOk'),
      failed: t('dataAdmin.actionFail'),
    })
  }

  function approveService(item: HubItem): void {
    const approve = async () => {
      const answer = await approveAdminHubItem(item)
      const done = answer?.status === 'offline' ? 'dataAdmin.approveOkOffline' : 'dataAdmin.approveOk'
      showToast(t(done), { icon: 'success' })
    }
    void decide(serviceEntry(item), approve, { failed: t('dataAdmin.actionFail') })
  }

  async function rejectService(item: HubItem): Promise<void> {
    const reason = await askForReason(serviceEntry(item), item.title)
    if (reason === null) return
    await decide(serviceEntry(item), () => rejectAdminHubItem(item, reason), {
      done: t('dataAdmin.rejectOk'),
      failed: t('dataAdmin.rejectFail'),
    })
  }

  return {
    ofSchool: (row: SchoolRow) =>
      buttonsOf(SCHOOL_STEPS[row.status] ?? [], row, schoolEntry(row), schoolName(row, t('dataAdmin.unnamedInst'))),

    ofSubmission: (row: SchoolRow) =>
      reviewButtons(
        schoolEntry(row),
        () => approveSchool(row),
        () => rejectSchool(row),
      ),

    ofService(item: HubItem): CardAction[] {
      const entry = serviceEntry(item)
      const steps = buttonsOf(SERVICE_STEPS[item.status] ?? [], item, entry, item.title)
      if (!isAdmin() || !hubItemPending(item)) return steps
      const review = reviewButtons(
        entry,
        () => approveService(item),
        () => rejectService(item),
      )
      return [...review, ...steps]
    },
  }
}
