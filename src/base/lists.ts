/** A copy in which the entry at `from` stands at `to`. */
export function moveListEntry<T>(list: readonly T[], from: number, to: number): T[] {
  const moved = [...list]
  moved.splice(to, 0, ...moved.splice(from, 1))
  return moved
}
