import { onUnmounted, ref } from 'vue'
import { latestOnly } from '@/base/latest'
import { t } from '@/locale/lookup'
import type { AccountLookup } from '@/model/sign-in/answers'
import type { PhoneNumber } from '@/model/sign-in/calls'
import { showToast } from '@/phone/layers/feedback'
import { lookUpNumber } from '../../auth-calls'

const PAUSE_MS = 400
/** Longer texts, and those of broken answers, are not meant for people. */
const LONGEST_MESSAGE = 80

/** Whether a number has an account: it then signs in, else it registers. `currentNumber` gives null when none is due. */
export function useAccountLookup(currentNumber: () => PhoneNumber | null, onAnswer: (answer: AccountLookup) => void) {
  const mode = ref<'idle' | 'password' | 'register'>('idle')
  const mustChangePassword = ref(false)
  const loading = ref(false)
  const latest = latestOnly()
  let asked = { key: '', done: Promise.resolve() }
  let timer: ReturnType<typeof setTimeout> | undefined

  function reset(): void {
    latest.cancel()
    clearTimeout(timer)
    loading.value = false
    mode.value = 'idle'
    mustChangePassword.value = false
    asked = { key: '', done: Promise.resolve() }
  }

  /** Resolves when it is known, or was told that it can't be. Each number is asked for once. */
  async function look(): Promise<void> {
    clearTimeout(timer)
    const number = currentNumber()
    if (!number) return reset()
    const key = `${number.countryCode}:${number.phone}`
    if (key !== asked.key) asked = { key, done: ask(number) }
    await asked.done
  }

  async function ask(number: PhoneNumber): Promise<void> {
    const isCurrent = latest.begin()
    loading.value = true
    try {
      const answer = await lookUpNumber(number)
      if (!isCurrent()) return
      mode.value = answer.exists ? 'password' : 'register'
      mustChangePassword.value = answer.exists === true && answer.mustChangePassword === true
      onAnswer(answer)
    } catch (error) {
      if (!isCurrent()) return
      reset()
      showToast(readableMessage(error) || t('login.lookupFailed'))
    } finally {
      if (isCurrent()) loading.value = false
    }
  }

  /** Once the person has stopped typing. */
  function lookSoon(): void {
    clearTimeout(timer)
    timer = setTimeout(() => void look(), PAUSE_MS)
  }

  onUnmounted(reset)
  return { mode, mustChangePassword, loading, look, lookSoon, reset }
}

function readableMessage(error: unknown): string {
  const message = error instanceof Error ? error.message.trim() : ''
  return message.length < LONGEST_MESSAGE && !/[\0-\x08]/.test(message) ? message : ''
}
