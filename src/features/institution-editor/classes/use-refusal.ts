import { shallowRef } from 'vue'
import { showToast } from '@/phone/layers/feedback'

/** Which field of a `FormSheet` was not accepted. The form gives it the class "refused", by which the sheet marks it and scrolls to it. */
export function useRefusal<Field extends string>() {
  const refused = shallowRef<Field>()

  function refuse(field: Field, message: string): void {
    showToast(message)
    refused.value = field
  }

  return { refused, refuse, accept: () => (refused.value = undefined) }
}
