import { onScopeDispose, shallowRef, watch } from 'vue'
import { appEventBus } from '@/base/event-bus'
import { onPageShow, usePage } from '@/phone/pages'
import type { EnrollmentItem } from '@/records/enrollment/enrollment-item'
import { loadEnrollmentItems } from '@/records/enrollment/enrollment-list'
// Whoever shows the list may change it, and every change must reach the sync.
import { syncEnrollmentOrders } from '@/records/enrollment/order-sync'
import { getCurrentUser, getUserOwnerKey } from '@/session/session-store'

/** Every line of the signed-in person, up to date for as long as the page is in front. */
export function useEnrollmentItems() {
  const { look } = usePage()
  const items = shallowRef<readonly EnrollmentItem[]>([])
  const refresh = () => void (items.value = getCurrentUser() ? loadEnrollmentItems() : [])

  onPageShow(() => {
    refresh()
    // What is back from an unpaid order may have been ordered again on another phone.
    if (items.value.some(({ formerOrderId }) => formerOrderId)) void syncEnrollmentOrders()
  })
  watch(getUserOwnerKey, refresh)
  onScopeDispose(appEventBus.on('enrollment_list_changed', () => look.front && refresh()))
  return { items, refresh }
}
