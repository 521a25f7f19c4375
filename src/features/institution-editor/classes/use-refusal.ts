import { nextTick, shallowRef } from 'vue'
import { showToast } from '@/phone/layers/feedback'

/** Which field of a `FormSheet` was not accepted. The form gives it the class "refused", which marks its boxes. */
export function useRefusal<Field extends string>() {
  const refused = shallowRef<Field>()

  async function refuse(field: Field, message: string): Promise<void> {
    showToast(message)
    refused.value = field
    await nextTick()
    document.querySelector('.sheet .refused')?.scrollIntoView({ block: 'nearest', behavior: 'smooth' })
  }

  return { refused, refuse, accept: () => (refused.value = undefined) }
}
