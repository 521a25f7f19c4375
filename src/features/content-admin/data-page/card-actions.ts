/** The buttons by which an administrator moves a school or a service from one status to the next. */
import { isOutdated } from '@/api/api-error'
import { t, type MessageKey } from '@/locale/lookup'
import { hubItemPending } from '@/model/hub/hub-fields'
import type { HubItem } from '@/model/hub/hub-items'
import { askForText, showDialog, showToast } from '@/phone/layers/feedback'
import {
  approveAdminHubItem,
  deleteAdminHubItem,
  rejectAdminHubItem,
  restoreAdminHubItem,
  setAdminHubItemStatus,
} from '@/records/hub/hub-calls'
import { notifyInstitutionChanged } from '@/records/institutions/detail-cache'
import {
  approveAdminInstitution,
  changeAdminInstitutionStatus,
  deleteAdminInstitution,
  rejectAdminInstitution,
  reportInstitutionReviewOpened,
} from '@/records/institutions/institution-calls'
import { isAdmin } from '@/session/current-role'
import { useAction } from '@/ui/use-action'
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

const SCHOOL_OFFLINE: Step<SchoolRow> = {
  label: 'dataAdmin.offline',
  question: { title: 'dataAdmin.offlineTitle', text: 'dataAdmin.offlineContent' },
  send: ({ id }) => changeAdminInstitutionStatus(id, 'offline'),
  done: 'dataAdmin.offlined',
  failed: 'dataAdmin.offlineFail',
}
const SCHOOL_ONLINE: Step<SchoolRow> = {
  label: 'dataAdmin.online',
  question: { title: 'dataAdmin.onlineTitle', text: 'dataAdmin.onlineContent' },
  send: ({ id }) => changeAdminInstitutionStatus(id, 'online'),
  done: 'dataAdmin.onlined',
  failed: 'dataAdmin.onlineFail',
}
const SCHOOL_RESTORE: Step<SchoolRow> = {
  label: 'dataAdmin.restore',
  question: { title: 'dataAdmin.restoreTitle', text: 'dataAdmin.restoreContent' },
  send: ({ id }) => changeAdminInstitutionStatus(id, 'restore'),
  done: 'dataAdmin.restored',
  failed: 'dataAdmin.restoreFail',
}
const deleteSchool = (title: MessageKey, text: MessageKey): Step<SchoolRow> => ({
  label: 'dataAdmin.delete',
  question: { title, text, isHarmful: true },
  send: ({ id }) => deleteAdminInstitution(id),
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
  const byId = new Map<number, ReturnType<typeof useAction>>()

  /** One for each card: while one is at work, the buttons of the others go on working. */
  function actionOf(id: number) {
    const action = byId.get(id) ?? useAction()
    byId.set(id, action)
    return action
  }

  /** When somebody has changed it meanwhile, the card shows that before the next tap. */
  async function sendOrReload(send: () => Promise<unknown>): Promise<void> {
    try {
      await send()
    } catch (error) {
      if (isOutdated(error)) await reload()
      throw error
    }
  }

  function buttonsOf<Row extends { id?: number }>(
    steps: readonly Step<Row>[],
    row: Row,
    name: string,
    onSent?: () => void,
  ): CardAction[] {
    const { act, busy } = actionOf(row.id!)
    const run = ({ question, send, done, failed }: Step<Row>) =>
      act(
        async () => {
          await sendOrReload(() => send(row))
          onSent?.()
          showToast(t(done), { icon: 'success' })
          await reload()
        },
        {
          failed: t(failed),
          confirm: question && {
            title: t(question.title),
            text: t(question.text, { name, title: name }),
            isHarmful: question.isHarmful,
          },
        },
      )
    return (isAdmin() ? steps : []).map(step => ({
      label: step.label,
      isHarmful: step.label === 'dataAdmin.delete',
      disabled: busy.value,
      run: () => run(step),
    }))
  }

  function ofSchool(row: SchoolRow): CardAction[] {
    const name = schoolName(row, t('dataAdmin.unnamedInst'))
    return buttonsOf(SCHOOL_STEPS[row.status] ?? [], row, name, () => notifyInstitutionChanged(row.id))
  }

  function ofService(item: HubItem): CardAction[] {
    const steps = buttonsOf(SERVICE_STEPS[item.status] ?? [], item, item.title)
    if (!isAdmin() || !hubItemPending(item)) return steps
    return [
      ...reviewButtons(
        item.id!,
        () => approveService(item),
        () => rejectService(item),
      ),
      ...steps,
    ]
  }

  async function approveService(item: HubItem): Promise<void> {
    await sendOrReload(async () => {
      const answer = await approveAdminHubItem(item)
      const done = answer?.status === 'offline' ? 'dataAdmin.approveOkOffline' : 'dataAdmin.approveOk'
      showToast(t(done), { icon: 'success' })
    })
    await reload()
  }

  async function rejectService(item: HubItem): Promise<void> {
    const reason = await askForReason(`service ${item.id}`)
    if (reason === null) return
    await sendOrReload(() => rejectAdminHubItem(item, reason))
    showToast(t('dataAdmin.rejectOk'), { icon: 'success' })
    await reload()
  }

  async function askForReason(about: string | number): Promise<string | null> {
    const reason = await askForText({
      title: t('dataAdmin.rejectPrompt'),
      placeholder: t('dataAdmin.rejectPlaceholder'),
      about,
    })
    return reason === null || reason.trim() ? reason : t('dataAdmin.rejectDefaultReason')
  }

  /** From then on its sender can't withdraw the submission, whatever is decided. */
  const openReview = (id: number) => reportInstitutionReviewOpened(id).catch(() => {})

  async function approve(row: SchoolRow): Promise<void> {
    await openReview(row.id)
    const name = schoolName(row, t('dataAdmin.unnamed'))
    const title = t('dataAdmin.approveConfirmTitle')
    const corrected = t('dataAdmin.correctionsByStaffArePublished')
    const text = t('dataAdmin.approveConfirmContent', { name }) + (row.submitted ? corrected : '')
    if (!(await showDialog({ title, text }))) return
    await sendOrReload(() => approveAdminInstitution(row))
    notifyInstitutionChanged(row.id)
    showToast(t('dataAdmin.approveOk'), { icon: 'success' })
    await reload()
  }

  async function reject({ id }: SchoolRow): Promise<void> {
    void openReview(id)
    const reason = await askForReason(id)
    if (reason === null) return
    await sendOrReload(() => rejectAdminInstitution(id, reason))
    showToast(t('dataAdmin.rejectOk'))
    await reload()
  }

  const ofSubmission = (row: SchoolRow): CardAction[] =>
    reviewButtons(
      row.id,
      () => approve(row),
      () => reject(row),
    )

  function reviewButtons(id: number, approve: () => Promise<void>, reject: () => Promise<void>): CardAction[] {
    const { act, busy } = actionOf(id)
    const options = { failed: t('dataAdmin.actionFail') }
    const disabled = busy.value
    return [
      { label: 'dataAdmin.approve', disabled, run: () => act(approve, options) },
      { label: 'dataAdmin.reject', isHarmful: true, disabled, run: () => act(reject, options) },
    ]
  }

  return { ofSchool, ofService, ofSubmission }
}
