import Database from 'better-sqlite3'
import { BackgroundSql, queryInBackground } from './background-sql'

/** A kind of document. Make it with `defineCollection`, open it with `db.collection(...)`. */
class CollectionSpec<T extends object> {
  declare readonly document: T
  constructor(
    readonly name: string,
    readonly indexes: readonly Index<T>[],
  ) {}
}

/** One field, or several that are searched together; the last one may also order what is found. */
type Index<T> = (keyof T & string) | readonly (keyof T & string)[]

/** A record that the server keeps one of. Make it with `defineSetting`, use it with `db.read` and `db.write`. */
export interface SettingSpec<T extends object> {
  readonly name: string
  readonly initial: T
}

/** `indexes`: the fields by which long lists are searched or ordered. Every other field works too, only slower. */
export function defineCollection<T extends object>(name: string, indexes: readonly Index<T>[] = []): CollectionSpec<T> {
  return new CollectionSpec<T>(name, indexes)
}

export function defineSetting<T extends object>(name: string, initial: T): SettingSpec<T> {
  return { name, initial }
}

export type Stored<T> = T & { readonly id: number }

type Scalar = string | number | boolean | null
type Range<V> = { readonly gt?: V; readonly gte?: V; readonly lt?: V; readonly lte?: V }
type Match<V, S = Extract<V, Scalar>> =
  | ([S] extends [never] ? never : S | readonly S[] | Range<S>)
  // Null also finds what lacks the field.
  | (undefined extends V ? null : never)

/** Each named field equals its value, is one of a list, or lies in a range: `{ status: ['new', 'open'], id: { gt: 5 } }`. */
export type Where<T> = { readonly [K in keyof Stored<T>]?: Match<Stored<T>[K]> }

/** What a person has typed into a search. */
interface Typed<T> {
  /** Only documents in which one of these fields holds its text, in capitals or not. */
  readonly containing?: { readonly [K in keyof Stored<T>]?: string }
  /** Besides these, whatever they hold. */
  readonly or?: readonly Where<T>[]
}

interface Paging<T> extends Typed<T> {
  /** A field, with "-" in front for the largest first. By default the order in which documents came. */
  readonly order?: `${'' | '-'}${keyof Stored<T> & string}`
  readonly limit?: number
  readonly offset?: number
}

/** SQLite knows no booleans. */
type Picked<T, K extends keyof T> = { readonly [F in K]: T[F] extends boolean ? 0 | 1 : T[F] }

/** Most documents have none, and this is quicker than a search for each of many. */
const HOLDS_UUID = "body GLOB '*-4[0-9a-f][0-9a-f][0-9a-f]-[89ab]*'"

export class DataInUse extends Error {}

/** Documents in one SQLite file. Everything is synchronous, so nothing comes between a read and the write after it. */
export class Documents {
  private readonly database: Database.Database
  private readonly collections = new Map<string, Collection<object>>()
  private readonly kept = new Map<(db: Documents) => unknown, { readonly revision: number; readonly result: unknown }>()

  private readonly lock: Database.Database
  private readonly background: BackgroundSql

  /** Rejects a file that another server uses: each would write over what the other one has kept in mind. */
  constructor(readonly file: string) {
    this.lock = new Database(`${file}.lock`, { timeout: 0 })
    try {
      this.lock.exec('BEGIN EXCLUSIVE')
    } catch {
      throw new DataInUse(`Another server is using ${file}. Stop it first, or choose another folder by TARNWELL_DATA.`)
    }
    this.database = new Database(file)
    this.background = new BackgroundSql(file)
    this.database.pragma('journal_mode = WAL')
    this.database.pragma('synchronous = FULL')
    this.database.exec('CREATE TABLE IF NOT EXISTS settings (name TEXT PRIMARY KEY, body TEXT NOT NULL)')
  }

  collection<T extends object>(spec: CollectionSpec<T>): Collection<T> {
    const collection = this.collections.get(spec.name) ?? new Collection(this.database, this.background, spec)
    this.collections.set(spec.name, collection as Collection<object>)
    return collection as Collection<T>
  }

  /** The stored record; fields that it lacks have their initial value. */
  read<T extends object>({ name, initial }: SettingSpec<T>): T {
    const row = this.database.prepare<[string], { body: string }>('SELECT body FROM settings WHERE name = ?').get(name)
    return { ...structuredClone(initial), ...(row && (JSON.parse(row.body) as T)) }
  }

  write<T extends object>({ name }: SettingSpec<T>, value: T): void {
    this.database.prepare('INSERT OR REPLACE INTO settings VALUES (?, ?)').run(name, JSON.stringify(value))
  }

