/*
 * Answers the taps on the action bar of a service. `item` is read at the moment of the tap, so the
 * handlers work on what is loaded by then, and favourites, the enrollment list and the chat do
 * nothing while it is null. Those three also pass through `requireLogin`; comparing and phoning
 * don't. Enrolling is a phone call where there is a number, and the chat otherwise.
 */
import type { Ref } from 'vue'
import { firstText } from '@/base/fields'
import { t } from '@/locale/lookup'
import type { HubItem } from '@/model/hub/hub-items'
import { callPhone } from '@/phone/device/device'
import { showToast } from '@/phone/layers/feedback'
import { enrollmentProductKey, hubItemToEnrollmentItem } from '@/records/enrollment/enrollment-item'
import { addToEnrollmentCart, isProductInEnrollmentCart } from '@/records/enrollment/enrollment-list'
import { hubItemToContentRecord } from '@/records/favorites/content-record'
import { toggleFavorite } from '@/records/favorites/content-records'
import { requireLogin } from '@/session/login-redirect'
import { openHubCs } from '@/shell/links/hand-off'
import { hubDisplayTitle } from './hub-display'

interface PageParts {
  /**
   * Both refs may still be null when a tap comes, hence the optional calls below.
   */
  popover: Readonly<Ref<{ open(mode?: 'compare', keys?: readonly string[]): void } | null>>
  ball: Readonly<Ref<{ play(): Promise<void> } | null>>
}

/** What the action bar of a service does. */
export function useHubActions(item: Readonly<Ref<HubItem | null>>, { popover, ball }: PageParts) {
  function onToggleFavorite(): void {
    if (!item.value || !requireLogin(undefined, t('instDetail.loginFavorite'))) return
    // The result is the state after the toggle, so it picks the words of the toast.
    const isFavorite = toggleFavorite(hubItemToContentRecord(item.value))
    showToast(t(isFavorite ? 'instDetail.favorited' : 'instDetail.unfavorited'))
  }

  async function onAddToEnrollmentList(): Promise<void> {
    if (!item.value || !requireLogin(undefined, t('instDetail.loginRequired'))) return
    const outcome = addToEnrollmentCart(hubItemToEnrollmentItem(item.value))
    if (outcome.ok) {
      // The toast waits until the animation is through; without a ball it comes at once. A
      // duplicate gets the popover instead of a toast.
      await ball.value?.play()
      showToast(t('instDetail.addedCart'), { icon: 'success', duration: 1200 })
    } else if (outcome.duplicate) popover.value?.open()
    else showToast(outcome.message || t('instDetail.addCartFail'))
  }

  function onDetailCompare(): void {
    const id = item.value?.id
    // Only a service that is on the list already can be compared, and its key is the only one
    // handed over.
    if (isProductInEnrollmentCart('hub', id)) popover.value?.open('compare', [enrollmentProductKey('hub', id)])
    else showToast(t('hubDetail.addBeforeCompare'))
  }

  function onDetailService(): void {
    // Hands itself over to the login, and a second run reads `item` afresh.
    if (!item.value || !requireLogin(onDetailService, t('hubDetail.loginService'))) return
    openHubCs(item.value.id, hubDisplayTitle(item.value) || t('hubDetail.defaultChatName'))
  }

  function onEnrollNow(): void {
    const phone = firstText(item.value?.content, 'phone')
    if (phone) callPhone(phone)
    else onDetailService()
  }

  return { onToggleFavorite, onAddToEnrollmentList, onDetailCompare, onDetailService, onEnrollNow }
}
