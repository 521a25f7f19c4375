/*
 * Drives the form that proves a phone number by a text code. It starts with the bound number
 * filled in, and `isChanging` decides whether that number or a typed one is proven. From this
 * follow the step, the purpose of the text code and what is sent. Submitting checks the fields
 * first, then calls the server, and on success shows a toast and leaves the page.
 */
import { computed, reactive, ref, watch } from 'vue'
import { errorCodeOf } from '@/api/api-error'
import { toText } from '@/base/fields'
import { t } from '@/locale/lookup'
import { showToast } from '@/phone/layers/feedback'
import { usePageTimers } from '@/phone/pages'
import { getCurrentUser } from '@/session/session-store'
import { backOrToMineTab } from '@/shell/tabs/back-or-mine'
import { useAction } from '@/ui/use-action'
import { showNotice } from '../show-notice'
import { codeDigits, useTextCode } from '../use-text-code'
import { useCountry, usePhoneNumber } from '../sign-in/phone/use-phone-number'
import { boundPhoneParts, phoneStepFor } from './bound-phone'
import { provePhone } from './security-calls'
import { useRefusedField } from './use-refused-field'

/** Binding a first number, proving the bound one again, or putting another in its place. */
export function usePhoneVerification() {
  const country = useCountry()
  const { digits, isReady, number } = usePhoneNumber(country)
  // `digits` is a ref inside a reactive object, so `form.phone` and `digits` are one value and a
  // write to either shows in both.
  const form = reactive({ phone: digits, code: '' })
  const { refused, refuse, markRefused } = useRefusedField(form)
  const { act, busy } = useAction()
  const { laterOnTop } = usePageTimers()

  const boundPhone = computed(() => toText(getCurrentUser()?.phone))
  const isChanging = ref(false)
  /** The account's own number is proven as it stands. */
  const isOwn = computed(() => boundPhone.value !== '' && !isChanging.value)
  // While changing, typing the bound number again still gives 'reverify', since `phoneStepFor`
  // compares the two.
  const step = computed(() => (isOwn.value ? 'reverify' : phoneStepFor(getCurrentUser(), number.value)))

  const textCode = useTextCode(() => (step.value === 'reverify' ? 'verify' : 'bind'), {
    getCode: 'phoneVerify.getCode',
    sending: 'phoneVerify.sending',
    codeSent: 'phoneVerify.codeSent',
    sendFailed: 'phoneVerify.sendFailed',
  })

  function showBoundNumber(): void {
    const { countryCode, local } = boundPhoneParts(boundPhone.value)
    // An unknown country comes back as "" and leaves the chosen one as it was.
    if (countryCode) country.code.value = countryCode
    digits.value = local
    isChanging.value = false
  }
  // Runs at once to fill the form, and again when the session's number changes, which also ends
  // the changing.
  watch(boundPhone, showBoundNumber, { immediate: true })

  function toggleChanging(): void {
    if (isChanging.value) showBoundNumber()
    else isChanging.value = true
    // A code typed for one number must not go along with the other.
    form.code = ''
  }

  async function prove(): Promise<void> {
    try {
      // `markRefused` marks the field and throws again, so the catch below still sees the error.
      await provePhone(step.value, number.value, form.code.trim()).catch(markRefused)
    } catch (error) {
      // A number in use gets its own notice; other errors go on to `act`.
      if (errorCodeOf(error) !== 'PHONE_IN_USE') throw error
      return showNotice(t('phoneVerify.phoneInUseTitle'), t('phoneVerify.phoneInUseDesc'))
    }
    showToast(t('phoneVerify.success'), { icon: 'success' })
    laterOnTop(backOrToMineTab, 500)
  }

  // The bound number passes even if it doesn't fit the rules for typed ones.
  const isPhoneValid = computed(() => isOwn.value || isReady.value)

  /** The keyboard's own key gets here also while the button is disabled. */
  function submit(): void {
    if (!isPhoneValid.value) refuse('phone', 'phoneVerify.invalidPhone')
    else if (!form.code.trim()) refuse('code', 'phoneVerify.fillCode')
    else void act(prove, { failed: t('phoneVerify.failed') })
  }

  return {
    form,
    refused,
    busy,
    textCode,
    country: country.index,
    isOwn,
    isChanging,
    isPhoneValid,
    hasPhone: computed(() => boundPhone.value !== ''),
    canSubmit: computed(() => !busy.value && isPhoneValid.value && codeDigits(form.code) !== ''),
    toggleChanging,
    // The own number goes out as stored, not as the form has split it.
    sendCode: () => textCode.send(isOwn.value ? { phone: boundPhone.value } : number.value, { quietCancel: true }),
    submit,
  }
}
