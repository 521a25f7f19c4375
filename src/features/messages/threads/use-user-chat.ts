import { computed, nextTick, ref, shallowRef } from 'vue'
import { putInFront } from '@/base/text'
import { deskOfThread, PLATFORM_DESK, type Desk } from '@/model/chat/desk'
import type { CsUserThread } from '@/model/chat/inbox-answers'
import { usePageTimers } from '@/phone/pages'
import { chatPanelRef } from '../chat-panel'

export interface UserChatTarget {
  desk: Desk
  /** Without it the panel finds the conversation by the desk. */
  conversationId?: number
  name: string
}

export type UserChat = ReturnType<typeof useUserChat>

const SLIDE_OUT_MS = 300

export function targetOfThread(thread: CsUserThread): UserChatTarget {
  return { desk: deskOfThread(thread), conversationId: thread.conversationId, name: thread.title }
}

/** The chat that slides over the threads. One panel serves them all, and is kept while it is out of sight. */
export function useUserChat({ onClosed }: { onClosed: () => unknown }) {
  const { later } = usePageTimers()
  const panel = chatPanelRef()
  const hasPanel = ref(false)
  /** Stays after closing, so that the panel keeps its messages while it slides out. */
  const target = shallowRef<UserChatTarget>({ desk: PLATFORM_DESK, name: '' })
  const slide = ref<'closed' | 'open' | 'closing'>('closed')
  const isShown = computed(() => slide.value !== 'closed')
  let cancelClosing = () => {}

  /** On touch down: the cached messages are drawn by the time the finger lifts. */
  function warmChatPanelForThread(thread: CsUserThread): void {
    if (isShown.value) return
    hasPanel.value = true
    target.value = targetOfThread(thread)
  }

  /** `seed` is put into the composer, before what was typed there already. */
  async function open(next: UserChatTarget, seed = ''): Promise<void> {
    cancelClosing()
    hasPanel.value = true
    target.value = next
    slide.value = 'open'
    await nextTick()
    if (!seed || !panel.value) return
    panel.value.inputText = putInFront(seed, panel.value.inputText)
    panel.value.setInputMode('keyboard')
  }

  /** At once, without the slide. */
  function collapse(): void {
    cancelClosing()
    slide.value = 'closed'
  }

  function finishClosing(): void {
    if (slide.value !== 'closing') return
    collapse()
    onClosed()
  }

  function backToUserThreadList(): void {
    if (panel.value?.handleBackPress()) return
    cancelClosing()
    slide.value = 'closing'
    // No transition ends where motion is turned off.
    cancelClosing = later(finishClosing, SLIDE_OUT_MS)
  }

  function handleBackPress(): boolean {
    if (!isShown.value) return false
    backToUserThreadList()
    return true
  }

  /** For a push; 0 when it names no conversation. */
  function pollIfAbout(conversationId: number): void {
    const shownId = target.value.conversationId || panel.value?.convId
    if (isShown.value && (!conversationId || !shownId || conversationId === shownId))
      void panel.value?.pollNewMessages()
  }

  const chatInSight = computed(() => (isShown.value ? target.value : null))

  return {
    panel,
    hasPanel,
    target,
    slide,
    isShown,
    chatInSight,
    warmChatPanelForThread,
    open,
    openUserThread: (thread: CsUserThread) => open(targetOfThread(thread)),
    backToUserThreadList,
    finishClosing,
    collapse,
    handleBackPress,
    pollIfAbout,
  }
}
