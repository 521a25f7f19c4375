/**
 * Reads what a request brings, and refuses with 400 what does not fit. Fields that are not named are ignored.
 *
 *     const { content, asAgent, replyToId } = readInput(request.body, {
 *       content: text({ min: 1, max: 2000 }),
 *       asAgent: flag(),
 *       replyToId: optional(wholeNumber()),
 *     })
 *
 * Queries and form fields are read the same way: numbers and flags may come as text.
 */
import type { Sent } from '@/base/calls'
import { isRecord, toFlag, toNumber, toRecord } from '@/base/fields'
import { ApiProblem } from './problem'
import { jsonBytes } from './storage-bounds'

/** Gives the value that it reads, or undefined for one that does not fit. */
type Reader<T> = (value: unknown) => T | undefined

type Readers = Readonly<Record<string, Reader<unknown>>>
type Read<R extends Readers> = { [K in keyof R]: R[K] extends Reader<infer T> ? T : never }

/** Of what a call sends only fields that it names may be read, each as what it is. */
type Fitting<Input, R> =
  Input extends Sent<infer Fields>
    ? { [K in keyof R]: K extends keyof Fields ? Reader<AsRead<NonNullable<Fields[K]>> | null> : never }
    : unknown

/** Queries and forms write flags as 1 and 0, and numbers as texts. Records may be read as a whole, by `record()`. */
type AsRead<Value> = Value extends readonly (infer Item)[]
  ? readonly AsRead<Item>[]
  : Value extends 0 | 1 | '0' | '1'
    ? boolean
    : Value extends `${number}`
      ? number
      : Value extends object
        ? Value | Record<string, unknown>
        : Value

export function readInput<Input, R extends Readers & Fitting<Input, R>>(input: Input, readers: R): Read<R> {
  const values = toRecord(input)
  const result: Record<string, unknown> = {}
  for (const [name, read] of Object.entries(readers)) {
    const value = read(values[name])
    if (value === undefined) {
      const texts = [`内容有误：${name}`, `This is missing or not right: ${name}`] as const
      throw new ApiProblem(400, 'INVALID_INPUT', texts, { field: name })
    }
    result[name] = value
  }
  return result as Read<R>
}

/** For one of many, which must not hold up the others: gives the refusal in place of throwing it. */
export function problemOr<T>(read: () => T): T | ApiProblem {
  try {
    return read()
  } catch (problem) {
    if (problem instanceof ApiProblem) return problem
    throw problem
  }
}

/** For a change of some fields: what the request leaves out is missing in the result too. */
export function readChanges<Input, R extends Readers & Fitting<Input, R>>(input: Input, readers: R): Partial<Read<R>> {
  const present = Object.entries(readers).filter(([name]) => toRecord(input)[name] !== undefined)
  return readInput<unknown, Readers>(input, Object.fromEntries(present)) as Partial<Read<R>>
}

interface Limits {
  readonly min?: number
  readonly max?: number
}

/** Trimmed, unless `trim` is false: a password counts every character. */
export function text({ min = 0, max = 500, trim = true }: Limits & { readonly trim?: boolean } = {}): Reader<string> {
  return value => {
    if (typeof value !== 'string' && typeof value !== 'number') return undefined
    const read = trim ? String(value).trim() : String(value)
    return read.length >= min && read.length <= max ? read : undefined
  }
}

export function number({ min = -Infinity, max = Infinity }: Limits = {}): Reader<number> {
  return value => {
    const read = toNumber(value)
    return read !== null && read >= min && read <= max ? read : undefined
  }
}

/** An id, a count, a time in ms. */
export function wholeNumber({ min = 0, max = Number.MAX_SAFE_INTEGER }: Limits = {}): Reader<number> {
  const read = number({ min, max })
  return value => {
    const found = read(value)
    return Number.isInteger(found) ? found : undefined
  }
}

export function flag(): Reader<boolean> {
  return value => toFlag(value) ?? undefined
}

export function oneOf<const T extends string>(values: readonly T[]): Reader<T> {
  return value => values.find(each => each === value)
}

export function matching(pattern: RegExp): Reader<string> {
  return value => (typeof value === 'string' && pattern.test(value) ? value : undefined)
}

export function list<T>(item: Reader<T>, { min = 0, max = 200 }: Limits = {}): Reader<T[]> {
  return value => {
    if (!Array.isArray(value) || value.length < min || value.length > max) return undefined
    const items = value.map(item)
    return items.includes(undefined) ? undefined : (items as T[])
  }
}

/** A record whose fields are the app's own business: a draft, a form. It is kept as it came. */
export function record({ maxBytes }: { readonly maxBytes?: number } = {}): Reader<Record<string, unknown>> {
  return value => (isRecord(value) && (!maxBytes || jsonBytes(value) <= maxBytes) ? value : undefined)
}

/** Null where the request leaves it out or empty. */
export function optional<T>(reader: Reader<T>): Reader<T | null> {
  return value => {
    if (value === undefined || value === null) return null
    const read = reader(value)
    return read === undefined && value === '' ? null : read
  }
}
