import { computed, isRef, watch, type MaybeRef } from 'vue'
import { toRecord, toText } from '@/base/fields'
import { onPageUnload } from '@/phone/pages'
import { ownerStore } from '@/session/owner/owner-store'
import { getUserOwnerKey } from '@/session/session-store'

interface KeptFormOptions {
  /**
   * For the form of a page, which is filled already: what it began with, such as a stored record or the id in the page's
   * address. Leaving the page drops what was typed.
   */
  page?: () => unknown
}

/**
 * What is typed and not saved comes back by itself when the form opens for the same thing again: after a reload, for which
 * the phone's camera or a look at another app is often enough, and after a slip of the finger beside a sheet. When the
 * form begins with something else than then, nothing comes back. Never for passwords. A sheet takes `useKeptSheet`.
 *
 *     useKeptForm('bind_email_unsent_v1', form, { page: () => storedEmail })
 *
 *     const kept = useKeptForm('chat_settings_unsaved_v1', form)
 *     const show = (settings: Settings) => kept.start(settings)
 *     const leave = () => kept.discard()
 */
export function useKeptForm<Form extends object>(key: string, form: MaybeRef<Form>, { page }: KeptFormOptions = {}) {
  const typed = isRef(form) ? form : computed({ get: () => form, set: kept => Object.assign(form, kept) })
  const store = ownerStore(`${key}_`, toRecord)
  let owner = ''
  let startText: (() => string) | undefined

  function comeBack(from: () => string): boolean {
    owner = getUserOwnerKey()
    startText = from
    // Earlier versions of the app kept what the chat settings began with as `savedText`.
    const { formText, savedText, startText: keptStart = savedText } = store.read(owner)
    if (!formText || String(keptStart) !== from()) return false
    typed.value = JSON.parse(toText(formText)) as Form
    return true
  }

  /** True when something came back. */
  function start(initial: Form, subject = ''): boolean {
    const text = subject + JSON.stringify(initial)
    const isKept = comeBack(() => text)
    if (!isKept) typed.value = initial
    return isKept
  }

  /** When the session ends, the page empties its form and closes. What was typed waits for its owner. */
  const isOwnerHere = () => getUserOwnerKey() === owner

  /** What is typed from then on isn't kept either, until the form starts again. */
  function discard(): void {
    startText = undefined
    if (isOwnerHere()) store.remove(owner)
  }

  function keep(): void {
    if (!startText || !isOwnerHere()) return
    const [from, formText] = [startText(), JSON.stringify(typed.value)]
    if (!from.endsWith(formText)) store.write({ startText: from, formText }, owner)
    else if (store.read(owner).startText === from) store.remove(owner)
  }

  if (page) comeBack(() => String(JSON.stringify(page())))
  watch(typed, keep, { deep: true })
  if (page) onPageUnload(discard)

  return { start, discard }
}
