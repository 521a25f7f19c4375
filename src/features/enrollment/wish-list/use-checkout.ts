import type { Ref } from 'vue'
import { localText, t } from '@/locale/lookup'
import { showDialog, showToast } from '@/phone/layers/feedback'
import { useIsOnTop, usePageTimers } from '@/phone/pages'
import { currentOfferOf, type LineOffer } from '@/records/enrollment/current-offers'
import { withChanges, type EnrollmentItem } from '@/records/enrollment/enrollment-item'
import { submitCartItems, updateEnrollmentItem } from '@/records/enrollment/enrollment-list'
import { describePayment, enrollmentSelectionClassName } from '@/records/enrollment/enrollment-texts'
import { recordDisplayTitle } from '@/records/favorites/record-categories'
import { getUserOwnerKey } from '@/session/session-store'
import { openEnrollmentList } from '@/shell/links/record-pages'
import type { useSelection } from '@/ui/lists/use-selection'

type LineSelection = Pick<ReturnType<typeof useSelection<EnrollmentItem>>, 'isSelected' | 'toggle'>

interface CheckedLine {
  line: EnrollmentItem
  offer: LineOffer
}

/** Makes orders of lines of the wish list, at the prices of this moment and only of what can still be had. */
export function useCheckout(selection: LineSelection, editTarget: Ref<EnrollmentItem | null>) {
  const isOnTop = useIsOnTop()
  const { laterOnTop } = usePageTimers()

  /** Lines and account stay those of the tap, whatever changes until the question is answered. */
  async function checkOut(lines: readonly EnrollmentItem[]): Promise<void> {
    const owner = getUserOwnerKey()
    // Not while only the app is out of sight: whoever comes back must find their order.
    const isAway = () => owner !== getUserOwnerKey() || !isOnTop()
    const checked = await Promise.all(lines.map(async line => ({ line, offer: await currentOfferOf(line) })))
    if (isAway()) return
    if (checked.some(({ offer }) => !offer.ok)) return tellWhatIsGone(checked, owner)

    const current = checked.map(({ line, offer }) => withChanges(line, offer.current))
    const isConfirmed = await showDialog(describePayment(t('cart.confirmSubmitPay'), current, lines))
    takeOver(checked, owner)
    if (!isConfirmed) return
    const ids = lines.map(({ id }) => id)
    const outcome = await submitCartItems(ids, owner)
    if (isAway()) return
    if (!outcome.ok) return showToast(outcome.message)
    showToast(t('cart.submitPayDeadline'), { duration: 2200 })
    laterOnTop(() => openEnrollmentList('pending', 'all', outcome.ids), 800)
  }

  /** Everything stays on the list. Where the school has something else to choose, the choice opens. */
  async function tellWhatIsGone(checked: readonly CheckedLine[], owner: string): Promise<void> {
    const gone = checked.flatMap(({ line, offer }) => (offer.ok ? [] : { line, ...offer }))
    const tell = ({ line, reason }: (typeof gone)[number], index: number) => {
      const name = [recordDisplayTitle(line), enrollmentSelectionClassName(line)].filter(Boolean).join(' · ')
      return `${index + 1}. ${name}${localText(['：', ': '])}${reason}`
    }
    await showDialog({ title: t('cart.notAvailable'), text: gone.map(tell).join('\n'), noCancel: true })
    takeOver(
      checked.filter(({ offer }) => !offer.ok),
      owner,
    )
    if (owner !== getUserOwnerKey()) return
    for (const { line, hasOthers } of gone) if (!hasOthers && selection.isSelected(line)) selection.toggle(line)
    editTarget.value = gone.find(({ hasOthers }) => hasOthers)?.line ?? null
  }

  return { checkOut }
}

/** New prices come into the list only once the family has seen them. */
function takeOver(checked: readonly CheckedLine[], owner: string): void {
  for (const { line, offer } of checked) if (offer.current) updateEnrollmentItem(line.id, offer.current, owner)
}
