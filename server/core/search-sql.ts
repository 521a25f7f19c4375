/**
 * How a search becomes SQL. SQLite alone often takes a way that reads every document; each trick below, with an example of
 * the SQL without it and with it, keeps it from that.
 */
import type { Value } from './background-sql'

type Scalar = string | number | boolean | null
type Range<V> = { readonly gt?: V; readonly gte?: V; readonly lt?: V; readonly lte?: V }
type Match<V, S = Extract<V, Scalar>> =
  | ([S] extends [never] ? never : S | readonly S[] | Range<S>)
  // Null also finds what lacks the field.
  | (undefined extends V ? null : never)

export type Stored<T> = T & { readonly id: number }

/** Each named field equals its value, is one of a list, or lies in a range: `{ status: ['new', 'open'], id: { gt: 5 } }`. */
export type Where<T> = { readonly [K in keyof Stored<T>]?: Match<Stored<T>[K]> }

/** What a person has typed into a search. */
export interface Typed<T> {
  /** Only documents in which one of these fields holds its text, in capitals or not. */
  readonly containing?: { readonly [K in keyof Stored<T>]?: string }
  /** Besides these, whatever they hold. */
  readonly or?: readonly Where<T>[]
}

export interface Paging<T> extends Typed<T> {
  /** A field, with "-" in front for the largest first. By default the order in which documents came. */
  readonly order?: `${'' | '-'}${keyof Stored<T> & string}`
  readonly limit?: number
  readonly offset?: number
}

export interface Table {
  /** In quotes. */
  readonly name: string
  /** The fields of each index, by its name. */
  readonly indexes: ReadonlyMap<string, readonly string[]>
}

interface Condition {
  readonly sql: string
  readonly values: Value[]
}

/** The rows of one page. `readsIndex`: for a search that no index answers at once, see `completeIndex`. */
export function pageSql<T>(table: Table, where: Where<T>, paging: Paging<T>, { readsIndex = false } = {}): Condition {
  const { order = 'id', limit = -1, offset = 0, ...typed } = paging
  const direction = order.startsWith('-') ? 'DESC' : 'ASC'
  const field = order.replace(/^-/, '')
  const inItsOrder = typed.containing ? '' : orderedIndex(table, where, field)
  const complete = readsIndex ? completeIndex(table, where, paging) : ''
  const plus = !complete && typed.containing && hasShortList(where) ? '+' : ''
  const { sql, values } = conditionOf(where, typed)
  const column = field === 'id' ? '' : `${plus}${columnOf(field)} ${direction}, `
  const inOrder = `ORDER BY ${column}${plus}id ${direction}`
  const search = `FROM ${table.name}${inItsOrder || complete} ${sql} ${inOrder} LIMIT ? OFFSET ?`
  return {
    sql:
      complete && !inItsOrder
        ? `SELECT id, body FROM ${table.name} WHERE id IN (SELECT id ${search}) ${inOrder}`
        : `SELECT id, body ${search}`,
    values: [...values, limit, offset],
  }
}

/**
 * With few documents to search, sorting them is quicker than walking the index of the order, which `+column` stops.
 *
 *     WHERE author IN (?, ?) AND instr(name, ?) ORDER BY id      reads all documents from the first one on
 *     WHERE author IN (?, ?) AND instr(name, ?) ORDER BY +id     reads those of two authors
 */
function hasShortList(where: object): boolean {
  const lists = Object.values(where).filter(Array.isArray)
  return lists.length > 0 && !lists.some(isLong)
}

/**
 * An index that has just what is searched, in the order that is wanted. SQLite may prefer another, and then has to sort.
 *
 *     FROM orders WHERE status = ? ORDER BY paidAt                                          finds all, sorts them
 *     FROM orders INDEXED BY "orders_status_paidAt" WHERE status = ? ORDER BY paidAt        stops after a page
 */
function orderedIndex(table: Table, where: object, order: string): string {
  const searched = Object.entries(where)
  if (searched.some(([, match]) => typeof match === 'object' && match !== null)) return ''
  return indexOf(
    table,
    fields =>
      fields.length === searched.length + 1 &&
      fields.at(-1) === order &&
      searched.every(([field]) => fields.includes(field)),
  )
}

/**
 * An index that has all fields of a search is read in place of the documents, which are a hundred times as long.
 *
 *     SELECT id, body FROM users WHERE instr(name, ?)                                       reads every document
 *     SELECT id, body FROM users WHERE id IN (
 *       SELECT id FROM users INDEXED BY "users_name_phone" WHERE instr(name, ?))            reads those that it has found
 */
