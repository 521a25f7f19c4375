import { computed, reactive, ref, watch } from 'vue'
import { errorCodeOf } from '@/api/api-error'
import { translateMessage } from '@/locale/lookup'
import { showToast } from '@/phone/layers/feedback'
import { usePageTimers } from '@/phone/pages'
import { getCurrentUser } from '@/session/session-store'
import { backOrToMineTab } from '@/shell/tabs/back-or-mine'
import { useAction } from '@/ui/use-action'
import { showNotice } from '../show-notice'
import { codeDigits, useTextCode } from '../use-text-code'
import { boundPhoneParts, isMainlandMobile, phoneStepFor } from './bound-phone'
import { provePhone } from './security-calls'
import { useRefusedField } from './use-refused-field'

/** Binding a first number, proving the bound one again, or putting another in its place. */
export function usePhoneVerification() {
  const form = reactive({ phone: '', code: '' })
  const { refused, refuse, markRefused } = useRefusedField(form)
  const { act, busy } = useAction()
  const { laterOnTop } = usePageTimers()

  const boundLocal = computed(() => boundPhoneParts(getCurrentUser()?.phone).local)
  const isChanging = ref(false)
  const target = computed(() => form.phone.trim())
  const step = computed(() => phoneStepFor(getCurrentUser(), target.value))

  const textCode = useTextCode(() => (step.value === 'reverify' ? 'verify' : 'bind'), {
    getCode: 'phoneVerify.getCode',
    sending: 'phoneVerify.sending',
    codeSent: 'phoneVerify.codeSent',
    sendFailed: 'phoneVerify.sendFailed',
  })

  function showBoundNumber(): void {
    form.phone = boundLocal.value
    isChanging.value = false
  }
  watch(boundLocal, showBoundNumber, { immediate: true })

  function toggleChanging(): void {
    if (isChanging.value) showBoundNumber()
    else isChanging.value = true
    form.code = ''
  }

  async function prove(): Promise<void> {
    try {
      await provePhone(step.value, target.value, form.code.trim()).catch(markRefused)
    } catch (error) {
      if (errorCodeOf(error) !== 'PHONE_IN_USE') throw error
      return showNotice(translateMessage('phoneVerify.phoneInUseTitle'), translateMessage('phoneVerify.phoneInUseDesc'))
    }
    showToast(translateMessage('phoneVerify.success'), { icon: 'success' })
    laterOnTop(backOrToMineTab, 500)
  }

  /** The keyboard's own key gets here also while the button is disabled. */
  function submit(): void {
    if (!isMainlandMobile(target.value)) refuse('phone', 'phoneVerify.invalidPhone')
    else if (!form.code.trim()) refuse('code', 'phoneVerify.fillCode')
    else void act(prove, { failed: translateMessage('phoneVerify.failed') })
  }

  const isPhoneValid = computed(() => isMainlandMobile(target.value))

  return {
    form,
    refused,
    busy,
    textCode,
    isChanging,
    isPhoneValid,
    hasPhone: computed(() => boundLocal.value !== ''),
    canSubmit: computed(() => !busy.value && isPhoneValid.value && codeDigits(form.code) !== ''),
    toggleChanging,
    sendCode: () => textCode.send({ phone: target.value }, { quietCancel: true }),
    submit,
  }
}
