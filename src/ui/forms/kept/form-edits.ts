/** What was edited in a form, beside what stood there before, so that only that goes over what others have saved since. */
import { isSameValue, layChangesOver } from '@/base/changes'
import { isRecord, toRecord } from '@/base/fields'

export interface FormEdits<Form extends object> {
  fields: Partial<Form>
  before: Partial<Form>
}

/** Null when nothing was edited. */
export function editsBetween<Form extends object>(before: Form, after: Form): FormEdits<Form> | null {
  const [old, present] = [toRecord(before), toRecord(after)]
  const names = Object.keys({ ...old, ...present }).filter(name => !isSameValue(old[name], present[name]))
  const edited = (form: typeof old) => Object.fromEntries(names.map(name => [name, form[name]])) as Partial<Form>
  return names.length > 0 ? { fields: edited(present), before: edited(old) } : null
}

/** Records in the form are merged field by field, and lists of things with an id thing by thing. */
export function withEdits<Form extends object>(form: Form, { fields, before }: FormEdits<Form>): Form {
  return layChangesOver(form, { ...form, ...before }, { ...form, ...fields })
}

/** Earlier versions of the app kept the fields alone. */
export function readFormEdits<Form extends object>(stored: unknown): FormEdits<Form> | null {
  if (!isRecord(stored)) return null
  const { fields, before } = stored
  const edits = isRecord(fields) && isRecord(before) ? { fields, before } : { fields: stored, before: {} }
  return edits as unknown as FormEdits<Form>
}
