import { computed, nextTick, ref, shallowRef, watch } from 'vue'
import { latestOnly } from '@/base/latest'
import type { MediaValue } from '@/base/media-ref'
import { firstCodePoints } from '@/base/text'
import { t } from '@/locale/lookup'
import { MESSAGE_SEARCH_LENGTH, type CsSearchHit } from '@/model/chat/chat-answers'
import type { CsUserThread } from '@/model/chat/inbox-answers'
import { showToast } from '@/phone/layers/feedback'
import { searchCsMessages } from '@/records/chat/chat-calls'
import { useAction, wordsOf } from '@/ui/use-action'
import type { AgentChat } from '../agent-chat/use-agent-chat'
import type { useAffiliateInbox } from '../inbox/use-affiliate-inbox'
import { filterInbox } from '../inbox/inbox-rules'
import type { AgentInbox } from '../inbox/use-inbox'
import { searchAgentMessages } from '../inbox-calls'
import { targetOfThread, type UserChat, type UserChatTarget } from '../threads/use-user-chat'
import type { useUserThreads } from '../threads/use-user-threads'
import { goLogin, type Viewer } from '../viewer'

export interface FoundMessage extends CsSearchHit {
  /** The viewer's own chat as a customer. Other hits are opened from the agent's side. */
  chat?: UserChatTarget
  chatAvatar?: MediaValue
}

interface SearchedLists {
  threads: ReturnType<typeof useUserThreads>
  inbox: AgentInbox
  affiliate: ReturnType<typeof useAffiliateInbox>
}

/** Searches the open conversation, else all that the viewer finds in the lists. */
export function useMessageSearch(
  viewer: Viewer,
  { threads, inbox, affiliate }: SearchedLists,
  userChat: UserChat,
  agentChat: AgentChat,
) {
  const keyword = ref('')
  /** The results cover the chat area. */
  const isActive = ref(false)
  /** Null while the search runs. */
  const results = shallowRef<readonly FoundMessage[] | null>(null)
  /** Why there are none. */
  const failure = ref('')
  const openId = computed(() => agentChat.current.value?.id)
  const searches = latestOnly()
  const { act } = useAction()

  function clearMsgSearch(): void {
    keyword.value = ''
    isActive.value = false
  }

  // They were found for another conversation or list, and the words would go on filtering the inbox.
  watch([openId, userChat.isShown], clearMsgSearch)

  function handleBackPress(): boolean {
    const wasActive = isActive.value
    isActive.value = false
    return wasActive
  }

  async function searchOwn(
    chat: UserChatTarget,
    words: string,
    ownThreads: readonly CsUserThread[],
  ): Promise<FoundMessage[]> {
    const conversationId = chat.conversationId!
    const { list } = await searchCsMessages(conversationId, words)
    const chatAvatar = ownThreads.find(thread => thread.conversationId === conversationId)?.avatarUrl
    return list.map(hit => ({ ...hit, conversationId, chat, chatAvatar }))
  }

  async function search(words: string): Promise<readonly FoundMessage[]> {
    if (openId.value) return (await searchCsMessages(openId.value, words, true)).list
    // The threads don't have it yet when it has just begun.
    const shownId = userChat.isShown.value && userChat.panel.value?.convId
    const ownThreads = shownId ? threads.threads.value : await threads.getThreads()
    const own = shownId ? [{ ...userChat.target.value, conversationId: shownId }] : ownThreads.map(targetOfThread)
    const answers = !shownId && (viewer.isMerchant || viewer.isPlatformAgent || affiliate.isAffiliateCsUser.value)
    const found = await Promise.all([
      ...own.map(chat => searchOwn(chat, words, ownThreads)),
      answers ? searchAgentMessages(words).then(({ list }) => list) : [],
    ])
    return found.flat().sort((a, b) => b.id - a.id)
  }

  async function onMsgSearchSubmit(): Promise<void> {
    const words = firstCodePoints(keyword.value.trim(), MESSAGE_SEARCH_LENGTH)
    if (!words) return clearMsgSearch()
    if (!viewer.uid) return goLogin()
    const isCurrent = searches.begin()
    isActive.value = true
    results.value = null
    failure.value = ''
    try {
      const found = await search(words)
      if (!isCurrent()) return
      results.value = found
      // The inbox, filtered by the same words, has something to show.
      const isInboxInSight = !openId.value && !userChat.isShown.value
      if (found.length || !isInboxInSight || !filterInbox(inbox.entries.value, words).length) return
      isActive.value = false
      showToast(t('msg.noChatResults'))
    } catch (error) {
      if (isCurrent()) failure.value = wordsOf(error) || t('msg.searchFailed')
    }
  }

  async function onPickSearchResult(hit: FoundMessage): Promise<void> {
    const { id, conversationId, chat, userNickName, userAvatarUrl } = hit
    const { panel } = chat ? userChat : agentChat
    if (!chat && !openId.value && !(await act(() => inbox.showInstitutionOf(conversationId)))) return
    isActive.value = false
    if (chat) await userChat.open(chat)
    else if (!openId.value) {
      // Not every server tells that it is a promoter's.
      const ofPromoter = affiliate.entries.value.find(entry => entry.id === conversationId)
      agentChat.openAgentChat(ofPromoter ?? { id: conversationId, userNickName, userAvatarUrl })
    }
    await nextTick()
    await panel.value?.jumpToMessageId(id)
  }

  function openChatHistory(): void {
    if (!viewer.uid) return goLogin()
    if (!userChat.isShown.value) return showToast(t('msg.openChatFirstForHistory'))
    isActive.value = false
    void userChat.panel.value?.openCalendar()
  }

  return {
    keyword,
    isActive,
    results,
    failure,
    clearMsgSearch,
    handleBackPress,
    onMsgSearchSubmit,
    onPickSearchResult,
    openChatHistory,
  }
}
