import { computed, ref, watch } from 'vue'
import { t } from '@/locale/lookup'
import { checkResetCode, resetPassword, type PhoneNumber } from '@/model/sign-in/calls'
import { showToast } from '@/phone/layers/feedback'
import { useAction } from '@/ui/use-action'
import { lookUpNumber, sendForSignIn } from '../../auth-calls'
import { checkPasswordRule } from '../../password-rule'
import { codeDigits, useTextCode } from '../../use-text-code'
import { usePhoneNumber, type CountryChoice } from '../phone/use-phone-number'

/** A new password in three steps: a code to the phone, the code, the password. */
export function useForgotPassword(country: CountryChoice, onDone: (number: PhoneNumber) => unknown) {
  const { digits, isReady, number } = usePhoneNumber(country)
  const step = ref<'phone' | 'code' | 'password'>('phone')
  const code = ref('')
  const password = ref('')
  const passwordAgain = ref('')
  const textCode = useTextCode('reset')
  const { act, busy } = useAction()

  /** A code is on its way to this number. */
  const locked = computed(() => textCode.secondsLeft.value > 0 && step.value !== 'phone')

  function backToFirstStep(): void {
    step.value = 'phone'
    code.value = password.value = passwordAgain.value = ''
  }
  watch([country.code, digits], backToFirstStep)

  /** Nothing stays of an earlier try: the phone may be in other hands by now. */
  function start(phone: string): void {
    digits.value = phone
    backToFirstStep()
  }

  async function sendCode(): Promise<void> {
    if (!isReady.value) return showToast(t('login.invalidPhone'))
    const sent = await textCode.send(number.value, { before: requireAccount, quietCancel: true })
    if (!sent) return
    step.value = 'code'
    code.value = ''
  }

  async function requireAccount(): Promise<void> {
    const { exists } = await lookUpNumber(number.value).catch(error => {
      throw error instanceof Error && error.message ? error : new Error(t('login.lookupFailed'))
    })
    if (!exists) throw new Error(t('login.forgotNotRegistered'))
  }

  async function checkCode(): Promise<void> {
    const typed = codeDigits(code.value)
    if (!typed) return showToast(t('login.codePlaceholder'))
    await act(
      async () => {
        await sendForSignIn(checkResetCode, { ...number.value, code: typed }, 15_000)
        step.value = 'password'
      },
      { failed: t('login.codeRefused'), toast: { duration: 2800 } },
    )
  }

  async function save(): Promise<void> {
    const rule = checkPasswordRule(password.value)
    if (!rule.ok) return showToast(t(rule.messageKey), { duration: 2800 })
    if (password.value !== passwordAgain.value) return showToast(t('login.passwordMismatch'))
    await act(
      async () => {
        await sendForSignIn(resetPassword, {
          ...number.value,
          code: codeDigits(code.value),
          password: password.value,
        })
        showToast(t('login.forgotResetSuccess'), { duration: 2600 })
        onDone(number.value)
        digits.value = ''
      },
      { failed: t('login.loginFailed'), toast: { duration: 3200 } },
    )
  }

  return {
    digits,
    isReady,
    step,
    code,
    password,
    passwordAgain,
    textCode,
    busy,
    locked,
    start,
    sendCode,
    checkCode,
    save,
  }
}
