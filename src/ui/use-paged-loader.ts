import { computed, ref, shallowRef } from 'vue'
import { showToast } from '@/phone/layers/feedback'
import { defaultFailureToast, useLoader, type LoaderOptions } from './use-loader'

/** Give `hasMore` or `total`. With neither, the list ends at the first empty page. */
export interface ListPage<Item> {
  items: readonly Item[]
  hasMore?: boolean
  total?: number
}

/** Where the list goes on, in each of the forms that the server's routes take. */
interface PageRequest<Item> {
  /** From 1. */
  page: number
  offset: number
  last: Item | undefined
}

interface PagedOptions<Item> extends LoaderOptions<ListPage<Item>> {
  /** An item that a later page brings again is left out. */
  idOf: (item: Item) => unknown
}

/**
 * `useLoader` for a list that comes a page at a time. `load`, `refresh` and a new key go back to the first page.
 *
 *     const orders = usePagedLoader<Order>(
 *       ({ offset }) => fetchOrders({ status: status.value, offset, limit: 20 }),
 *       { key: () => status.value, idOf: order => order.id },
 *     )
 *     const { items, state, load } = orders
 *     onPageLoad(load)
 *
 *     <LoadedContent :state :empty="items.length === 0" @retry="load">
 *       <OrderCard v-for="order in items" :key="order.id" :order />
 *       <ListEnd :list="orders" />
 *     </LoadedContent>
 */
export function usePagedLoader<Item>(
  fetchPage: (request: PageRequest<Item>) => Promise<ListPage<Item>>,
  { idOf, ...options }: PagedOptions<Item>,
) {
  /** Set while a further page is under way; tells whether it is still wanted. */
  const pendingPage = shallowRef<(() => boolean) | null>(null)
  const hasMoreFailed = ref(false)

  const loader = useLoader<ListPage<Item> & { page?: number }>(() => {
    pendingPage.value = null
    hasMoreFailed.value = false
    return fetchPage({ page: 1, offset: 0, last: undefined })
  }, options)
  const { data } = loader

  const items = computed(() => data.value?.items ?? [])
  const hasMore = computed(() => {
    const { hasMore, total } = data.value ?? {}
    return hasMore ?? (total === undefined ? items.value.length > 0 : items.value.length < total)
  })

  /** Never rejects. After a failure the next call asks for the same page again. */
  async function loadMore(): Promise<void> {
    if (loader.isLoading.value || pendingPage.value?.() || !hasMore.value) return
    const isCurrent = loader.untilNextLoad()
    const page = (data.value?.page ?? 1) + 1
    pendingPage.value = isCurrent
    hasMoreFailed.value = false
    try {
      const next = await fetchPage({ page, offset: items.value.length, last: items.value.at(-1) })
      if (!isCurrent()) return
      const known = new Set(items.value.map(idOf))
      const added = next.items.filter(item => !known.has(idOf(item)))
      data.value = { ...next, page, items: [...items.value, ...added], hasMore: next.items.length > 0 && next.hasMore }
    } catch (error) {
      if (!isCurrent()) return
      hasMoreFailed.value = true
      const toast = (options.failureToast ?? defaultFailureToast)(error)
      if (toast) showToast(toast)
    } finally {
      if (pendingPage.value === isCurrent) pendingPage.value = null
    }
  }

  /** For a change made on the page. `total` follows the number of items. */
  function setItems(changed: readonly Item[]): void {
    const total = data.value?.total
    const added = changed.length - items.value.length
    data.value = { ...data.value, items: changed, hasMore: hasMore.value, total: total && total + added }
  }

  const total = computed(() => data.value?.total ?? items.value.length)
  const isLoadingMore = computed(() => pendingPage.value !== null)
  return { ...loader, items, total, hasMore, isLoadingMore, hasMoreFailed, loadMore, setItems }
}
