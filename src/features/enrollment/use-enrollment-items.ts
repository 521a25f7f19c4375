import { computed, onScopeDispose, ref, shallowRef, watch, type Ref } from 'vue'
import { appEventBus } from '@/base/event-bus'
import { onPageShow, usePage } from '@/phone/pages'
import type { EnrollmentItem } from '@/records/enrollment/enrollment-item'
import { loadEnrollmentItems } from '@/records/enrollment/enrollment-list'
// Whoever shows the list may change it, and every change must reach the sync.
import '@/records/enrollment/order-sync'
import { getCurrentUser, getUserOwnerKey } from '@/session/session-store'

/** Every line of the signed-in person, up to date for as long as the page is in front. */
export function useEnrollmentItems() {
  const { look } = usePage()
  const items = shallowRef<readonly EnrollmentItem[]>([])
  const refresh = () => void (items.value = getCurrentUser() ? loadEnrollmentItems() : [])

  onPageShow(refresh)
  watch(getUserOwnerKey, refresh)
  onScopeDispose(appEventBus.on('enrollment_list_changed', () => look.front && refresh()))
  return { items, refresh }
}

/** The ticked ones among `lines`. A line that leaves them loses its tick, so that nothing unseen is paid or deleted. */
export function useLineSelection(lines: Readonly<Ref<readonly EnrollmentItem[]>>) {
  const ids = ref(new Set<string>())
  const picked = computed(() => lines.value.filter(({ id }) => ids.value.has(id)))
  const allSelected = computed(() => lines.value.length > 0 && picked.value.length === lines.value.length)
  const select = (chosen: readonly EnrollmentItem[]) => void (ids.value = new Set(chosen.map(({ id }) => id)))
  watch(lines, () => ids.value.size > 0 && select(picked.value))

  return {
    picked,
    allSelected,
    isSelected: ({ id }: EnrollmentItem) => ids.value.has(id),
    toggle: ({ id }: EnrollmentItem) => void (ids.value.delete(id) || ids.value.add(id)),
    toggleAll: () => select(allSelected.value ? [] : lines.value),
    clear: () => select([]),
  }
}
