/** The green word that stands on a card for a moment after an action. */
import { reactive } from 'vue'
import { usePageTimers } from '@/phone/pages'

export interface CardFeedback {
  readonly text: string
  leaving: boolean
}

const HOLD_MS = 760
const FADE_MS = 200

export function useCardFeedback() {
  const { later } = usePageTimers()
  const cardFeedback = reactive(new Map<string, CardFeedback>())
  let cancels: (() => void)[] = []

  /** Each call has its own timers, so that a later one does not cut an earlier one short. */
  function showCardFeedback(poolIds: readonly string[], text: string, onDone?: () => void): void {
    const entry = reactive({ text, leaving: false })
    for (const poolId of poolIds) cardFeedback.set(poolId, entry)
    const finish = () => {
      for (const poolId of poolIds) if (cardFeedback.get(poolId) === entry) cardFeedback.delete(poolId)
      onDone?.()
    }
    cancels.push(
      later(() => (entry.leaving = true), HOLD_MS),
      later(finish, HOLD_MS + FADE_MS),
    )
  }

  function clearCardFeedback(): void {
    for (const cancel of cancels) cancel()
    cancels = []
    cardFeedback.clear()
  }

  return { cardFeedback, showCardFeedback, clearCardFeedback }
}
