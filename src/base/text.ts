/** Length as a person counts characters: an emoji outside the basic plane is one. */
export function countCodePoints(text: string): number {
  let count = 0
  for (const _ of text) count++
  return count
}

/** The first `max` characters, never half an emoji. */
export function firstCodePoints(text: string, max: number): string {
  return text.length <= max ? text : Array.from(text).slice(0, Math.max(0, max)).join('')
}