export function completeIndex<T>(
  table: Table,
  where: Where<T>,
  { order = 'id', containing, or = [] }: Paging<T>,
): string {
  if ('id' in where) return ''
  const needed = [order.replace(/^-/, ''), ...[where, containing ?? {}, ...or].flatMap(each => Object.keys(each))]
  return indexOf(table, fields => needed.every(field => field === 'id' || fields.includes(field)))
}

/** The same for a few fields of many documents. The search has to narrow it down. */
export function indexOver(table: Table, shown: readonly string[], where: object): string {
  const needed = [...shown, ...Object.keys(where)]
  const isNarrow = (first = '') => first in where || Object.keys(where).length === 0
  return indexOf(
    table,
    fields => isNarrow(fields[0]) && needed.every(field => field === 'id' || fields.includes(field)),
  )
}

function indexOf({ indexes }: Table, isGood: (fields: readonly string[]) => boolean): string {
  const [name] = [...indexes].find(([, fields]) => isGood(fields)) ?? []
  return name ? ` INDEXED BY "${name}"` : ''
}

/** "WHERE …", or nothing when every document matches. */
export function conditionOf<T>(where: Where<T>, { containing, or = [] }: Typed<T> = {}): Condition {
  const holding = (Object.entries(containing ?? {}) as [string, string][]).map(([field, text]) => ({
    sql: `instr(lower(${columnOf(field)}), ?)`,
    values: [text.toLowerCase()],
  }))
  const found = joined([...holding, ...or.map(each => matchOf(each, true))], 'OR')
  const { sql, values } = joined([matchOf(where, Boolean(containing)), found], 'AND')
  return { sql: sql && `WHERE ${sql}`, values }
}

function joined(conditions: readonly Condition[], word: 'AND' | 'OR'): Condition {
  const some = conditions.filter(({ sql }) => sql)
  const sql = some.map(each => (some.length > 1 ? `(${each.sql})` : each.sql)).join(` ${word} `)
  return { sql, values: some.flatMap(({ values }) => values) }
}

const operators = { gt: '>', gte: '>=', lt: '<', lte: '<=' } as const

function matchOf(where: object, readsAll: boolean): Condition {
  const conditions: string[] = []
  const values: Value[] = []
  const compare = (condition: string, value: unknown) => {
    conditions.push(condition)
    values.push(valueOf(value))
  }
  for (const [field, match] of Object.entries(where)) {
    // Left out silently, a value that is missing by mistake would match everybody's documents.
    if (match === undefined) throw new Error(`No value to search "${field}" for`)
    const column = columnOf(field)
    if (match === null) conditions.push(`${column} IS NULL`)
    else if (Array.isArray(match)) {
      const list = listOf(column, match, readsAll)
      conditions.push(list.sql)
      values.push(...list.values)
    } else if (typeof match !== 'object') compare(`${column} = ?`, match)
    else {
      for (const [name, value] of Object.entries(match)) {
        compare(`${column} ${operators[name as keyof typeof operators]} ?`, value)
      }
    }
  }
  return { sql: conditions.join(' AND '), values }
}

const MOST_LISTED = 64
const isLong = (list: readonly unknown[]) => list.length > 1000

/**
 * SQLite takes an index for a short list when it sees how many values there are. They are filled up to the next power of
 * two, so that few statements do for all lengths.
 *
 *     status IN (SELECT value FROM json_each(?))     could be any number: reads all documents
 *     status IN (?, ?, ?, ?)                         looks for each of four in the index
 *
 * From a thousand values on, a search that reads everything anyway is quicker when it compares each document with the list:
 * `+column` keeps it from looking for each value.
 */
function listOf(column: string, list: readonly unknown[], readsAll: boolean): Condition {
  if (list.length > MOST_LISTED) {
    const compared = readsAll && isLong(list) ? `+${column}` : column
    return { sql: `${compared} IN (SELECT value FROM json_each(?))`, values: [JSON.stringify(list)] }
  }
  const length = Math.max(1, 2 ** Math.ceil(Math.log2(list.length)))
  const values = Array.from({ length }, (_, at) => valueOf(list[at] ?? list[0] ?? null))
  return { sql: `${column} IN (${values.map(() => '?').join(', ')})`, values }
}

/** SQLite knows no booleans. */
const valueOf = (value: unknown) => (typeof value === 'boolean' ? Number(value) : (value as Value))

export const namedColumns = (fields: readonly string[]) =>
  fields.map(field => `${columnOf(field)} AS "${field}"`).join(', ')

export function columnOf(field: string): string {
  return field === 'id' ? 'id' : `json_extract(body, '$.${plainName(field)}')`
}

/** Names stand in the SQL text itself, so nothing else may get into them. */
export function plainName(name: string): string {
  if (!/^[\w-]+$/.test(name)) throw new Error(`Not a name: ${name}`)
  return name
}
