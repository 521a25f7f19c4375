import { reactive } from 'vue'
import { isOutdated } from '@/api/api-error'
import { askForText, showDialog, showToast, type DialogOptions } from '@/phone/layers/feedback'
import { wordsOf } from '@/ui/use-action'

/** The workbench speaks Chinese in every language of the app. */
const CHINESE_BUTTONS = { confirmText: '确定', cancelText: '取消' }
const MAX_REASON_LENGTH = 500

export const askForReason = (entry: string, title: string, placeholder: string): Promise<string | null> =>
  askForText({ ...CHINESE_BUTTONS, title, placeholder, maxLength: MAX_REASON_LENGTH, about: entry })

interface Decision {
  confirm?: DialogOptions
  /** The toast of a success, with the tick; `said` is one without it. */
  done?: string
  said?: string
  /** The toast of a failure that brings no words. */
  failed?: string
  /** Runs when the entry needs this decision no longer: the place to close its form. */
  onSettled?: () => void
}

/**
 * Decisions on the entries of all panels. An entry ("review 12") is busy from its request until the list has been
 * loaded anew, so that what is decided never has live buttons. Other entries can be decided meanwhile.
 */
export function createDecisions(afterAuditAction: () => Promise<unknown>) {
  const busyEntries = reactive(new Set<string>())

  async function decide(entry: string, request: () => Promise<unknown>, decision: Decision = {}): Promise<void> {
    const { confirm, done, said, failed = '操作失败', onSettled } = decision
    if (confirm && !(await showDialog({ ...CHINESE_BUTTONS, ...confirm }))) return
    if (busyEntries.has(entry)) return
    busyEntries.add(entry)
    try {
      await request()
      if (done) showToast(done, { icon: 'success' })
      if (said) showToast(said)
    } catch (error) {
      showToast(wordsOf(error) || failed)
      if (!isOutdated(error)) return void busyEntries.delete(entry)
    }
    onSettled?.()
    await afterAuditAction().finally(() => busyEntries.delete(entry))
  }

  return { decide, isBusy: (entry: string) => busyEntries.has(entry) }
}
