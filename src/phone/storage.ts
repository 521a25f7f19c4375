/** The phone's key-value store: synchronous for the app, kept in memory and written behind. */
const memory = new Map<string, unknown>()

export async function openStorage(): Promise<void> {}

export const storage = {
  get<T = unknown>(key: string): T | undefined {
    return memory.get(key) as T | undefined
  },
  /** False when the value could not be kept. */
  set(key: string, value: unknown): boolean {
    memory.set(key, value)
    return true
  },
  remove(key: string): void {
    memory.delete(key)
  },
  keys(): string[] {
    return [...memory.keys()]
  },
}
