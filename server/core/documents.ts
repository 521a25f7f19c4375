import Database from 'better-sqlite3'
import { BackgroundSql, queryInBackground, type Value } from './background-sql'
import { Reads } from './reads'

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

/** Of what one function makes. */
const MOST_KEPT = 300

/** Most documents have none, and this is quicker than a search for each of many. */
const HOLDS_UUID = "body GLOB '*-4[0-9a-f][0-9a-f][0-9a-f]-[89ab]*'"

const BUSY_MS = 5000

export class DataInUse extends Error {}

/** Documents in one SQLite file. Everything is synchronous, so nothing comes between a read and the write after it. */
export class Documents {
  private readonly database: Database.Database
  private readonly collections = new Map<string, Collection<object>>()
  private readonly kept = new Map<unknown, { readonly revision: string; readonly results: Map<string, unknown> }>()

  private readonly lock: Database.Database
  private readonly background: BackgroundSql
  private readonly reads: Reads
  private readonly readSetting: Database.Statement<[string], { body: string }>

  /** Rejects a file that another server uses: each would write over what the other one has kept in mind. */
  constructor(readonly file: string) {
    this.lock = new Database(`${file}.lock`, { timeout: 0 })
    try {
      this.lock.exec('BEGIN EXCLUSIVE')
    } catch (error) {
      if ((error as { code?: string }).code !== 'SQLITE_BUSY') throw error
      throw new DataInUse(`Another server is using ${file}. Stop it first, or choose another folder by TARNWELL_DATA.`)
    }
    this.database = new Database(file)
    this.background = new BackgroundSql(file)
    this.database.pragma('journal_mode = WAL')
    this.database.pragma('synchronous = FULL')
    // What was deleted is written over, so that nobody reads it out of the file.
    this.database.pragma('secure_delete = ON')
    this.database.exec('CREATE TABLE IF NOT EXISTS settings (name TEXT PRIMARY KEY, body TEXT NOT NULL)')
    this.reads = new Reads(this.database)
    this.readSetting = this.database.prepare('SELECT body FROM settings WHERE name = ?')
  }

  collection<T extends object>(spec: CollectionSpec<T>): Collection<T> {
    const known = this.collections.get(spec.name)
    if (known) return known as unknown as Collection<T>
    this.reads.end()
    const collection = new Collection(this.database, this.reads, this.background, spec)
    this.collections.set(spec.name, collection as unknown as Collection<object>)
    return collection
  }

  /** The stored record; fields that it lacks have their initial value. */
  read<T extends object>({ name, initial }: SettingSpec<T>): T {
    this.reads.begin()
    const row = this.readSetting.get(name)
    return { ...structuredClone(initial), ...(row && (JSON.parse(row.body) as T)) }
  }

