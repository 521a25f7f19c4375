/** Which conversation the panel shows, and the sync with the server each time it is opened. */
import { computed, onScopeDispose, ref, shallowRef, watch, type Ref } from 'vue'
import { ApiError, errorCodeOf, isRateLimitError } from '@/api/api-error'
import { atLeastZero } from '@/base/fields'
import { latestOnly } from '@/base/latest'
import { withTimeout } from '@/base/timers'
import { t } from '@/locale/lookup'
import type { CsConversationAnswer, CsServiceHours } from '@/model/chat/chat-answers'
import { deskKey, type Desk } from '@/model/chat/desk'
import { showToast } from '@/phone/layers/feedback'
import {
  fetchAffiliateCsConversation,
  fetchCsConversation,
  fetchCsServiceHours,
  fetchHubCsConversation,
  fetchInstitutionCsConversation,
  fetchMyCsConversation,
} from '@/records/chat/chat-calls'
import {
  clearCachedConversationId,
  loadCachedConversationId,
  saveCachedConversationId,
} from '@/records/chat/conversation-ids'
import { openConversationStore, type ConversationStore } from '@/records/chat/conversation-store'
import { chatClearings } from '@/records/chat/local-chats'
import { getCurrentUser, isLoggedIn } from '@/session/session-store'
import { wordsOf } from '@/ui/use-action'
import type { ChatPanelProps } from './panel-props'
import { useLiveUpdates, type ChatEvents } from './use-live-updates'

/** Within this time after a sync, opening the conversation again only asks for what is new. */
const FRESH_MS = 120_000
const SEND_WAIT_MS = 8000

const statusOf = (error: unknown) => (error instanceof ApiError && error.statusCode) || 0

function formatCsChatError(error: unknown): string {
  if (errorCodeOf(error) === 'INST_CS_UNAVAILABLE') return t('instDetail.csUnavailable')
  return wordsOf(error) || t('common.loadFailed')
}

export type Conversation = ReturnType<typeof useConversation>

