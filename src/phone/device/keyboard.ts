import { nextTick, readonly, ref } from 'vue'
import { getCachedSystemInfo } from './system'

/** A smaller difference is a bar of the browser that came or went. */
const SMALLEST_KEYBOARD = 100

const height = ref(0)

/** How many pixels at the bottom of the window lie under the keyboard now; 0 while it is closed. */
export const keyboardHeight = readonly(height)

const viewport = globalThis.visualViewport
viewport?.addEventListener('resize', () => {
  const covered = Math.round(innerHeight - viewport.height * viewport.scale)
  height.value = covered < SMALLEST_KEYBOARD ? 0 : covered
  if (height.value > 0) void nextTick(undoPush)
})

/**
 * Whether Enter only takes over a word that a Chinese keyboard offers. `isComposing` doesn't tell: Android's keyboards
 * compose English words too, up to the next space.
 */
export const picksWord = (event: KeyboardEvent): boolean => event.keyCode === 229

/**
 * An iPhone enlarges the page for each field with small letters, unless that is forbidden; people can still do it
 * themselves. Elsewhere the same words would keep them from it.
 */
export function keepSizeWhileTyping(): void {
  const meta = document.querySelector<HTMLMetaElement>('meta[name=viewport]')!
  if (getCachedSystemInfo().platform === 'ios') meta.content += ', maximum-scale=1'
}

/**
 * An iPhone pushes the whole window up until the field shows. Where the app has made room for the keyboard, that would
 * lift the field twice.
 */
function undoPush(): void {
  const field = document.activeElement?.getBoundingClientRect()
  if (field && field.bottom <= innerHeight - height.value) scrollTo(0, 0)
}
