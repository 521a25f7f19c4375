/** The buttons by which an administrator moves a school or a service from one status to the next. */
import { isOutdated } from '@/api/api-error'
import { translateMessage, type MessageKey } from '@/locale/lookup'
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

interface Step {
  label: MessageKey
  question?: { title: MessageKey; text: MessageKey; isHarmful?: boolean }
  send: (id: number) => Promise<unknown>
  done: MessageKey
  failed: MessageKey
}

const SCHOOL_OFFLINE: Step = {
  label: 'dataAdmin.offline',
  question: { title: 'dataAdmin.offlineTitle', text: 'dataAdmin.offlineContent' },
  send: id => changeAdminInstitutionStatus(id, 'offline'),
  done: 'dataAdmin.offlined',
  failed: 'dataAdmin.offlineFail',
}
const SCHOOL_ONLINE: Step = {
  label: 'dataAdmin.online',
  question: { title: 'dataAdmin.onlineTitle', text: 'dataAdmin.onlineContent' },
  send: id => changeAdminInstitutionStatus(id, 'online'),
  done: 'dataAdmin.onlined',
  failed: 'dataAdmin.onlineFail',
}
const SCHOOL_RESTORE: Step = {
  label: 'dataAdmin.restore',
  question: { title: 'dataAdmin.restoreTitle', text: 'dataAdmin.restoreContent' },
  send: id => changeAdminInstitutionStatus(id, 'restore'),
  done: 'dataAdmin.restored',
  failed: 'dataAdmin.restoreFail',
}
const deleteSchool = (title: MessageKey, text: MessageKey): Step => ({
  label: 'dataAdmin.delete',
  question: { title, text, isHarmful: true },
  send: deleteAdminInstitution,
  done: 'dataAdmin.deleted',
  failed: 'dataAdmin.deleteFail',
})

const SCHOOL_STEPS: Partial<Record<SchoolRow['status'], readonly Step[]>> = {
  draft: [deleteSchool('dataAdmin.deleteDraftTitle', 'dataAdmin.deleteDraftContent')],
  approved: [SCHOOL_OFFLINE],
  offline: [SCHOOL_ONLINE, deleteSchool('dataAdmin.deleteInstTitle', 'dataAdmin.deleteInstContent')],
  deleted: [SCHOOL_RESTORE],
}

const SERVICE_OFFLINE: Step = {
  label: 'dataAdmin.offline',
  question: { title: 'dataAdmin.offlineTitle', text: 'dataAdmin.hubOfflineContent' },
  send: id => setAdminHubItemStatus(id, 'offline'),
  done: 'dataAdmin.hubOfflined',
  failed: 'dataAdmin.actionFail',
}
const SERVICE_ONLINE: Step = {
  label: 'dataAdmin.online',
  question: { title: 'dataAdmin.onlineTitle', text: 'dataAdmin.hubOnlineContent' },
  send: id => setAdminHubItemStatus(id, 'online'),
  done: 'dataAdmin.onlined',
  failed: 'dataAdmin.actionFail',
}
const SERVICE_RESTORE: Step = {
  ...SCHOOL_RESTORE,
  question: { title: 'dataAdmin.restoreTitle', text: 'dataAdmin.hubRestoreContent' },
  send: restoreAdminHubItem,
}
const deleteService = (title: MessageKey, text: MessageKey): Step => ({
  label: 'dataAdmin.delete',
  question: { title, text, isHarmful: true },
  send: deleteAdminHubItem,
  done: 'dataAdmin.hubDeleted',
  failed: 'dataAdmin.hubDeleteFail',
})

const reviewSteps = (item: HubItem): readonly Step[] => [
  {
    label: 'dataAdmin.approve',
    send: () => approveAdminHubItem(item),
    done: 'dataAdmin.approveOk',
    failed: 'dataAdmin.actionFail',
  },
  { label: 'dataAdmin.reject', send: rejectAdminHubItem, done: 'dataAdmin.rejectOk', failed: 'dataAdmin.rejectFail' },
]

const SERVICE_STEPS: Partial<Record<HubItem['status'], readonly Step[]>> = {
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

  function buttonsOf(steps: readonly Step[], id: number, name: string, onSent?: (id: number) => void): CardAction[] {
    const { act, busy } = actionOf(id)
    const run = ({ question, send, done, failed }: Step) =>
      act(
        async () => {
          await sendOrReload(() => send(id))
          onSent?.(id)
          showToast(translateMessage(done), { icon: 'success' })
          await reload()
        },
        {
          failed: translateMessage(failed),
          confirm: question && {
            title: translateMessage(question.title),
            text: translateMessage(question.text, { name, title: name }),
            isHarmful: question.isHarmful,
          },
        },
      )
    return (isAdmin() ? steps : []).map(step => ({
      label: step.label,
      isHarmful: step.label === 'dataAdmin.delete' || step.label === 'dataAdmin.reject',
      disabled: busy.value,
      run: () => run(step),
    }))
  }

  function ofSchool(row: SchoolRow): CardAction[] {
    const name = schoolName(row, translateMessage('dataAdmin.unnamedInst'))
    return buttonsOf(SCHOOL_STEPS[row.status] ?? [], row.id, name, notifyInstitutionChanged)
  }

  function ofService(item: HubItem): CardAction[] {
    const steps = [...(hubItemPending(item) ? reviewSteps(item) : []), ...(SERVICE_STEPS[item.status] ?? [])]
    return buttonsOf(steps, item.id!, item.title)
  }

  /** From then on its sender can't withdraw the submission, whatever is decided. */
  const openReview = (id: number) => reportInstitutionReviewOpened(id).catch(() => {})

  async function approve(row: SchoolRow): Promise<void> {
    await openReview(row.id)
    const name = schoolName(row, translateMessage('dataAdmin.unnamed'))
    const title = translateMessage('dataAdmin.approveConfirmTitle')
    if (!(await showDialog({ title, text: translateMessage('dataAdmin.approveConfirmContent', { name }) }))) return
    await sendOrReload(() => approveAdminInstitution(row))
    notifyInstitutionChanged(row.id)
    showToast(translateMessage('dataAdmin.approveOk'), { icon: 'success' })
    await reload()
  }

  async function reject({ id }: SchoolRow): Promise<void> {
    void openReview(id)
    const reason = await askForText({
      title: translateMessage('dataAdmin.rejectPrompt'),
      placeholder: translateMessage('dataAdmin.rejectPlaceholder'),
      about: id,
    })
    if (reason === null) return
    const words = reason.trim() ? reason : translateMessage('dataAdmin.rejectDefaultReason')
    await sendOrReload(() => rejectAdminInstitution(id, words))
    showToast(translateMessage('dataAdmin.rejectOk'))
    await reload()
  }

  function ofSubmission(row: SchoolRow): CardAction[] {
    const { act, busy } = actionOf(row.id)
    const options = { failed: translateMessage('dataAdmin.actionFail') }
    const disabled = busy.value
    return [
      { label: 'dataAdmin.approve', disabled, run: () => act(() => approve(row), options) },
      { label: 'dataAdmin.reject', isHarmful: true, disabled, run: () => act(() => reject(row), options) },
    ]
  }

  return { ofSchool, ofService, ofSubmission }
}
