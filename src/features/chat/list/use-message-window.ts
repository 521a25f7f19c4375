/**
 * Which messages are drawn: a run without a gap, which grows at the end that is scrolled to and shrinks at the other.
 * More comes from memory first, then from the server.
 */
import { computed, ref, shallowRef, watch } from 'vue'
import { t } from '@/locale/lookup'
import type { CsPageQuery } from '@/model/chat/calls'
import { placeOf } from '@/model/chat/chat-messages'
import { spanAround } from '@/model/chat/id-spans'
import { showToast } from '@/phone/layers/feedback'
import type { ConversationStore } from '@/records/chat/conversation-store'
import { wordsOf } from '@/ui/use-action'

/** Rows at an opening or a jump: a screen and a half. */
const FIRST_ROWS = 16
/** So few that drawing them never holds up a scroll. */
const STEP = 3
const MOST_ROWS = 50
const LEAD_ROWS = 6
/** After a failure, scrolling asks the server no sooner than this. */
const RETRY_MS = 3000

/** The ids of the first and the last drawn message. `last` is Infinity while new messages join the window. */
export interface WindowRange {
  readonly first: number
  readonly last: number
}

export function useMessageWindow(store: ConversationStore, asAgent: boolean, remembered?: WindowRange) {
  const { cache } = store
  const range = shallowRef(remembered ?? newestRange())
  const loadingOlder = ref(false)
  let failedAt = 0

  const span = computed(() => spanAround(cache.spans, range.value.first))
  const reachable = computed(() => within(span.value.from, span.value.to))
  const rows = computed(() => within(Math.max(range.value.first, span.value.from), range.value.last))
  const hasMoreOlder = computed(() => rows.value[0] !== reachable.value[0] || span.value.from > 0)
  const isAtNewest = computed(() => range.value.last === Infinity)

  function within(from: number, to: number) {
    return cache.messages.filter(message => from <= placeOf(message) && placeOf(message) <= to)
  }

  function newestRange(): WindowRange {
    const [first] = within(spanAround(cache.spans, Infinity).from, Infinity).slice(-FIRST_ROWS)
    return { first: first ? Math.floor(placeOf(first)) : 0, last: Infinity }
  }

  /** Draws the messages from and to these positions in `reachable`. */
  function show(from: number, to: number): void {
    const all = reachable.value
    const first = all[Math.max(0, from)]
    const last = all[Math.min(to, all.length - 1)]
    if (!first || !last) return
    const isNewest = span.value.to === Infinity && last === all.at(-1)
    range.value = { first: placeOf(first), last: isNewest ? Infinity : placeOf(last) }
  }

  function places(): [first: number, last: number] {
    const first = reachable.value.indexOf(rows.value[0]!)
    return [first, first + rows.value.length - 1]
  }

  async function fetchPage(query: CsPageQuery, failureText: string) {
    loadingOlder.value = true
    try {
      return await store.fetchHistory(query, asAgent)
    } catch (error) {
      failedAt = Date.now()
      showToast(wordsOf(error) || failureText)
      return null
    } finally {
      loadingOlder.value = false
    }
  }

  async function fetchNeighbours(query: CsPageQuery): Promise<void> {
    if (loadingOlder.value || Date.now() - failedAt < RETRY_MS) return
    const page = await fetchPage(query, t('chat.historyLoadFailed'))
    // Nothing before the first message is no failure: the newer ones may be wanted next.
    if (page && !page.messages.length && (query.afterId || page.hasMore)) failedAt = Date.now()
  }

  async function loadOlderMessages(): Promise<void> {
    const [first, last] = places()
    if (first > 0) show(first - STEP, Math.min(last, first + MOST_ROWS - STEP - 1))
    else if (span.value.from > 0) await fetchNeighbours({ beforeId: span.value.from })
  }

  async function loadNewerMessages(): Promise<void> {
    if (isAtNewest.value) return
    const [first, last] = places()
    if (last < reachable.value.length - 1 || span.value.to === Infinity)
      show(Math.max(first, last + STEP + 1 - MOST_ROWS), last + STEP)
    else await fetchNeighbours({ afterId: span.value.to })
  }

  /** When new messages have made the window too long, it lets go of the rows that are far from this one. */
  function trimAround(row: number): void {
    if (rows.value.length <= MOST_ROWS) return
    const [first, last] = places()
    show(Math.max(first, first + row - MOST_ROWS / 2), Math.min(last, first + row + MOST_ROWS / 2 - 1))
  }

  const isKnown = (id: number) =>
    cache.messages.some(message => message.id === id) && spanAround(cache.spans, id).from <= id

  /**
   * Brings a message into the window; with an id of 0, the first one that the query finds. Gives its id, or 0 when that
   * can't be done, which has then been told.
   */
  async function reach(id: number, query: CsPageQuery = { beforeId: id + 1 }): Promise<number> {
    const notFound = t('chat.locateMsgFailed')
    if (rows.value.some(message => message.id === id)) return id
    if (!isKnown(id)) {
      const page = await fetchPage(query, query.date ? t('common.loadFailed') : notFound)
      if (!page) return 0
      id ||= Math.min(...page.messages.map(message => message.id))
    }
    if (!isKnown(id)) {
      showToast(notFound)
      return 0
    }
    range.value = { first: id, last: id }
    const [place] = places()
    show(place - LEAD_ROWS, place + FIRST_ROWS)
    return id
  }

  const showNewest = () => void (range.value = newestRange())
  // An empty window is filled as soon as the first page has arrived.
  watch(
    () => cache.messages,
    () => range.value.first || showNewest(),
  )

  return {
    range,
    rows,
    hasMoreOlder,
    isAtNewest,
    loadingOlder,
    loadOlderMessages,
    loadNewerMessages,
    trimAround,
    reach,
    showNewest,
  }
}
