import { computed, nextTick, ref, shallowRef, watch } from 'vue'
import { latestOnly } from '@/base/latest'
import { translateMessage } from '@/locale/lookup'
import type { CsSearchHit } from '@/model/chat/chat-answers'
import { showToast } from '@/phone/layers/feedback'
import { fetchMyCsConversation, searchCsMessages } from '@/records/chat/chat-calls'
import { wordsOf } from '@/ui/use-action'
import type { AgentChat } from '../agent-chat/use-agent-chat'
import { searchAgentMessages } from '../inbox-calls'
import type { UserChat } from '../threads/use-user-chat'
import { goLogin, type Viewer } from '../viewer'

/** An agent searches the open conversation or else all of theirs, everybody else their chat with the platform. */
export function useMessageSearch(viewer: Viewer, userChat: UserChat, agentChat: AgentChat) {
  const keyword = ref('')
  /** The results cover the chat area. */
  const isActive = ref(false)
  /** Null while the search runs. */
  const results = shallowRef<readonly CsSearchHit[] | null>(null)
  /** Why there are none. */
  const failure = ref('')
  const openId = computed(() => agentChat.current.value?.id)
  const asAgent = computed(() => viewer.isPlatformAgent || openId.value !== undefined)
  const searches = latestOnly()

  // They were found for another conversation.
  watch(openId, () => (isActive.value = false))

  function clearMsgSearch(): void {
    keyword.value = ''
    isActive.value = false
  }

  function handleBackPress(): boolean {
    const wasActive = isActive.value
    isActive.value = false
    return wasActive
  }

  async function search(words: string): Promise<readonly CsSearchHit[]> {
    if (openId.value) return (await searchCsMessages(openId.value, words, true)).list
    if (viewer.isPlatformAgent) return (await searchAgentMessages(words)).list
    const conversationId = (await fetchMyCsConversation()).conversation?.id
    const { list } = await searchCsMessages(conversationId, words)
    return list.map(hit => ({ ...hit, conversationId }))
  }

  async function onMsgSearchSubmit(): Promise<void> {
    const words = keyword.value.trim()
    if (!words) return clearMsgSearch()
    if (!viewer.uid) return goLogin()
    const isCurrent = searches.begin()
    isActive.value = true
    results.value = null
    failure.value = ''
    try {
      const found = await search(words)
      if (isCurrent()) results.value = found
    } catch (error) {
      if (isCurrent()) failure.value = wordsOf(error) || translateMessage('msg.searchFailed')
    }
  }

  async function onPickSearchResult({ id, conversationId, userNickName, userAvatarUrl }: CsSearchHit): Promise<void> {
    const { panel } = asAgent.value ? agentChat : userChat
    isActive.value = false
    if (!asAgent.value) await userChat.open({ kind: 'platform', conversationId, name: '' })
    else if (!openId.value) agentChat.openAgentChat({ id: conversationId, userNickName, userAvatarUrl })
    await nextTick()
    await panel.value?.jumpToMessageId(id)
  }

  function openChatHistory(): void {
    if (!viewer.uid) return goLogin()
    if (!userChat.isShown.value) return showToast(translateMessage('msg.openChatFirstForHistory'))
    isActive.value = false
    void userChat.panel.value?.openCalendar()
  }

  return {
    keyword,
    isActive,
    results,
    failure,
    asAgent,
    clearMsgSearch,
    handleBackPress,
    onMsgSearchSubmit,
    onPickSearchResult,
    openChatHistory,
  }
}
