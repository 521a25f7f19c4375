import { shallowRef, watch } from 'vue'
import { latestOnly } from '@/base/latest'
import { t } from '@/locale/lookup'
import { showToast } from '@/phone/layers/feedback'
import { usePageTimers } from '@/phone/pages'
import { fetchCsConversation, unblockCsConversation } from '@/records/chat/chat-calls'
import { useAction } from '@/ui/use-action'
import { chatPanelRef } from '../chat-panel'
import { fetchAgentRecentChats } from '../inbox-calls'
import type { AgentInbox } from '../inbox/use-inbox'
import { rebuildAgentSwitchList, type KnownEntry } from './switch-chips'

export type AgentChat = ReturnType<typeof useAgentChat>

/** Quick taps along the chips should not send a request each. */
const STATUS_DELAY_MS = 320

/** The conversation that an agent, a merchant or a promoter has opened from their inbox. */
export function useAgentChat(inbox: AgentInbox, { onClosed }: { onClosed: () => void }) {
  const { later } = usePageTimers()
  const { act } = useAction()
  const panel = chatPanelRef()
  const current = shallowRef<KnownEntry | null>(null)
  const recentChats = shallowRef<readonly KnownEntry[]>([])
  const chips = shallowRef<readonly KnownEntry[]>([])
  const recentLoads = latestOnly()
  let cancelStatusLoad = () => {}

  /** A promoter's customers don't stand among those who ask the platform or a school. */
  const isOfPromoter = () => current.value?.kind === 'affiliate'

  function rebuildChips(): void {
    const entries = current.value && (isOfPromoter() ? [] : [...inbox.entries.value, ...recentChats.value])
    chips.value = entries ? rebuildAgentSwitchList(entries, current.value!, chips.value) : []
  }
  watch([inbox.entries, recentChats, isOfPromoter], rebuildChips)

  /** Nothing changes when another conversation is open by now. */
  function update(id: number, changes: Partial<KnownEntry>): void {
    if (current.value?.id === id) current.value = { ...current.value, ...changes }
  }

  async function loadStatus(id: number): Promise<void> {
    const answer = await fetchCsConversation(id, true).catch(() => null)
    if (!answer?.conversation) return
    const { kind = current.value?.kind, status, blockedUntil } = answer.conversation
    update(id, { kind, status, blockedUntil, subject: answer.subject })
  }

  /** A promoter has none. */
  async function loadRecentChats(): Promise<void> {
    if (!current.value || !inbox.isChosen.value || isOfPromoter()) return
    const isCurrent = recentLoads.begin()
    const answer = await fetchAgentRecentChats(inbox.institutionId.value).catch(() => null)
    if (isCurrent()) recentChats.value = answer?.items ?? []
  }

  function openAgentChat(entry: KnownEntry): void {
    cancelStatusLoad()
    current.value = entry
    rebuildChips()
    void loadStatus(entry.id)
    void loadRecentChats()
  }

  function switchAgentChat(chip: KnownEntry): void {
    if (chip.id === current.value?.id) return
    cancelStatusLoad()
    current.value = chip
    cancelStatusLoad = later(() => void loadStatus(chip.id), STATUS_DELAY_MS)
  }

  /** Without loading the lists again. */
  function collapse(): void {
    cancelStatusLoad()
    recentLoads.cancel()
    current.value = null
    recentChats.value = []
    chips.value = []
  }

  function closeAgentChat(): void {
    collapse()
    onClosed()
  }

  /** What is open in the panel closes first. */
  function handleBackPress(): boolean {
    if (!current.value) return false
    if (!panel.value?.handleBackPress()) closeAgentChat()
    return true
  }

  /** From the banner of the open conversation, or from a row of the inbox. */
  function unblock(id: number): void {
    void act(
      async () => {
        const { conversation } = await unblockCsConversation(id)
        update(id, { status: conversation?.status ?? 'replied', blockedUntil: null })
        showToast(t('msg.unblocked'), { icon: 'success' })
        void inbox.load()
      },
      { failed: t('msg.unblockFailed') },
    )
  }

  return {
    panel,
    current,
    chips,
    openAgentChat,
    switchAgentChat,
    loadRecentChats,
    update,
    unblock,
    collapse,
    closeAgentChat,
    handleBackPress,
  }
}
