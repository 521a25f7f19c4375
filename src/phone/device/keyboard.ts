import { readonly, ref } from 'vue'

/** A smaller difference is a bar of the browser that came or went. */
const SMALLEST_KEYBOARD = 100

const height = ref(0)

/** How many pixels at the bottom of the window lie under the keyboard now; 0 while it is closed. */
export const keyboardHeight = readonly(height)

const viewport = globalThis.visualViewport
viewport?.addEventListener('resize', () => {
  const covered = Math.round(innerHeight - viewport.height * viewport.scale)
  height.value = covered < SMALLEST_KEYBOARD ? 0 : covered
})
