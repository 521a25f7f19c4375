import type Database from 'better-sqlite3'
import type { BackgroundSql } from './background-sql'
import type { Reads } from './reads'
import {
  columnOf,
  completeIndex,
  conditionOf,
  indexOver,
  namedColumns,
  pageSql,
  plainName,
  type Paging,
  type Stored,
  type Table,
  type Typed,
  type Where,
} from './search-sql'

/** A kind of document. Make it with `defineCollection`, open it with `db.collection(...)`. */
export class CollectionSpec<T extends object> {
  declare readonly document: T
  constructor(
    readonly name: string,
    readonly indexes: readonly Index<T>[],
  ) {}
}

/** One field, or several that are searched together; the last one may also order what is found. */
type Index<T> = (keyof T & string) | readonly (keyof T & string)[]

/** `indexes`: the fields by which long lists are searched or ordered. Every other field works too, only slower. */
export function defineCollection<T extends object>(name: string, indexes: readonly Index<T>[] = []): CollectionSpec<T> {
  return new CollectionSpec<T>(name, indexes)
}

/** SQLite knows no booleans. */
type Picked<T, K extends keyof T> = { readonly [F in K]: T[F] extends boolean ? 0 | 1 : T[F] }

interface Row {
  id: number
  body: string
}

/** The documents of one kind, each as JSON in a row of its own. */
export class Collection<T extends object> {
  /** Rises with every write, so that what was made of the documents can be kept until then. */
  revision = 0
  private readonly table: Table
  private readonly statements = new Map<string, Database.Statement<unknown[], Row>>()
  private readonly derived = new Map<(document: Stored<T>) => unknown, Map<number, unknown>>()

  constructor(
    private readonly database: Database.Database,
    private readonly reads: Reads,
    private readonly background: BackgroundSql,
    { name, indexes }: CollectionSpec<T>,
  ) {
    const table = `"${plainName(name)}"`
    database.exec(`CREATE TABLE IF NOT EXISTS ${table} (id INTEGER PRIMARY KEY AUTOINCREMENT, body TEXT NOT NULL)`)
    const wanted = new Map(indexes.map(index => [plainName([name, index].flat(2).join('_')), [index].flat()]))
    this.table = { name: table, indexes: wanted }
    const outdated = database
      .prepare<string, string>("SELECT name FROM sqlite_schema WHERE type = 'index' AND tbl_name = ?")
      .pluck()
      .all(name)
      .filter(each => !wanted.has(each))
    for (const each of outdated) database.exec(`DROP INDEX "${plainName(each)}"`)
    for (const [indexName, fields] of wanted) {
      database.exec(`CREATE INDEX IF NOT EXISTS "${indexName}" ON ${table} (${fields.map(columnOf).join(', ')})`)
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
    const row = this.prepare(`SELECT id, body FROM ${this.table.name} WHERE id = ?`).get(id)
    return row && this.read(row)
  }

  first(where: Where<T>, order?: Paging<T>['order']): Stored<T> | undefined {
    return this.find(where, { order, limit: 1 })[0]
  }

  find(where: Where<T> = {}, paging: Paging<T> = {}): Stored<T>[] {
    const { sql, values } = pageSql(this.table, where, paging)
    return this.prepare(sql)
      .all(...values)
      .map(row => this.read(row))
  }

  /** The same for searches that no index answers: nobody else waits for them. */
  async findInBackground(where: Where<T>, paging: Paging<T>): Promise<Stored<T>[]> {
    const { sql, values } = pageSql(this.table, where, paging, { readsIndex: true })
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
    const from = this.table.name + completeIndex(this.table, where, typed)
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
    const from = this.table.name + completeIndex(this.table, where, options)
    const [row] = await this.background.query<Row>(`SELECT count(*) AS id FROM ${from} ${sql}`, values)
    return { found, count: row!.id }
  }

  private read({ id, body }: Row): Stored<T> {
    return Object.assign(JSON.parse(body) as T, { id })
  }

  /** Without reading the documents. */
  findIds(where: Where<T> = {}): number[] {
    const { sql, values } = conditionOf(where)
    return this.prepare(`SELECT id FROM ${this.table.name} ${sql} ORDER BY id`)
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
    return this.prepare(`SELECT count(*) AS id FROM ${this.table.name} ${sql}`).get(...values)!.id
  }

  /** These fields of every match. With an index over all of them no document is read. */
  pick<K extends keyof Stored<T> & string>(fields: readonly K[], where: Where<T> = {}): Picked<Stored<T>, K>[] {
    const { sql, values } = conditionOf(where)
    const from = this.table.name + indexOver(this.table, fields, where)
    return this.prepare(`SELECT ${namedColumns(fields)} FROM ${from} ${sql}`).all(...values) as unknown as Picked<
      Stored<T>,
      K
    >[]
  }

  /** How many matches have the same values in these fields. An index that begins with the searched ones makes it quick. */
  countBy<K extends keyof Stored<T> & string>(fields: readonly K[], where: Where<T> = {}) {
    const { sql, values } = conditionOf(where)
    // The limit keeps the inner query apart: it reads an index as it stands, and SQLite groups that in half the time.
    const from = this.table.name + indexOver(this.table, fields, where)
    const matches = `SELECT ${namedColumns(fields)} FROM ${from} ${sql} LIMIT -1`
    return this.prepare(
      `SELECT *, count(*) AS count FROM (${matches}) GROUP BY ${fields.map(field => `"${field}"`).join(', ')}`,
    ).all(...values) as unknown as (Picked<Stored<T>, K> & { readonly count: number })[]
  }

  sum(field: keyof T & string, where: Where<T>): number {
    const { sql, values } = conditionOf(where)
    return this.prepare(`SELECT total(${columnOf(field)}) AS id FROM ${this.table.name} ${sql}`).get(...values)!.id
  }

  /** Gives the document its id, unless it brings one that is still free. */
  insert(document: T & { readonly id?: number }): Stored<T> {
    this.revision++
    const { lastInsertRowid } = this.prepare(`INSERT INTO ${this.table.name} (id, body) VALUES (?, ?)`).run(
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
    this.prepare(`UPDATE ${this.table.name} SET body = ? WHERE id = ?`).run(bodyOf(document), id)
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
    const { changes } = this.prepare(`DELETE FROM ${this.table.name} ${sql}`).run(...values)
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