export function useConversation(
  props: ChatPanelProps & { desk: Desk },
  isActive: Readonly<Ref<boolean>>,
  events: ChatEvents,
) {
  const store = shallowRef<ConversationStore | null>(null)
  /** Rises when the panel turns to another conversation, but not when the id of this one becomes known. */
  const visit = ref(0)
  const scope = computed(() => deskKey(props.desk))
  const uid = computed(() => getCurrentUser()?.uid)
  const isSyncing = ref(false)
  /** Rises each time that the server has told what is new. */
  const syncs = ref(0)
  /** Why the last sync failed; "" when it did not. */
  const failure = ref('')
  /** Nobody would read what is written: the school has no support, or none any more. `failure` tells it. */
  const isRefused = ref(false)
  const serviceHours = shallowRef<CsServiceHours | null>(null)
  const syncedAt = new WeakMap<ConversationStore, number>()
  /** As the last sync has told them: not every server tells a school's hours with each page. */
  const knownHours = new WeakMap<ConversationStore, CsServiceHours | null>()
  const latest = latestOnly()
  let syncing: Promise<void> = Promise.resolve()
  /** The last sync failed for want of network, so the next poll tries it again. */
  let needsSync = false

  const live = useLiveUpdates({
    store,
    isActive,
    asAgent: () => Boolean(props.asAgent),
    marksRead: () => !props.readOnly,
    events,
    onPoll: () => (needsSync ? initChat({ silent: true }) : pollNewMessages()),
  })

  async function findByDesk({ kind, subjectId }: Desk): Promise<CsConversationAnswer> {
    if (kind === 'platform') return fetchMyCsConversation()
    if (kind === 'institution') return fetchInstitutionCsConversation(subjectId)
    if (kind === 'hub') return fetchHubCsConversation(subjectId)
    const { conversation } = await fetchAffiliateCsConversation()
    if (conversation) return { conversation }
    throw new ApiError(t('msg.affiliateCsUnavailable'), { statusCode: 404 })
  }

  /** Makes sure that the conversation still is this person's, or finds the one that is. Gives its hours. */
  async function bootstrapConversation(isCurrent: () => boolean): Promise<CsConversationAnswer['serviceHours']> {
    const known = store.value
    if (known) {
      try {
        const { conversation, serviceHours } = await fetchCsConversation(known.id, props.asAgent)
        known.applyConversationState(conversation)
        return serviceHours
      } catch (error) {
        if (!isCurrent() || ![403, 404].includes(statusOf(error))) throw error
        store.value = null
        // By its desk an agent would find their own conversation as a customer.
        if (props.asAgent) throw error
        clearCachedConversationId(scope.value)
      }
    }
    const { conversation, serviceHours } = await findByDesk(props.desk)
    if (!isCurrent()) return
    // A family's promoter can change.
    if (props.desk.kind !== 'affiliate') saveCachedConversationId(scope.value, conversation.id)
    store.value = openConversationStore(conversation.id)
    store.value.applyConversationState(conversation)
    return serviceHours
  }

  /** For servers that don't send them with the messages. A school's hours come in no other way. */
  async function loadServiceHours(): Promise<CsServiceHours | null> {
    return props.asAgent || props.desk.kind === 'institution' ? null : fetchCsServiceHours().catch(() => null)
  }

  /** Why this desk takes no messages any more; undefined while it does. */
  async function findClosure(): Promise<unknown> {
    const refusal: unknown = await findByDesk(props.desk).then(
      () => undefined,
      error => error,
    )
    return errorCodeOf(refusal).endsWith('CS_UNAVAILABLE') ? refusal : undefined
  }

  async function sync(silent: boolean): Promise<void> {
    const isCurrent = latest.begin()
    isSyncing.value = true
    try {
      const isFresh = store.value && Date.now() - (syncedAt.get(store.value) ?? 0) < FRESH_MS
      const told = isFresh ? knownHours.get(store.value!) : await bootstrapConversation(isCurrent)
      const synced = store.value
      if (!isCurrent() || !synced) return
      const page = await live.catchUp(synced)
      const hours = page.serviceHours === undefined ? (told ?? (await loadServiceHours())) : page.serviceHours
      // With other servers, a desk without hours may well be open.
      const closure = page.serviceHours === null && !props.asAgent ? await findClosure() : undefined
      if (!isCurrent()) return
      serviceHours.value = hours
      knownHours.set(synced, hours)
      syncedAt.set(synced, Date.now())
      failure.value = closure ? formatCsChatError(closure) : ''
      isRefused.value = Boolean(closure)
      needsSync = false
      syncs.value++
    } catch (error) {
      if (!isCurrent()) return
      const status = statusOf(error)
      const isTooOften = isRateLimitError(error)
      if (store.value) syncedAt.delete(store.value)
      needsSync = !status || isTooOften || status >= 500
      isRefused.value = !store.value && !needsSync
      failure.value = formatCsChatError(error)
      // Without any message, the panel itself tells the failure.
      if (!silent && !isTooOften && store.value?.cache.messages.length) showToast(failure.value)
    } finally {
      if (isCurrent()) isSyncing.value = false
    }
  }

  /** Joins a sync that is under way. Never rejects. */
  function initChat({ silent = false } = {}): Promise<void> {
    const hasTarget = store.value !== null || !props.asAgent
    if (!isSyncing.value && isActive.value && hasTarget && isLoggedIn()) syncing = sync(silent)
    return syncing
  }

  async function pollNewMessages(): Promise<void> {
    const polled = store.value
    if (!polled || isSyncing.value || !isActive.value) return
    try {
      const page = await live.catchUp(polled)
      if (polled !== store.value) return
      if (page.serviceHours !== undefined) serviceHours.value = page.serviceHours
      syncs.value++
    } catch (error) {
      // The chats may have been cleared while no socket was there to tell.
      if (polled !== store.value || ![403, 404].includes(statusOf(error))) return
      syncedAt.delete(polled)
      await initChat()
    }
  }

  function turnToConversation(): void {
    const known = atLeastZero(props.conversationId) || (props.asAgent ? 0 : loadCachedConversationId(scope.value))
    // After a sign-out the chats wait on the phone for their owner, unseen.
    const id = uid.value ? known : 0
    if (id && id === store.value?.id && store.value.isLive()) return
    latest.cancel()
    store.value = id ? openConversationStore(id) : null
    visit.value++
    isSyncing.value = isRefused.value = needsSync = false
    failure.value = ''
    serviceHours.value = null
    void initChat()
  }

  /** The conversation that is shown at the time of the call, once it is known; null when it can't be found. */
  async function ensureConvForSend(): Promise<ConversationStore | null> {
    if (store.value) return store.value
    const asked = visit.value
    await withTimeout(initChat(), SEND_WAIT_MS, () => 'timeout').catch(() => {})
    return visit.value === asked ? store.value : null
  }

  watch([() => props.conversationId, scope, () => props.asAgent, uid, chatClearings], turnToConversation, {
    immediate: true,
  })
  watch(isActive, () => initChat())
  onScopeDispose(latest.cancel)

  return {
    store,
    visit,
    isSyncing,
    syncs,
    failure,
    isRefused,
    serviceHours,
    initChat,
    pollNewMessages,
    ensureConvForSend,
    markRead: live.markRead,
  }
}
