import { toRaw, watch } from 'vue'
import { toRecord, toText } from '@/base/fields'
import { onPageUnload } from '@/phone/pages'
import { ownerStore } from '@/session/owner/owner-store'
import { getUserOwnerKey } from '@/session/session-store'

/**
 * What the reactive `form` holds outlasts a reload of the app, for which the phone's camera or a look at another app is
 * often enough. Leaving the page drops it.
 *
 * `start` tells what the form began with, such as a stored record or the id in the page's address. When that has become
 * another one, nothing comes back. Never for passwords.
 */
export function keepThroughReload(name: string, form: object, start: () => unknown): void {
  const store = ownerStore(`${name}_unsent_v1_`, toRecord)
  const owner = getUserOwnerKey()

  const { startText, formText } = store.read(owner)
  if (formText && startText === JSON.stringify(start())) Object.assign(form, JSON.parse(toText(formText)))

  const keep = () => store.write({ startText: JSON.stringify(start()), formText: JSON.stringify(toRaw(form)) }, owner)
  const stopKeeping = watch(form, keep, { deep: true })
  onPageUnload(() => {
    stopKeeping()
    store.remove(owner)
  })
}
