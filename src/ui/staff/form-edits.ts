/** What was edited in a form: only those fields, so that what others have saved meanwhile stays. */
import { toRecord } from '@/base/fields'

/** Compared as they would be stored. */
function changedFields(before: unknown, after: unknown): Record<string, unknown> {
  const old = toRecord(before)
  const isChanged = ([name, value]: [string, unknown]) => JSON.stringify(value) !== JSON.stringify(old[name])
  return Object.fromEntries(Object.entries(toRecord(after)).filter(isChanged))
}

/** `part` names a record inside the form of which, again, only the edited fields count. */
export function editsBetween<Form extends object>(before: Form, after: Form, part = ''): Partial<Form> {
  const edits = changedFields(before, after)
  if (part in edits) edits[part] = changedFields(toRecord(before)[part], edits[part])
  return edits as Partial<Form>
}

export function withEdits<Fields extends object>(fields: Fields, edits: Partial<Fields>, part = ''): Fields {
  const edited = { ...fields, ...edits }
  if (!(part in edits)) return edited
  return { ...edited, [part]: { ...toRecord(toRecord(fields)[part]), ...toRecord(toRecord(edits)[part]) } }
}