  /**
   * Which of these UUIDs stand in a setting, or in a document of another collection than `except`. It reads the whole
   * database, in a thread of its own.
   */
  async findMentioned(uuids: readonly string[], except: { readonly name: string }): Promise<Set<string>> {
    const tables = "SELECT name FROM sqlite_schema WHERE type = 'table' AND name NOT LIKE 'sqlite%'"
    const searches = this.database
      .prepare<[], string>(tables)
      .pluck()
      .all()
      .filter(name => name !== except.name)
      .map(name => `SELECT uuid FROM "${plainName(name)}" CROSS JOIN wanted WHERE ${HOLDS_UUID} AND instr(body, uuid)`)
    const found = await queryInBackground<{ uuid: string }>(
      this.file,
      `WITH wanted(uuid) AS MATERIALIZED (SELECT value FROM json_each(?)) ${searches.join(' UNION ')}`,
      JSON.stringify(uuids),
    )
    return new Set(found.map(({ uuid }) => uuid))
  }

  /** Tells SQLite how large each collection is. Without that it often takes the wrong index. */
  measure(): void {
    this.database.pragma('analysis_limit = 1000')
    this.database.exec('ANALYZE')
  }

  /** How SQLite finds what was searched since the start, for tests: "orders: SCAN orders". */
  searchPlans(): string[] {
    return [...this.collections].flatMap(([name, collection]) =>
      collection.searchPlans().map(({ sql, plan }) => `${name}: ${plan} (${sql})`),
    )
  }

  /**
   * What `make` gives, until one of the collections changes: for answers that many ask for. `make` has to be the same
   * function each time.
   */
  keepUntilChange<R>(specs: readonly { readonly name: string }[], make: (db: Documents) => R): R {
    const revision = specs.reduce((sum, spec) => sum + (this.collections.get(spec.name)?.revision ?? 0), 0)
    const known = this.kept.get(make)
    if (known?.revision === revision) return known.result as R
    const result = make(this)
    this.kept.set(make, { revision, result })
    return result
  }

  /** All of the work is kept, or nothing when it throws. It can't wait for anything. */
  transaction<R>(work: () => R): R {
    try {
      return this.database.transaction(work)()
    } catch (error) {
      for (const collection of this.collections.values()) collection.forgetDerived()
      throw error
    }
  }

  close(): void {
    void this.background.close()
    this.database.close()
    this.lock.close()
  }
}

interface Row {
  id: number
  body: string
}

export class Collection<T extends object> {
  /** Rises with every write, so that what was made of the documents can be kept until then. */
  revision = 0
  private readonly table: string
  private readonly statements = new Map<string, Database.Statement<unknown[], Row>>()
  private readonly derived = new Map<(document: Stored<T>) => unknown, Map<number, unknown>>()

  constructor(
    private readonly database: Database.Database,
    private readonly background: BackgroundSql,
    { name, indexes }: CollectionSpec<T>,
  ) {
    this.table = `"${plainName(name)}"`
    database.exec(`CREATE TABLE IF NOT EXISTS ${this.table} (id INTEGER PRIMARY KEY AUTOINCREMENT, body TEXT NOT NULL)`)
    const wanted = new Map(indexes.map(index => [plainName([name, index].flat(2).join('_')), [index].flat()]))
    const outdated = database
      .prepare<string, string>("SELECT name FROM sqlite_schema WHERE type = 'index' AND tbl_name = ?")
      .pluck()
      .all(name)
      .filter(each => !wanted.has(each))
    for (const each of outdated) database.exec(`DROP INDEX "${plainName(each)}"`)
    for (const [indexName, fields] of wanted) {
      database.exec(`CREATE INDEX IF NOT EXISTS "${indexName}" ON ${this.table} (${fields.map(columnOf).join(', ')})`)
    }
  }

  searchPlans(): { sql: string; plan: string }[] {
    const searches = [...this.statements.keys()].filter(sql => /^(SELECT|DELETE)/.test(sql))
    return searches.map(sql => {
      const values = Array.from({ length: sql.split('?').length - 1 }, () => null)
      const steps = this.database.prepare<unknown[], { detail: string }>(`EXPLAIN QUERY PLAN ${sql}`).all(...values)
      return { sql, plan: steps.map(({ detail }) => detail).join('; ') }
    })
  }

  get(id: number): Stored<T> | undefined {
    return this.first({ id } as Where<T>)
  }

