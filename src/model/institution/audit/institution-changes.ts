/** What a submission changes in the content of an institution, and what its sender says about it. */
import { firstText, isRecord, toList, toNumber, toRecord, toText } from '@/base/fields'
import { inChinese, localText } from '@/locale/lookup'
import {
  INSTITUTION_CHANGE_MODULES,
  INSTITUTION_FIELD_DIFF_TABLE,
  type DiffThumb,
  type InstitutionChangeModule,
  type InstitutionDiffField,
} from '../institution-fields'
import {
  countChangeLines,
  formatChangeCounts,
  summarizeListDiff,
  toComparableText,
  type ChangeCounts,
} from './list-diff'

export { INSTITUTION_CHANGE_MODULES, INSTITUTION_FIELD_DIFF_TABLE, summarizeListDiff, type DiffThumb }

export interface InstitutionFieldChange extends Pick<InstitutionDiffField, 'key' | 'label' | 'module' | 'kind'> {
  moduleLabel: string
  /** In words, "—" for nothing. */
  before: string
  after: string
  /** The whole text of a text field. */
  beforeFull?: string
  afterFull?: string
  beforeThumbs?: DiffThumb[]
  afterThumbs?: DiffThumb[]
  /** "+ Cara", "~ Ben", "- Ann": items that were added, changed, removed. "· 口号：— → Hi" tells what has changed in Ben. */
  detailLines?: string[]
}

export interface InstitutionChangeGroup extends ChangeCounts {
  key: InstitutionChangeModule
  label: string
  items: InstitutionFieldChange[]
  fieldCount: number
  /** "+1 / 改2" */
  deltaText: string
}

type Content = Readonly<Record<string, unknown>>

export function computeInstitutionFieldChanges(published: unknown, pending: unknown): InstitutionFieldChange[] {
  if (!isRecord(published) || !isRecord(pending)) return []
  return INSTITUTION_FIELD_DIFF_TABLE.flatMap(field => {
    if (toComparableText(comparedOf(field, published)) === toComparableText(comparedOf(field, pending))) return []
    const change = describeChange(field, published, pending)
    const readsTheSame = change.before.trim() === change.after.trim() && field.kind === 'text' && !field.isSummary
    return readsTheSame ? [] : change
  })
}

const comparedOf = ({ compare, key }: InstitutionDiffField, content: Content) =>
  compare ? compare(content) : content[key]

function describeChange(field: InstitutionDiffField, published: Content, pending: Content): InstitutionFieldChange {
  const { key, label, module, kind, format = toComparableText, items, thumbs } = field
  const [before, after] = [published[key], pending[key]]
  const itemChanges = items && diffItems(items, comparedOf(field, published), comparedOf(field, pending))
  return {
    key,
    label,
    module,
    moduleLabel: INSTITUTION_CHANGE_MODULES.find(entry => entry.key === module)!.label,
    kind,
    before: format(before, published) || '—',
    after: itemChanges?.summary ?? (format(after, pending) || '—'),
    ...(kind === 'text' && { beforeFull: toComparableText(before), afterFull: toComparableText(after) }),
    ...(thumbs && { beforeThumbs: thumbs(before), afterThumbs: thumbs(after) }),
    ...(itemChanges && { detailLines: itemChanges.detailLines }),
  }
}

function diffItems(items: NonNullable<InstitutionDiffField['items']>, before: unknown, after: unknown) {
  const { of = toList, ids, names, unnamed, changes } = items
  const keyOf = (item: unknown, index: number) => {
    const id = firstText(item, ...ids)
    const name = firstText(item, ...names)
    return id ? `id:${id}` : name ? `name:${name}` : `place:${index}`
  }
  const nameOf = (item: unknown) => firstText(item, ...names) || localText(unnamed)
  return summarizeListDiff(of(before), of(after), keyOf, nameOf, (former, item) => {
    const found = changes(former, item)
    return found.length > 0 ? found : [localText(['其他内容', 'Other content'])]
  })
}

export function groupInstitutionChangesByModule(changes: readonly InstitutionFieldChange[]): InstitutionChangeGroup[] {
  return INSTITUTION_CHANGE_MODULES.flatMap(({ key, label }) => {
    const items = changes.filter(change => change.module === key)
    if (items.length === 0) return []
    const lines = countChangeLines(items.flatMap(({ detailLines }) => detailLines ?? []))
    const withoutLines = items.filter(({ detailLines }) => !detailLines?.length).length
    const counts = { ...lines, changed: lines.changed + withoutLines }
    return { key, label, items, ...counts, fieldCount: items.length, deltaText: formatChangeCounts(counts) }
  })
}

/** "师资教材 +1 / 改1；详情文案 改2"; "" when nothing has changed. It is stored, and reviewers read Chinese. */
export function summarizeInstitutionChangeText(published: unknown, pending: unknown): string {
  return inChinese(() => {
    const groups = groupInstitutionChangesByModule(computeInstitutionFieldChanges(published, pending))
    return groups.map(({ label, deltaText }) => `${label} ${deltaText}`).join('；')
  })
}

// --- notes -----------------------------------------------------------------------------------------------------------

/** What a submitter tells the reviewers. */
interface SubmitNote {
  note: string
  /** ISO 8601 text, in older notes milliseconds. */
  at: string | number | null
  /** The user id of who wrote it. */
  by: number | null
}

/** `_auditSubmit` of a content. */
interface AuditSubmitNote extends SubmitNote {
  /** The oldest first, this one last; no more than 20. */
  history: SubmitNote[]
}

const MAX_HISTORY = 20

/** What a submission says that names no change. They are stored. */
export const NOTE_OF_FIRST_SUBMISSION = '提交审核'
export const NOTE_OF_UPDATE = '提交更新'

function readNote(stored: unknown): SubmitNote {
  const { note, at, by } = toRecord(stored)
  return { note: toText(note), at: typeof at === 'number' ? at : toText(at) || null, by: toNumber(by) || null }
}

export function readAuditSubmitNote(content: unknown): AuditSubmitNote {
  const stored = toRecord(toRecord(content)._auditSubmit)
  const history = toList(stored.history)
    .map(readNote)
    .filter(({ note }) => note)
  return { ...readNote(stored), history }
}

/** A copy of the content with this note, or without any. `prevContent` is the one whose notes it continues. */
export function attachAuditSubmitNote<T extends object>(
  content: T | null | undefined,
  { note, by, prevContent }: { note?: unknown; by?: unknown; prevContent?: unknown },
  now = new Date(),
): T & { _auditSubmit?: AuditSubmitNote } {
  const { _auditSubmit, ...copy } = toRecord(content)
  const fresh = readNote({ note, by, at: now.toISOString() })
  if (!fresh.note) return copy as T

  const { history, ...previous } = readAuditSubmitNote(prevContent ?? content)
  const last = history.at(-1)
  const isLast = last?.note === previous.note && last.at === previous.at
  const notes = [...history, ...(previous.note && !isLast ? [previous] : []), fresh]
  return { ...(copy as T), _auditSubmit: { ...fresh, history: notes.slice(-MAX_HISTORY) } }
}

/** The newest first. Takes a content, or its note alone. */
export function buildAuditSubmitTimeline(value: unknown): SubmitNote[] {
  const isNote = isRecord(value) && 'note' in value
  const { history, ...current } = readAuditSubmitNote(isNote ? { _auditSubmit: value } : value)
  if (history.length > 0) return history.reverse()
  return current.note ? [current] : []
}
