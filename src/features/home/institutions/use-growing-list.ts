import { onMounted, onUnmounted, watch, type Ref } from 'vue'
import { afterFirstPicture } from '@/media/cache/first-pictures'

/** Far enough for the pictures of a card to be there before the card comes into sight. */
const AHEAD = '150%'

/** Calls `showMore` once a frame while the end of the list is near the screen or on it. */
export function useGrowingList(
  end: Readonly<Ref<Element | null>>,
  shown: Readonly<Ref<readonly unknown[]>>,
  showMore: () => void,
): void {
  let observer: IntersectionObserver | undefined

  /** An observer tells of an element that it has just got, then only of changes. */
  function look(): void {
    observer?.unobserve(end.value!)
    observer?.observe(end.value!)
  }

  onMounted(() => {
    const root = end.value!.closest('.page-scroll')
    function observe(rootMargin: string): void {
      observer?.disconnect()
      // A busy phone tells of several frames at once. Only the last one counts.
      observer = new IntersectionObserver(frames => frames.at(-1)?.isIntersecting && showMore(), { root, rootMargin })
      look()
    }
    // On a slow line, the pictures of cards further down would hold up the first one.
    observe('0px')
    afterFirstPicture(() => end.value && observe(AHEAD))
  })
  onUnmounted(() => observer?.disconnect())
  watch(
    shown,
    (_, before) => {
      look()
      // Lays the new card out at once, so that the next frame has only to draw it. The first ones are work enough.
      if (before.length > 0) end.value?.getBoundingClientRect()
    },
    { flush: 'post' },
  )
}
