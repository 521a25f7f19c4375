import { computed, shallowRef } from 'vue'
import { writeLogLine } from '@/base/log'
import { t } from '@/locale/lookup'
import { PhoneFailure } from '@/phone/failure'
import { ignoreSecondClick } from '@/phone/layers/double-tap'
import { showDialog, showToast, type DialogOptions, type ToastOptions } from '@/phone/layers/feedback'

interface ActionOptions<Mark> {
  /** Asked first. A "no" ends the action silently. */
  confirm?: DialogOptions
  /** The toast when the failure brings no words for people. "操作失败" / "Operation failed" by default. */
  failed?: string
  /** For failures that take long to read. */
  toast?: ToastOptions
  /** Which of several things is at work, for `busyWith`. */
  mark?: Mark
}

/**
 * Something that a person sets off and waits for. While one runs, a second one does nothing; a failure is told, a
 * cancelled picker or dialog is not.
 *
 *     const { busyWith, act } = useAction<number>()
 *     const remove = (id: number) =>
 *       act(async () => {
 *         await deleteOrder(id)
 *         showToast(t('cart.deleted'), { icon: 'success' })
 *         await reload()
 *       }, { mark: id, confirm: { title: t('cart.deleteItemTitle') } })
 */
export function useAction<Mark = never>() {
  let running = false
  const busyWith = shallowRef<Mark | true | null>(null)

  /** True when the work was done. */
  async function act(work: () => Promise<unknown>, options: ActionOptions<Mark> = {}): Promise<boolean> {
    if (running) return false
    running = true
    // In a list the next record moves up to where this one was, during the work or after it.
    const expectSecondClick = () => options.mark !== undefined && ignoreSecondClick()
    try {
      if (options.confirm && !(await showDialog(options.confirm))) return false
      busyWith.value = options.mark ?? true
      expectSecondClick()
      await work()
      return true
    } catch (error) {
      const { failed = t('common.operationFailed'), toast } = options
      if (!isCancel(error)) showToast(wordsOf(error) || failed, toast)
      return false
    } finally {
      running = false
      busyWith.value = null
      expectSecondClick()
    }
  }

  return { act, busyWith, busy: computed(() => busyWith.value !== null) }
}

/** Not every text with the word in it: a server may say that an order was cancelled. */
function isCancel(error: unknown): boolean {
  if (error instanceof PhoneFailure) return /cancel|取消/i.test(error.errMsg)
  return (error as { code?: unknown } | null)?.code === 'MEDIA_PICKER_CANCELLED'
}

const PROGRAM_FAULTS = [TypeError, SyntaxError, RangeError, ReferenceError, DOMException]

/** The server's message. What the phone or a fault of the program says is not meant for people. */
export function wordsOf(error: unknown): string {
  if (PROGRAM_FAULTS.some(fault => error instanceof fault)) writeLogLine('error', 'action', 'failed', error)
  else if (error instanceof Error && !(error instanceof PhoneFailure)) return error.message
  return ''
}