  first(where: Where<T>, order?: Paging<T>['order']): Stored<T> | undefined {
    return this.find(where, { order, limit: 1 })[0]
  }

  find(where: Where<T> = {}, paging: Paging<T> = {}): Stored<T>[] {
    const { sql, values } = this.searchFor(where, paging)
    return this.prepare(sql)
      .all(...values)
      .map(row => this.read(row))
  }

  /** The same for searches that no index answers: nobody else waits for them. */
  async findInBackground(where: Where<T>, paging: Paging<T>): Promise<Stored<T>[]> {
    const { sql, values } = this.searchFor(where, paging)
    return (await this.background.query<Row>(sql, values)).map(row => this.read(row))
  }

  async *eachInBackground(where: Where<T>, options: Omit<Paging<T>, 'limit' | 'offset'>): AsyncGenerator<Stored<T>> {
    for (const { limit, offset } of growingParts()) {
      const part = await this.findInBackground(where, { ...options, limit, offset })
      yield* part
      if (part.length < limit) return
    }
  }

  async findIdsInBackground(where: Where<T>, typed: Typed<T> = {}): Promise<number[]> {
    const { sql, values } = conditionOf(where, typed)
    return (await this.background.query<Row>(`SELECT id FROM ${this.table} ${sql}`, values)).map(({ id }) => id)
  }

  async countInBackground(where: Where<T>, typed: Typed<T> = {}): Promise<number> {
    const { sql, values } = conditionOf(where, typed)
    return (await this.background.query<Row>(`SELECT count(*) AS id FROM ${this.table} ${sql}`, values))[0]!.id
  }

  private searchFor(where: Where<T>, { order = 'id', limit = -1, offset = 0, ...typed }: Paging<T>) {
    const direction = order.startsWith('-') ? 'DESC' : 'ASC'
    // A plus keeps SQLite from reading all in this order, when the text is searched in a few documents only.
    const lists = Object.values(where).filter(Array.isArray)
    const isNarrow = typed.containing && lists.length > 0 && !lists.some(isLong)
    const column = (isNarrow ? '+' : '') + columnOf(order.replace(/^-/, ''))
    const { sql, values } = conditionOf(where, typed)
    const ordered = /^\+?id$/.test(column) ? `${column} ${direction}` : `${column} ${direction}, id ${direction}`
    return {
      sql: `SELECT id, body FROM ${this.table} ${sql} ORDER BY ${ordered} LIMIT ? OFFSET ?`,
      values: [...values, limit, offset],
    }
  }

  private read({ id, body }: Row): Stored<T> {
    return { ...(JSON.parse(body) as T), id }
  }

  /** Without reading the documents. */
  findIds(where: Where<T> = {}): number[] {
    const { sql, values } = conditionOf(where)
    return this.prepare(`SELECT id FROM ${this.table} ${sql} ORDER BY id`)
      .all(...values)
      .map(({ id }) => id)
  }

  /** Like `find`, one after the other, for whoever stops when they have enough. */
  *each(where: Where<T>, options: Omit<Paging<T>, 'limit' | 'offset'> = {}): Generator<Stored<T>> {
    for (const { limit, offset } of growingParts()) {
      const part = this.find(where, { ...options, limit, offset })
      yield* part
      if (part.length < limit) return
    }
  }

  count(where: Where<T> = {}): number {
    const { sql, values } = conditionOf(where)
    return this.prepare(`SELECT count(*) AS id FROM ${this.table} ${sql}`).get(...values)!.id
  }

  /** These fields of every match. With an index over all of them no document is read. */
  pick<K extends keyof Stored<T> & string>(fields: readonly K[], where: Where<T> = {}): Picked<Stored<T>, K>[] {
    const { sql, values } = conditionOf(where)
    return this.prepare(`SELECT ${namedColumns(fields)} FROM ${this.table} ${sql}`).all(...values) as unknown as Picked<
      Stored<T>,
      K
    >[]
  }

  /** How many matches have the same values in these fields. An index that begins with the searched ones makes it quick. */
  countBy<K extends keyof Stored<T> & string>(fields: readonly K[], where: Where<T> = {}) {
    const { sql, values } = conditionOf(where)
    return this.prepare(
      `SELECT ${namedColumns(fields)}, count(*) AS count FROM ${this.table} ${sql} GROUP BY ${fields.map(columnOf).join(', ')}`,
    ).all(...values) as unknown as (Picked<Stored<T>, K> & { readonly count: number })[]
  }

