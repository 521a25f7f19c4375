import { pickOne } from '@/phone/layers/select'

export interface Entry {
  readonly id: string
  readonly name: string
}

/** Opens the wheel at the present entry. Nothing happens when it is dismissed. */
export function pickEntry<E extends Entry>(
  entries: readonly E[],
  presentId: string,
  onPicked: (entry: E) => unknown,
): void {
  if (!entries.length) return
  const index = Math.max(
    0,
    entries.findIndex(entry => entry.id === presentId),
  )
  pickOne(
    entries.map(entry => entry.name),
    { index },
  ).then(
    picked => onPicked(entries[picked]!),
    () => {},
  )
}
