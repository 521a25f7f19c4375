import { computed, onUnmounted, ref, toValue, type MaybeRefOrGetter } from 'vue'
import { t, type MessageKey } from '@/locale/lookup'
import { requestTextCode, type AccountNumber, type CodePurpose } from '@/model/sign-in/calls'
import { showToast } from '@/phone/layers/feedback'
import { useAction } from '@/ui/use-action'
import { sendForSignIn } from './auth-calls'
import { CaptchaError, closeCaptchaOverlay, openCaptchaOverlay } from './captcha'

const WAIT_SECONDS = 60

const LOGIN_TEXTS: Record<'getCode' | 'sending' | 'codeSent' | 'sendFailed', MessageKey> = {
  getCode: 'login.getCode',
  sending: 'login.sending',
  codeSent: 'login.codeSent',
  sendFailed: 'login.sendFailed',
}

interface SendOptions {
  /** Runs after the security check. What it throws stops the sending and is told. */
  before?: () => Promise<void>
  /** Whoever has closed the security check needs no word of it. */
  quietCancel?: boolean
}

/** Codes by text message: a person proves to be one, the code goes out, and the next one has to wait. */
export function useTextCode(purpose: MaybeRefOrGetter<CodePurpose>, texts = LOGIN_TEXTS) {
  const { act, busy: sending } = useAction()
  const secondsLeft = ref(0)
  let clock: ReturnType<typeof setInterval> | undefined

  function startWaiting(): void {
    const end = Date.now() + WAIT_SECONDS * 1000
    const tick = () => {
      secondsLeft.value = Math.max(0, Math.ceil((end - Date.now()) / 1000))
      if (secondsLeft.value === 0) clearInterval(clock)
    }
    clearInterval(clock)
    clock = setInterval(tick, 1000)
    tick()
  }

  /** True when the code is on its way. */
  async function send(number: AccountNumber, { before, quietCancel }: SendOptions = {}): Promise<boolean> {
    if (secondsLeft.value > 0) return false
    let sent = false
    await act(
      async () => {
        const pass = await openCaptchaOverlay().catch((error: CaptchaError) => {
          if (quietCancel && error.code === 'CAPTCHA_CANCELLED') return ''
          throw error
        })
        if (!pass) return
        await before?.()
        await sendForSignIn(requestTextCode, { ...number, purpose: toValue(purpose), captchaVerifyParam: pass })
        sent = true
        startWaiting()
        showToast(t(texts.codeSent))
      },
      { failed: t(texts.sendFailed), toast: { duration: 3200 } },
    )
    return sent
  }

  onUnmounted(() => {
    clearInterval(clock)
    closeCaptchaOverlay()
  })

  /** No other code can be sent yet. */
  const isWaiting = computed(() => sending.value || secondsLeft.value > 0)
  const label = computed(() => {
    if (sending.value) return t(texts.sending)
    return secondsLeft.value > 0 ? `${secondsLeft.value}s` : t(texts.getCode)
  })

  return { send, secondsLeft, isWaiting, label }
}

/** What a person has typed of a code: its digits, once there are enough of them to ask the server. */
export function codeDigits(typed: string): string {
  const digits = typed.replace(/\D/g, '')
  return digits.length >= 4 ? digits : ''
}
