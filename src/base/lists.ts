/** A copy in which the entry at `from` stands at `to`. */
export function moveListEntry<T>(list: readonly T[], from: number, to: number): T[] {
  const moved = [...list]
  moved.splice(to, 0, ...moved.splice(from, 1))
  return moved
}

export function shuffleArrayCopy<T>(list: readonly T[]): T[] {
  const shuffled = [...list]
  for (let last = shuffled.length - 1; last > 0; last--) {
    const drawn = Math.floor(Math.random() * (last + 1))
    ;[shuffled[last], shuffled[drawn]] = [shuffled[drawn]!, shuffled[last]!]
  }
  return shuffled
}

/** All of `items` and nothing else: first those that `wished` names, in its order, then the others as they stood. */
export function inOrderOf<T>(wished: readonly T[], items: readonly T[], keyOf: (item: T) => string): T[] {
  const keys = wished.map(keyOf)
  const place = (item: T) => keys.indexOf(keyOf(item)) + 1 || Infinity
  return [...items].sort((a, b) => (place(a) === place(b) ? 0 : place(a) - place(b)))
}
