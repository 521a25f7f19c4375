import { computed, ref, shallowRef, watch } from 'vue'
import { countOrders, listOrders } from '@/model/enrollment/calls'
import type { EnrollmentOrderRow, OrderStatus } from '@/model/enrollment/order-answers'
import { send } from '@/session/auth-request'
import { isAdminPageCacheStale } from '@/ui/staff/page-cache'
import { usePageTimers } from '@/phone/pages'
import { useLoader } from '@/ui/use-loader'

const SEARCH_DELAY_MS = 350

const noOrders = (): Record<OrderStatus, EnrollmentOrderRow[]> => ({ pending: [], paid: [], refund: [] })

/** The orders of one status, or those of them that a search finds. Each tab remembers its last whole list. */
export function useOrderList() {
  const activeTab = ref<OrderStatus>('pending')
  const ordersByTab = shallowRef(noOrders())
  const tabCounts = shallowRef<Partial<Record<OrderStatus, number>>>({})
  const lastRefreshAt = ref(0)

  const orders = shallowRef(ordersByTab.value[activeTab.value])
  const searchKeyword = ref('')
  const isSearching = computed(() => searchKeyword.value.trim() !== '')

  function remember(lists: Partial<typeof ordersByTab.value>): void {
    ordersByTab.value = { ...ordersByTab.value, ...lists }
    lastRefreshAt.value = Date.now()
  }

  const counts = useLoader(() => send(countOrders), { onLoaded: answer => (tabCounts.value = answer.counts ?? {}) })
  const list = useLoader(
    async () => {
      const [tab, keyword] = [activeTab.value, searchKeyword.value.trim()]
      const { list: rows = [] } = await send(listOrders, { status: tab, limit: 50, q: keyword })
      return { tab, keyword, rows }
    },
    {
      onLoaded({ tab, keyword, rows }) {
        orders.value = rows
        if (!keyword) remember({ [tab]: rows })
      },
    },
  )

  const { later } = usePageTimers()
  let cancelSearch = () => {}
  // At once, so that the load which follows on clearing or the search key can still call it off.
  watch(
    searchKeyword,
    () => {
      cancelSearch()
      cancelSearch = later(load, SEARCH_DELAY_MS)
    },
    { flush: 'sync' },
  )

  async function load(): Promise<void> {
    cancelSearch()
    await list.load()
    if (list.hasFailed.value) orders.value = []
  }

  watch(activeTab, tab => {
    orders.value = isSearching.value ? [] : ordersByTab.value[tab]
    void (orders.value.length ? list.refresh() : load())
  })

  return {
    orders,
    activeTab,
    tabCounts,
    searchKeyword,
    isSearching,
    isLoading: list.isLoading,
    hasFailed: list.hasFailed,
    load,
    activate(): void {
      void counts.refresh()
      void (orders.value.length && !isAdminPageCacheStale(lastRefreshAt.value) ? list.refresh() : load())
    },
    /** After an order has changed. */
    refresh: () => Promise.all([counts.refresh(), list.refresh()]),
    async showCleared(): Promise<void> {
      list.cancel()
      orders.value = []
      remember(noOrders())
      await counts.refresh()
    },
  }
}
