import Database from 'better-sqlite3'
import { BackgroundSql } from './background-sql'
import { Collection, type CollectionSpec } from './collection'
import { Reads } from './reads'
import { plainName } from './search-sql'

export { defineCollection, type Collection } from './collection'
export type { Stored, Where } from './search-sql'

/** A record that the server keeps one of. Make it with `defineSetting`, use it with `db.read` and `db.write`. */
export interface SettingSpec<T extends object> {
  readonly name: string
  readonly initial: T
}

export function defineSetting<T extends object>(name: string, initial: T): SettingSpec<T> {
  return { name, initial }
}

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
  /** For those that read everything: other long queries don't wait for them. */
  private readonly fullSearches: BackgroundSql
  private readonly reads: Reads
  private readonly readSetting: Database.Statement<[string], { body: string }>

  /** Rejects a file that another server uses: each would write over what the other one has kept in mind. */
  constructor(readonly file: string) {
    this.lock = new Database(`${file}.lock`, { timeout: 0 })
    try {
      this.lock.exec('BEGIN EXCLUSIVE')
    } catch (error) {
      this.lock.close()
      if ((error as { code?: string }).code !== 'SQLITE_BUSY') throw error
      throw new DataInUse(`Another server is using ${file}. Stop it first, or choose another folder by TARNWELL_DATA.`)
    }
    this.database = new Database(file)
    this.background = new BackgroundSql(file)
    this.fullSearches = new BackgroundSql(file)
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
    // The thread sees what a transaction has written only when that has ended.
    await Promise.resolve()
    const tables = "SELECT name FROM sqlite_schema WHERE type = 'table' AND name NOT LIKE 'sqlite%'"
    const searches = this.database
      .prepare<[], string>(tables)
      .pluck()
      .all()
      .filter(name => name !== except.name)
      .map(name => `SELECT uuid FROM "${plainName(name)}" CROSS JOIN wanted WHERE ${HOLDS_UUID} AND instr(body, uuid)`)
    const found = await this.fullSearches.query<{ uuid: string }>(
      `WITH wanted(uuid) AS MATERIALIZED (SELECT value FROM json_each(?)) ${searches.join(' UNION ')}`,
      [JSON.stringify(uuids)],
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

  /** Afterwards nothing touches the file any more. */
  async close(): Promise<void> {
    this.reads.end()
    this.database.close()
    this.lock.close()
    await Promise.all([this.background.close(), this.fullSearches.close()])
  }
}
