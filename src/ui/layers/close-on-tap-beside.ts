import { watch, type Ref } from 'vue'

/**
 * Closes a bubble or popover when its page is tapped beside it. That tap does nothing else. The top bar works as
 * ever, so that a person can go back, or read the bubble in the other language.
 *
 *     closeOnTapBeside(isOpen, () => box.value)
 */
export function closeOnTapBeside(isOpen: Ref<boolean>, box: () => Element | null | undefined): void {
  function onTap(event: Event): void {
    const target = event.target as Element
    if (box()?.contains(target) || target.closest('.topbar')) return
    event.stopPropagation()
    event.preventDefault()
    isOpen.value = false
  }

  watch(
    isOpen,
    (open, _, onCleanup) => {
      const page = open && box()?.closest('.page')
      if (!page) return
      page.addEventListener('click', onTap, true)
      onCleanup(() => page.removeEventListener('click', onTap, true))
    },
    { flush: 'post' },
  )
}
