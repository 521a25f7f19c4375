import { reactive } from 'vue'
import { isOutdated } from '@/api/api-error'
import { t } from '@/locale/lookup'
import { ignoreSecondClick, ignoreTapsOnUnread } from '@/phone/layers/double-tap'
import { showDialog, showToast, type DialogOptions } from '@/phone/layers/feedback'
import { wordsOf } from '../use-action'

interface Decision {
  confirm?: DialogOptions
  /** The toast of a success, with the tick; `said` is one without it. */
  done?: string
  said?: string
  /** The toast of a failure that brings no words. */
  failed?: string
  /**
   * Runs when the entry needs this decision no longer: the place to close its form. With the refusal when somebody else was
   * faster.
   */
  onSettled?: (refusal?: unknown) => void
}

/**
 * What staff decide on the entries of lists. An entry ("review 12") is busy from its request until `reload` is through, so
 * that what is decided never has live buttons. Other entries can be decided meanwhile.
 *
 *     const { decide, isBusy } = createDecisions(reload)
 *     const approve = (id: number) => decide(`review ${id}`, () => approveReview(id), { done: t('dataAdmin.approveOk') })
 *
 * The second argument gives the words of each decision that has no others.
 */
export function createDecisions(
  reload: () => Promise<unknown>,
  { failed: usuallyFailed, ...buttons }: Pick<DialogOptions, 'confirmText' | 'cancelText'> & { failed?: string } = {},
) {
  const busyEntries = reactive(new Set<string>())

  async function decide(entry: string, request: () => Promise<unknown>, decision: Decision = {}): Promise<void> {
    const { confirm, done, said, failed = usuallyFailed ?? t('common.operationFailed'), onSettled } = decision
    if (confirm && !(await showDialog({ ...buttons, ...confirm }))) return
    if (busyEntries.has(entry)) return
    busyEntries.add(entry)
    ignoreSecondClick()
    let refusal: unknown
    try {
      await request()
      if (done) showToast(done, { icon: 'success' })
      if (said) showToast(said)
    } catch (error) {
      showToast(wordsOf(error) || failed)
      if (!isOutdated(error)) return void busyEntries.delete(entry)
      refusal = error
    }
    onSettled?.(refusal)
    await reload().finally(() => busyEntries.delete(entry))
    ignoreTapsOnUnread()
  }

  return { decide, isBusy: (entry: string) => busyEntries.has(entry) }
}