  write<T extends object>({ name }: SettingSpec<T>, value: T): void {
    this.reads.end()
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

  /** Until then, what was deleted can still be read there. A query that is under way puts it off. */
  emptyLog(): void {
    this.reads.end()
    this.database.pragma('busy_timeout = 0')
    this.database.pragma('wal_checkpoint(TRUNCATE)')
    this.database.pragma(`busy_timeout = ${BUSY_MS}`)
  }

  /** Tells SQLite how large each collection is. Without that it often takes the wrong index. */
  measure(): void {
    this.reads.end()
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
   * What `make` gives for this input, until one of its parts changes: for answers that many ask for. `make` has to be the
   * same function each time, and must not read anything else. A part is a collection, or gives a number that is another
   * one after each change that counts.
   */
  keepUntilChange<R, Input extends readonly (string | number | boolean | null)[]>(
    parts: readonly ({ readonly name: string } | ((db: Documents) => number))[],
    make: (db: Documents, ...input: Input) => R,
    ...input: Input
  ): R {
    const revision = parts
      .map(part => (typeof part === 'function' ? part(this) : this.collections.get(part.name)?.revision))
      .join()
    const known = this.kept.get(make)
    const results = known?.revision === revision ? known.results : new Map<string, unknown>()
    if (results !== known?.results) this.kept.set(make, { revision, results })
    const key = JSON.stringify(input)
    if (!results.has(key)) {
      const [oldest] = results.size < MOST_KEPT ? [] : results.keys()
      if (oldest !== undefined) results.delete(oldest)
      results.set(key, make(this, ...input))
    }
    return results.get(key) as R
  }

  /** All of the work is kept, or nothing when it throws. It can't wait for anything. */
  transaction<R>(work: () => R): R {
    const revisions = new Map([...this.collections.values()].map(collection => [collection, collection.revision]))
    this.reads.end()
    try {
      return this.database.transaction(work)()
    } catch (error) {
      for (const collection of this.collections.values()) {
        if (collection.revision !== revisions.get(collection)) collection.forgetDerived()
      }
      throw error
    }
  }

  close(): void {
    void this.background.close()
    this.reads.end()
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
  /** By their names. */
  private readonly indexes: ReadonlyMap<string, readonly string[]>

  constructor(
    private readonly database: Database.Database,
    private readonly reads: Reads,
    private readonly background: BackgroundSql,
    { name, indexes }: CollectionSpec<T>,
  ) {
    this.table = `"${plainName(name)}"`
    database.exec(`CREATE TABLE IF NOT EXISTS ${this.table} (id INTEGER PRIMARY KEY AUTOINCREMENT, body TEXT NOT NULL)`)
    const wanted = new Map(indexes.map(index => [plainName([name, index].flat(2).join('_')), [index].flat()]))
    this.indexes = wanted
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
    const row = this.prepare(`SELECT id, body FROM ${this.table} WHERE id = ?`).get(id)
    return row && this.read(row)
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
    const { sql, values } = this.searchFor(where, paging, this.completeIndex(where, paging))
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
    const from = this.table + this.completeIndex(where, typed)
    return (await this.background.query<Row>(`SELECT id FROM ${from} ${sql}`, values)).map(({ id }) => id)
  }

  /** Also tells how many there are on all pages. */
  async findPageInBackground(
    where: Where<T>,
    { limit, offset = 0, ...options }: Paging<T> & { readonly limit: number },
  ) {
    const found = await this.findInBackground(where, { limit, offset, ...options })
    const isLast = found.length < limit && (found.length > 0 || offset === 0)
    if (isLast) return { found, count: offset + found.length }
    const { sql, values } = conditionOf(where, options)
    const from = this.table + this.completeIndex(where, options)
    const [row] = await this.background.query<Row>(`SELECT count(*) AS id FROM ${from} ${sql}`, values)
    return { found, count: row!.id }
  }

  private searchFor(where: Where<T>, paging: Paging<T>, completeIndex = '') {
    const { order = 'id', limit = -1, offset = 0, ...typed } = paging
    const direction = order.startsWith('-') ? 'DESC' : 'ASC'
    const field = order.replace(/^-/, '')
    const orderedIndex = typed.containing ? '' : this.orderedIndex(where, field)
    // A plus keeps SQLite from reading all in this order, when the text is searched in a few documents only.
    const lists = Object.values(where).filter(Array.isArray)
    const isNarrow = !completeIndex && typed.containing && lists.length > 0 && !lists.some(isLong)
    const column = (isNarrow ? '+' : '') + columnOf(field)
    const { sql, values } = conditionOf(where, typed)
    const inOrder = `ORDER BY ${field === 'id' ? '' : `${column} ${direction}, `}${isNarrow ? '+' : ''}id ${direction}`
    const search = `FROM ${this.table}${orderedIndex || completeIndex} ${sql} ${inOrder} LIMIT ? OFFSET ?`
    const isInTwoSteps = completeIndex && !orderedIndex
    return {
      sql: isInTwoSteps
        ? `SELECT id, body FROM ${this.table} WHERE id IN (SELECT id ${search}) ${inOrder}`
        : `SELECT id, body ${search}`,
      values: [...values, limit, offset],
    }
  }

  /** One that has just what is searched, in the order that is wanted. SQLite may prefer another, and then has to sort. */
  private orderedIndex(where: Where<T>, order: string): string {
    const searched = Object.entries(where)
    if (searched.some(([, match]) => typeof match === 'object' && match !== null)) return ''
    return this.indexNamed(
      fields =>
        fields.length === searched.length + 1 &&
        fields.at(-1) === order &&
        searched.every(([field]) => fields.includes(field)),
    )
  }

  /** One that has all fields of a search: it is read in place of the documents, which are a hundred times as long. */
  private completeIndex(where: Where<T>, { order = 'id', containing, or = [] }: Paging<T>): string {
    if ('id' in where) return ''
    const needed = [order.replace(/^-/, ''), ...[where, containing ?? {}, ...or].flatMap(each => Object.keys(each))]
    return this.indexNamed(fields => needed.every(field => field === 'id' || fields.includes(field)))
  }

  /** The same for a few fields of many documents. The search has to narrow it down. */
  private indexOver(shown: readonly string[], where: Where<T>): string {
    const needed = [...shown, ...Object.keys(where)]
    const isNarrow = (first = '') => first in where || Object.keys(where).length === 0
    return this.indexNamed(
      fields => isNarrow(fields[0]) && needed.every(field => field === 'id' || fields.includes(field)),
    )
  }

  private indexNamed(isGood: (fields: readonly string[]) => boolean): string {
    const [name] = [...this.indexes].find(([, fields]) => isGood(fields)) ?? []
    return name ? ` INDEXED BY "${name}"` : ''
  }

  private read({ id, body }: Row): Stored<T> {
    return Object.assign(JSON.parse(body) as T, { id })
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
    const from = this.table + this.indexOver(fields, where)
    return this.prepare(`SELECT ${namedColumns(fields)} FROM ${from} ${sql}`).all(...values) as unknown as Picked<
      Stored<T>,
      K
    >[]
  }

  /** How many matches have the same values in these fields. An index that begins with the searched ones makes it quick. */
  countBy<K extends keyof Stored<T> & string>(fields: readonly K[], where: Where<T> = {}) {
    const { sql, values } = conditionOf(where)
    // The limit keeps the inner query apart: it reads an index as it stands, and SQLite groups that in half the time.
    const from = this.table + this.indexOver(fields, where)
    const matches = `SELECT ${namedColumns(fields)} FROM ${from} ${sql} LIMIT -1`
    return this.prepare(
      `SELECT *, count(*) AS count FROM (${matches}) GROUP BY ${fields.map(field => `"${field}"`).join(', ')}`,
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
    const ids = this.derived.size > 0 ? this.findIds(where) : []
    const { changes } = this.prepare(`DELETE FROM ${this.table} ${sql}`).run(...values)
    if (changes > 0) this.revision++
    for (const results of this.derived.values()) ids.forEach(id => results.delete(id))
    return changes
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
    if (sql.startsWith('SELECT')) this.reads.begin()
    else this.reads.end()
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
  readonly values: Value[]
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
const MOST_LISTED = 64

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
    else if (Array.isArray(match) && match.length <= MOST_LISTED) {
      // So SQLite knows how many there are. They are filled up, so that few statements do for all lengths.
      const length = Math.max(1, 2 ** Math.ceil(Math.log2(match.length)))
      conditions.push(`${column} IN (${Array.from({ length }, () => '?').join(', ')})`)
      values.push(...Array.from({ length }, (_, at) => valueOf(match[at] ?? match[0] ?? null)))
    } else if (Array.isArray(match)) {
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

const valueOf = (value: unknown) => (typeof value === 'boolean' ? Number(value) : (value as Value))

const namedColumns = (fields: readonly string[]) => fields.map(field => `${columnOf(field)} AS "${field}"`).join(', ')

function columnOf(field: string): string {
  return field === 'id' ? 'id' : `json_extract(body, '$.${plainName(field)}')`
}

/** Names stand in the SQL text itself, so nothing else may get into them. */
function plainName(name: string): string {
  if (!/^[\w-]+$/.test(name)) throw new Error(`Not a name: ${name}`)
  return name
}
