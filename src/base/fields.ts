/**
 * Readers for records that nobody vouches for: server answers, old caches, what a person pasted.
 * Each takes anything, gives a plain value and never throws.
 *
 *     const item = toRecord(answer)
 *     const cover = firstPresent(item, 'cover_image', 'coverImage')
 *     const name = firstText(item, 'name', 'title')
 */
export type LooseRecord = Readonly<Record<string, unknown>>

/** An object that is no list. */
export function isRecord(value: unknown): value is Record<string, unknown> {
  return typeof value === 'object' && value !== null && !Array.isArray(value)
}

export function toRecord(value: unknown): LooseRecord {
  return isRecord(value) ? value : {}
}

export function toList<T>(value: readonly T[] | null | undefined): readonly T[]
export function toList(value: unknown): readonly unknown[]
export function toList(value: unknown): readonly unknown[] {
  return Array.isArray(value) ? value : []
}

/** Trimmed text; a number counts as its digits, everything else as "". */
export function toText(value: unknown): string {
  if (typeof value === 'string') return value.trim()
  return typeof value === 'number' && Number.isFinite(value) ? String(value) : ''
}

/** Like `toText`, but what a careless version left of an object that it stored as text counts as nothing. */
export function scalarTextOrEmpty(value: unknown): string {
  const text = toText(value)
  return text === '[object Object]' ? '' : text
}

/** The number, also one written as text; null for everything else, "" included. */
export function toNumber(value: unknown): number | null {
  const number = typeof value === 'string' && value.trim() ? Number(value) : value
  return typeof number === 'number' && Number.isFinite(number) ? number : null
}

/** For counts, times and ids: 0 for what is none, or less. */
export function atLeastZero(value: unknown): number {
  return Math.max(0, toNumber(value) ?? 0)
}

/** True, 1 and "1" are true, false, 0 and "0" are false, anything else says nothing: null. */
export function toFlag(value: unknown): boolean | null {
  if (value === true || value === 1 || value === '1') return true
  return value === false || value === 0 || value === '0' ? false : null
}

/** The first of these fields that is neither null nor missing. */
export function firstPresent(record: unknown, ...names: readonly string[]): unknown {
  const fields = toRecord(record)
  return names.map(name => fields[name]).find(value => value !== null && value !== undefined)
}

/** The first of these fields that holds text, trimmed. */
export function firstText(record: unknown, ...names: readonly string[]): string {
  const fields = toRecord(record)
  return names.map(name => toText(fields[name])).find(text => text !== '') ?? ''
}

/** Those of the fields that the record has, each as its reader gives it; what the record leaves out stays out. */
export function readGivenFields<T extends object>(
  record: LooseRecord,
  readers: { readonly [Name in keyof T]?: (value: unknown) => T[Name] },
): Partial<T> {
  const given = Object.entries<((value: unknown) => unknown) | undefined>(readers).filter(([name]) => name in record)
  return Object.fromEntries(given.map(([name, read]) => [name, read?.(record[name])])) as Partial<T>
}
