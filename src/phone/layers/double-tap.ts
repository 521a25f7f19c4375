export const DOUBLE_TAP_MS = 250

/** Called in `setup`. Gives whether a tap of now can still be the second one of the double tap that opened the layer. */
export function openingTaps(): () => boolean {
  const openedAt = performance.now()
  return () => performance.now() - openedAt < DOUBLE_TAP_MS
}
