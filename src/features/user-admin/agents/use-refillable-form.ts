import { ref, type Ref } from 'vue'

const copyOf = <T>(value: T): T => JSON.parse(JSON.stringify(value))

/** A form that knows what it was last filled with, so that a load can pass over the fields that were edited since. */
export function useRefillableForm<Form extends object>(initial: Form) {
  const form = ref(copyOf(initial)) as Ref<Form>
  let filledWith = initial

  function fill(fresh: Form, keepsEdits = false): void {
    const edits = Object.entries(form.value).filter(
      ([name, value]) => keepsEdits && JSON.stringify(value) !== JSON.stringify(filledWith[name as keyof Form]),
    )
    filledWith = copyOf(fresh)
    form.value = { ...copyOf(fresh), ...Object.fromEntries(edits) }
  }

  return { form, fill }
}
