import { computed, ref, watch } from 'vue'
import { errorCodeOf } from '@/api/api-error'
import { latestOnly } from '@/base/latest'
import { t, type MessageKey } from '@/locale/lookup'
import { register, signInWithCode, signInWithPassword, type PhoneNumber } from '@/model/sign-in/calls'
import { showToast } from '@/phone/layers/feedback'
import type { LoginResponse } from '@/session/user'
import { sendForSignIn } from '../../auth-calls'
import { checkPasswordRule } from '../../password-rule'
import { codeDigits, useTextCode } from '../../use-text-code'
import { useAccountLookup } from './use-account-lookup'
import { usePhoneNumber, type CountryChoice } from './use-phone-number'

interface PhoneFormOptions {
  country: CountryChoice
  /** Leads to the account when this phone still remembers it, and says whether it did. */
  showRemembered: (number: PhoneNumber) => boolean
  /** Takes the answer of the server to its end, after the person has agreed to the terms. */
  signIn: (ask: () => Promise<LoginResponse>) => Promise<void>
}

/** Signs in or registers by phone number, with a password or a code. */
export function usePhoneForm({ country, showRemembered, signIn }: PhoneFormOptions) {
  const { digits, isReady, number } = usePhoneNumber(country)
  const tab = ref<'password' | 'sms'>('password')
  const password = ref('')
  const passwordAgain = ref('')
  const code = ref('')
  const textCode = useTextCode('login')

  const freshNumber = () => (isReady.value && !showRemembered(number.value) ? number.value : null)
  const lookup = useAccountLookup(freshNumber, ({ exists, hasPassword }) => {
    if (exists && !hasPassword) tab.value = 'sms'
  })
  const isNew = computed(() => lookup.mode.value === 'register')

  watch([country.code, digits], () => {
    if (isReady.value) {
      tab.value = 'password'
      lookup.lookSoon()
    } else {
      lookup.reset()
      password.value = passwordAgain.value = code.value = ''
    }
  })
  watch(tab, chosen => {
    if (chosen === 'sms') password.value = passwordAgain.value = ''
    else code.value = ''
  })

  const presses = latestOnly()

  /** What the person still has to do, as a message. */
  const gap = computed<MessageKey | null>(() => {
    if (!isReady.value) return digits.value ? 'login.invalidPhone' : 'login.enterPhoneHint'
    if (tab.value === 'sms') return codeDigits(code.value) ? null : 'login.fillPhoneCode'
    if (!password.value) return isNew.value ? 'login.fillRegisterConfirm' : 'login.fillPhonePassword'
    const rule = checkPasswordRule(password.value)
    if (!rule.ok) return rule.messageKey
    if (!isNew.value || password.value === passwordAgain.value) return null
    return passwordAgain.value ? 'login.passwordMismatch' : 'login.fillRegisterConfirm'
  })

  async function submit(): Promise<void> {
    const isLastPress = presses.begin()
    if (isReady.value) {
      const asked = number.value
      await lookup.look()
      if (lookup.mode.value === 'idle' || number.value !== asked || !isLastPress()) return
    }
    if (gap.value) return showToast(t(gap.value), { duration: 2800 })
    await signIn(ask)
  }

  function ask(): Promise<LoginResponse> {
    if (tab.value === 'sms') return sendForSignIn(signInWithCode, { ...number.value, code: codeDigits(code.value) })
    const account = { ...number.value, password: password.value }
    if (!isNew.value) return sendForSignIn(signInWithPassword, account)
    return sendForSignIn(register, { ...account, confirmPassword: password.value }).catch(error => {
      if (errorCodeOf(error) === 'ALREADY_REGISTERED') lookAgain()
      throw error
    })
  }

  /** The account has got a password since it was looked up. */
  function lookAgain(): void {
    tab.value = 'password'
    lookup.reset()
    lookup.lookSoon()
  }

  async function sendCode(): Promise<void> {
    const fresh = freshNumber()
    if (fresh) await textCode.send(fresh)
  }

  return {
    digits,
    isReady,
    number,
    tab,
    password,
    passwordAgain,
    code,
    textCode,
    lookup,
    isNew,
    gap,
    submit,
    sendCode,
    lookAgain,
  }
}
