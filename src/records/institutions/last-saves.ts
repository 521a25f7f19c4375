import { sleepMs } from '@/base/timers'

/** The saves of editors that have been left, so that whoever loads the same school doesn't get what they replace. */
const lastSaves = new Map<number, Promise<unknown>>()

/** A list doesn't wait for the upload of a video. */
const LIST_WAITS_MS = 3000

export function noteLastSave(id: number, save: Promise<unknown>): void {
  const ended = save.catch(() => {})
  lastSaves.set(id, ended)
  void ended.then(() => lastSaves.get(id) === ended && lastSaves.delete(id))
}

export async function untilLastSaveOf(id: number): Promise<void> {
  await lastSaves.get(id)
}

/** Before a list of all schools. */
export async function untilLastSaves(): Promise<void> {
  if (lastSaves.size > 0) await Promise.race([Promise.all(lastSaves.values()), sleepMs(LIST_WAITS_MS)])
}
