/** Questions that a family can ask with one tap, in a dock over the composer. */
import { computed, ref, shallowRef, watch } from 'vue'
import { calendarDateKey } from '@/base/dates'
import { toList } from '@/base/fields'
import { getAppLocale } from '@/locale/lookup'
import type { SmartQuestion } from '@/model/chat/chat-answers'
import { pickLocalizedReplyText } from '@/model/chat/chat-messages'
import { deskKey, type Desk } from '@/model/chat/desk'
import { ignoreSecondTap } from '@/phone/layers/double-tap'
import { storage } from '@/phone/storage/storage'
import { fetchCsSmartReplies } from '@/records/chat/chat-calls'
import { useAction } from '@/ui/use-action'

const CS_SMART_DOCK_DAY_PREFIX = 'cs_smart_dock_day_v1_'

/** Kept from one chat to the next, so that the button is there before the server answers. */
const smartReplies = shallowRef<readonly SmartQuestion[]>([])

export function useSmartReplies(
  chat: Readonly<{
    asAgent: boolean
    isActive: boolean
    isSynced: boolean
    desk: Desk
    isNewConversation: boolean
  }>,
  send: (id: number) => Promise<unknown>,
) {
  const isDockOpen = ref(false)
  const { act } = useAction()
  const questions = computed(() =>
    (chat.asAgent ? [] : smartReplies.value).map(({ id, question, questionEn }) => ({
      id,
      text: pickLocalizedReplyText(question, questionEn, getAppLocale()),
    })),
  )

  function openOnceADay(): void {
    const key = CS_SMART_DOCK_DAY_PREFIX + deskKey(chat.desk)
    const today = calendarDateKey().replaceAll('-', '')
    if (!chat.isNewConversation || storage.get(key) === today) return
    storage.set(key, today)
    isDockOpen.value = true
  }

  const isShown = () => chat.isActive && !chat.asAgent
  watch(isShown, shown => shown && openOnceADay(), { immediate: true })
  watch(
    () => isShown() && chat.isSynced,
    async isDue => {
      if (isDue) smartReplies.value = toList((await fetchCsSmartReplies().catch(() => null))?.list)
    },
    { immediate: true },
  )

  /** One tap, one question: a fast server has answered before the second tap of a double tap. */
  function ask(id: number): void {
    ignoreSecondTap()
    void act(() => send(id))
  }

  return { questions, isDockOpen, ask }
}