  sum(field: keyof T & string, where: Where<T>): number {
    const { sql, values } = conditionOf(where)
    return this.prepare(`SELECT total(${columnOf(field)}) AS id FROM ${this.table} ${sql}`).get(...values)!.id
  }

  /** Gives the document its id, unless it brings one that is still free. */
  insert(document: T & { readonly id?: number }): Stored<T> {
    this.revision++
    const { lastInsertRowid } = this.prepare(`INSERT INTO ${this.table} (id, body) VALUES (?, ?)`).run(
      document.id ?? null,
      bodyOf(document),
    )
    return { ...document, id: Number(lastInsertRowid) }
  }

  /** `change` alters the document that it is handed. Undefined when there is none with this id. */
  update(id: number, change: (document: Stored<T>) => void): Stored<T> | undefined {
    const document = this.get(id)
    if (!document) return undefined
    change(document)
    this.revision++
    for (const results of this.derived.values()) results.delete(id)
    this.prepare(`UPDATE ${this.table} SET body = ? WHERE id = ?`).run(bodyOf(document), id)
    return document
  }

  /** Sets these fields of the document with this id, and makes it when there is none. */
  merge(id: number, fields: T): void {
    if (!this.update(id, document => Object.assign(document, fields))) this.insert({ ...fields, id })
  }

  /** Deletes every match; `{}` empties the collection. Tells how many there were. */
  delete(where: Where<T>): number {
    const { sql, values } = conditionOf(where)
    this.forgetDerived()
    return this.prepare(`DELETE FROM ${this.table} ${sql}`).run(...values).changes
  }

  /**
   * What `make` gives for a document, kept until that changes: for lists that need a little of many large documents.
   * `make` has to be the same function each time.
   */
  derive<R>(id: number, make: (document: Stored<T>) => R): R | undefined {
    const results = this.derived.get(make) ?? new Map<number, unknown>()
    this.derived.set(make, results)
    if (!results.has(id)) {
      const document = this.get(id)
      if (!document) return undefined
      results.set(id, make(document))
    }
    return results.get(id) as R
  }

  forgetDerived(): void {
    this.revision++
    this.derived.clear()
  }

  private prepare(sql: string): Database.Statement<unknown[], Row> {
    const statement = this.statements.get(sql) ?? this.database.prepare<unknown[], Row>(sql)
    this.statements.set(sql, statement)
    return statement
  }
}

function* growingParts() {
  for (let offset = 0, limit = 50; ; offset += limit, limit = 2 * offset) yield { limit, offset }
}

function bodyOf(document: object): string {
  return JSON.stringify({ ...document, id: undefined })
}

const operators = { gt: '>', gte: '>=', lt: '<', lte: '<=' } as const

interface Condition {
  readonly sql: string
  readonly values: (string | number)[]
}

function conditionOf<T>(where: Where<T>, { containing, or = [] }: Typed<T> = {}): Condition {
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

/** From so many values on, comparing each document with the list is quicker than looking for each value. */
const isLong = (list: readonly unknown[]) => list.length > 1000

function matchOf(where: object, readsAll: boolean): Condition {
  const conditions: string[] = []
  const values: (string | number)[] = []
  const compare = (condition: string, value: unknown) => {
    conditions.push(condition)
    values.push(typeof value === 'boolean' ? Number(value) : (value as string | number))
  }
  for (const [field, match] of Object.entries(where)) {
    // Left out silently, a value that is missing by mistake would match everybody's documents.
    if (match === undefined) throw new Error(`No value to search "${field}" for`)
    const column = columnOf(field)
    if (match === null) conditions.push(`${column} IS NULL`)
    else if (Array.isArray(match)) {
      // The same plus, here for an index.
      const compared = readsAll && isLong(match) ? `+${column}` : column
      compare(`${compared} IN (SELECT value FROM json_each(?))`, JSON.stringify(match))
    } else if (typeof match !== 'object') compare(`${column} = ?`, match)
    else {
      for (const [name, value] of Object.entries(match)) {
        compare(`${column} ${operators[name as keyof typeof operators]} ?`, value)
      }
    }
  }
  return { sql: conditions.join(' AND '), values }
}

const namedColumns = (fields: readonly string[]) => fields.map(field => `${columnOf(field)} AS "${field}"`).join(', ')

function columnOf(field: string): string {
  return field === 'id' ? 'id' : `json_extract(body, '$.${plainName(field)}')`
}

/** Names stand in the SQL text itself, so nothing else may get into them. */
function plainName(name: string): string {
  if (!/^[\w-]+$/.test(name)) throw new Error(`Not a name: ${name}`)
  return name
}
