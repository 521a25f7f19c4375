import { shallowRef, watch } from 'vue'
import { errorCodeOf } from '@/api/api-error'
import { t, type MessageKey } from '@/locale/lookup'
import { showToast } from '@/phone/layers/feedback'

type Field = 'oldPassword' | 'newPassword' | 'confirmPassword' | 'phone' | 'code'

const FIELD_OF_ERROR: Readonly<Record<string, Field>> = {
  WRONG_PASSWORD: 'oldPassword',
  WEAK_PASSWORD: 'newPassword',
  SAME_PASSWORD: 'newPassword',
  INVALID_PHONE: 'phone',
  PHONE_IN_USE: 'phone',
  WRONG_CODE: 'code',
}

/** Which field of a reactive form is marked as refused. The mark goes with the next change. */
export function useRefusedField(form: Partial<Record<Field, string>>) {
  const refused = shallowRef<Field>()
  watch(form, () => (refused.value = undefined))

  function refuse(field: Field, message: MessageKey): void {
    refused.value = field
    showToast(t(message))
  }

  /** For a call's `catch`: marks the field that the server has refused, and lets the error go on to be told. */
  function markRefused(error: unknown): never {
    refused.value = FIELD_OF_ERROR[errorCodeOf(error)]
    throw error
  }

  return { refused, refuse, markRefused }
}
