/** The saves of editors that have been left, so that opening the same school again doesn't load what they replace. */
const lastSaves = new Map<number, Promise<unknown>>()

export function noteLastSave(id: number, save: Promise<unknown>): void {
  lastSaves.set(id, save)
}

export async function untilLastSaveOf(id: number): Promise<void> {
  await lastSaves.get(id)?.catch(() => {})
}
