/** What has changed between two versions of a list, in a few words. */
import { toList } from '@/base/fields'
import { localText } from '@/locale/lookup'

export interface ChangeCounts {
  added: number
  changed: number
  removed: number
}

const MAX_LINES = 12

/** The same text for values that mean the same: nothing, null and "" do, and so do 0 and "0". */
export function toComparableText(value: unknown): string {
  return typeof value === 'object' && value !== null ? JSON.stringify(value) : String(value ?? '')
}

/** Counts lines that begin with "+", "~" or "-". */
export function countChangeLines(lines: readonly string[]): ChangeCounts {
  const count = (mark: string) => lines.filter(line => line.startsWith(mark)).length
  return { added: count('+'), changed: count('~'), removed: count('-') }
}

/** "+1 / 改2 / -1", in English "+1 / ~2 / -1"; "" for no change. */
export function formatChangeCounts({ added, changed, removed }: ChangeCounts): string {
  return [added && `+${added}`, changed && localText([`改${changed}`, `~${changed}`]), removed && `-${removed}`]
    .filter(Boolean)
    .join(' / ')
}

/**
 * Items with the same key are the same item; those without one don't count. Under the line of a changed one stands what has
 * changed in it.
 */
export function summarizeListDiff(
  before: unknown,
  after: unknown,
  keyOf: (item: unknown, index: number) => string,
  nameOf: (item: unknown) => string,
  changesOf: (before: unknown, after: unknown) => readonly string[] = () => [],
): { summary: string; detailLines: string[] } {
  const indexByKey = (list: unknown) => {
    const entries = toList(list).map((item, index) => [keyOf(item, index), item] as const)
    return new Map(entries.filter(([key]) => key))
  }
  const [old, fresh] = [indexByKey(before), indexByKey(after)]
  const lines: { line: string; changes?: readonly string[] }[] = []
  for (const [key, item] of fresh) {
    const former = old.get(key)
    if (!old.has(key)) lines.push({ line: `+ ${nameOf(item)}` })
    else if (toComparableText(item) !== toComparableText(former)) {
      lines.push({ line: `~ ${nameOf(item)}`, changes: changesOf(former, item) })
    }
  }
  for (const [key, item] of old) if (!fresh.has(key)) lines.push({ line: `- ${nameOf(item)}` })

  const counts = formatChangeCounts(countChangeLines(lines.map(({ line }) => line)))
  return {
    summary: writeSummary(toList(before).length, toList(after).length, counts),
    detailLines: lines
      .slice(0, MAX_LINES)
      .flatMap(({ line, changes = [] }) => [line, ...changes.map(change => `· ${change}`)]),
  }
}

function writeSummary(before: number, after: number, counts: string): string {
  if (counts) return localText([`${before} → ${after}（${counts}）`, `${before} → ${after} (${counts})`])
  if (before === after)
    return localText(after > 0 ? [`${after} 项（内容有改）`, `${after}, changed`] : ['有变化', 'Changed'])
  return `${before} → ${after} · ${after > before ? '+' : ''}${after - before}`
}
