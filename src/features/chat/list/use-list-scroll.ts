/**
 * The scroll position of the message list. The list is laid out from its bottom, so it opens at the newest message by
 * itself and stays there when the keyboard comes; `scrollTop` is 0 there and negative above.
 */
import { nextTick, onBeforeUnmount, onBeforeUpdate, onMounted, onUpdated, ref, type ShallowRef } from 'vue'
import type { useMessageWindow } from './use-message-window'

/** Pixels from the newest message. */
const STICKS_WITHIN = 160
const BUTTON_FROM = 320
/** More rows are drawn this many pixels before an end comes into sight. */
const LOOK_AHEAD = 600
/** Pixels above a message that is jumped to. */
const TARGET_MARGIN = 20
const FILL_MS = 10
const REST_MS = 220

export function useListScroll(
  scroller: Readonly<ShallowRef<HTMLElement | null>>,
  messages: ReturnType<typeof useMessageWindow>,
  startOffset = 0,
) {
  const { isAtNewest } = messages
  const showBackToLatest = ref(false)
  const isScrolling = ref(false)
  /** Pixels from the end of the list. */
  let offset = startOffset
  /** Empty pixels below the rows. They stand in for dropped rows, since moving `scrollTop` stops a list that glides. */
  let slack = 0
  let anchor: { row: Element; top: number } | undefined
  let resting: ReturnType<typeof setTimeout> | undefined
  let filling: ReturnType<typeof setTimeout> | undefined

  const sticksToBottom = () => isAtNewest.value && offset < STICKS_WITHIN
  const rowElements = () => [...scroller.value!.querySelectorAll('.talk')]

  function firstRowInSight(): number {
    const { top } = scroller.value!.getBoundingClientRect()
    return rowElements().findIndex(row => row.getBoundingClientRect().bottom > top)
  }

  /** One step at a time, in a task of its own between two frames. */
  function fillEnds(): void {
    filling ??= setTimeout(() => {
      filling = undefined
      const list = scroller.value
      if (!list?.clientHeight) return
      if (list.scrollHeight - list.clientHeight - offset < LOOK_AHEAD) void messages.loadOlderMessages()
      if (offset < LOOK_AHEAD) void messages.loadNewerMessages()
    }, FILL_MS)
  }

  function setSlack(pixels: number): void {
    slack = pixels
    scroller.value!.querySelector<HTMLElement>('.rows')!.style.paddingBottom = `${pixels}px`
  }

  function dropSlack(): void {
    if (!slack || !scroller.value) return
    const top = scroller.value.scrollTop + slack
    setSlack(0)
    scroller.value.scrollTop = top
  }

  function notePosition(): void {
    offset = -scroller.value!.scrollTop - slack
    showBackToLatest.value = offset > BUTTON_FROM || !isAtNewest.value
  }

  function trim(): void {
    if (scroller.value?.clientHeight)
      messages.trimAround(sticksToBottom() ? messages.rows.value.length - 1 : firstRowInSight())
  }

  function onListScroll(): void {
    if (!scroller.value?.clientHeight) return
    notePosition()
    fillEnds()
    isScrolling.value = true
    clearTimeout(resting)
    resting = setTimeout(() => {
      isScrolling.value = false
      dropSlack()
      trim()
    }, REST_MS)
  }

  // What is in sight stays where it is, whatever comes or goes around it.
  let wasAtNewest = isAtNewest.value
  let newestRow = messages.rows.value.at(-1)
  onBeforeUpdate(() => {
    const hasNewEnd = newestRow !== messages.rows.value.at(-1)
    const follows = wasAtNewest && sticksToBottom()
    const row = hasNewEnd && !follows ? rowElements().at(firstRowInSight()) : undefined
    anchor = row && { row, top: row.getBoundingClientRect().top }
    if (hasNewEnd && follows) {
      setSlack(0)
      scroller.value!.scrollTop = 0
      if (!isScrolling.value) void nextTick(trim)
    }
  })
  onUpdated(() => {
    if (anchor?.row.isConnected) {
      const { row, top } = anchor
      const drift = () => row.getBoundingClientRect().top - top
      if (isScrolling.value) setSlack(isAtNewest.value ? 0 : Math.max(0, slack + drift()))
      if (Math.abs(drift()) >= 1) scroller.value!.scrollTop += drift()
      notePosition()
    }
    wasAtNewest = isAtNewest.value
    newestRow = messages.rows.value.at(-1)
    fillEnds()
  })

  async function scrollToLatest(): Promise<void> {
    if (!sticksToBottom()) messages.showNewest()
    offset = 0
    showBackToLatest.value = false
    await nextTick()
    if (!scroller.value) return
    setSlack(0)
    scroller.value.scrollTop = 0
    notePosition()
  }

  /** The message has to be in the window. */
  async function scrollToMsgId(id: number): Promise<void> {
    await nextTick()
    const list = scroller.value
    const row = list?.querySelector(`#cs-msg-${id}`)
    if (!list || !row) return
    setSlack(0)
    list.scrollTop += row.getBoundingClientRect().top - list.getBoundingClientRect().top - TARGET_MARGIN
    notePosition()
  }

  const resizing = new ResizeObserver(fillEnds)
  onMounted(() => {
    if (startOffset) scroller.value!.scrollTop = -startOffset
    showBackToLatest.value = offset > BUTTON_FROM || !isAtNewest.value
    resizing.observe(scroller.value!)
  })
  onBeforeUnmount(() => {
    resizing.disconnect()
    clearTimeout(filling)
    clearTimeout(resting)
  })

  return {
    showBackToLatest,
    isScrolling,
    offset: () => offset,
    sticksToBottom,
    onListScroll,
    scrollToLatest,
    scrollToMsgId,
  }
}
