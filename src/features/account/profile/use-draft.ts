import { reactive, watch } from 'vue'

/** A form over a stored record. A newer record replaces only the fields that haven't been changed since. */
export function useDraft<Fields extends object>(stored: () => Fields) {
  let unchanged = stored()
  const draft = reactive({ ...unchanged }) as Fields

  function takeStored(): void {
    const next = stored()
    for (const field in next) if (draft[field] === unchanged[field]) draft[field] = next[field]
    unchanged = next
  }
  watch(stored, takeStored)

  /** `send` must have stored its answer when it ends. What is typed while it runs stays. */
  async function save(send: (fields: Fields) => Promise<void>): Promise<void> {
    const sent = { ...draft }
    await send(sent)
    unchanged = sent
    takeStored()
  }

  return { draft, save }
}
