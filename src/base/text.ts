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

/** On a line of its own before what stands there, unless that begins with it already. */
export function putInFront(text: string, rest: string): string {
  return rest.startsWith(text) ? rest : [text, rest].filter(Boolean).join('\n')
}

/** About how long it takes to read. A Chinese character takes as long as two letters. */
export function readingTimeMs(text: string): number {
  let letters = 0
  for (const character of text) letters += character < '\u2e80' ? 1 : 2
  return letters * 55
}

/** Each word of a search may stand anywhere in the text, which is in lower case. */
export function hasEachWord(text: string, search: string): boolean {
  const words = search.trim().toLowerCase().split(/\s+/)
  return words.every(word => text.includes(word))
}
