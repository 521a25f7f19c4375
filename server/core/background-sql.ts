/** SQL that takes long, in a thread of its own: answers to families don't wait for it. */
import { Worker } from 'node:worker_threads'
import { projectDir } from './project'

/** It holds the database only while it works, so that a closed server leaves no open file behind. */
const THREAD = `
const { parentPort, workerData: { file, from } } = require('node:worker_threads')
const Database = require(require.resolve('better-sqlite3', { paths: [from] }))
parentPort.on('message', ({ id, sql, values }) => {
  const answer = { id }
  try {
    const database = new Database(file)
    try {
      database.pragma('busy_timeout = 5000')
      const statement = database.prepare(sql)
      answer.rows = statement.reader ? statement.all(...values) : [statement.run(...values)]
    } finally {
      database.close()
    }
  } catch ({ message, code }) {
    // The engine's own errors lose their words on the way to another thread.
    answer.fault = message
    answer.code = code
  }
  parentPort.postMessage(answer)
})
`

export type Value = string | number | null
type Values = readonly Value[]

interface Answer {
  readonly id: number
  readonly rows?: unknown[]
  readonly fault?: string
  readonly code?: string
}

/** Works off one query after the other. Its thread begins with the first one. */
export class BackgroundSql {
  private thread: Worker | undefined
  private readonly waiting = new Map<number, { resolve(rows: unknown[]): void; reject(error: Error): void }>()
  private lastId = 0

  constructor(private readonly file: string) {}

  query<Row>(sql: string, values: Values): Promise<Row[]> {
    const thread = (this.thread ??= this.begin())
    const id = ++this.lastId
    // While nobody waits, it doesn't keep the process alive.
    thread.ref()
    thread.postMessage({ id, sql, values })
    return new Promise((resolve, reject) => this.waiting.set(id, { resolve: rows => resolve(rows as Row[]), reject }))
  }

  /** Whoever still waits gets no answer any more. */
  async close(): Promise<void> {
    this.waiting.clear()
    await this.thread?.terminate()
  }

  private begin(): Worker {
    const thread = new Worker(THREAD, { eval: true, workerData: { file: this.file, from: projectDir } })
    thread.on('message', ({ id, rows, fault, code }: Answer) => {
      const asker = this.waiting.get(id)
      this.waiting.delete(id)
      if (this.waiting.size === 0) thread.unref()
      if (rows) asker?.resolve(rows)
      else asker?.reject(Object.assign(new Error(fault), { code }))
    })
    let fault = new Error('The thread for long queries has ended')
    thread.once('error', error => (fault = error))
    thread.once('exit', () => this.end(fault))
    return thread
  }

  private end(error: Error): void {
    this.thread = undefined
    for (const { reject } of this.waiting.values()) reject(error)
    this.waiting.clear()
  }
}

/** For a single query. */
export async function queryInBackground<Row>(file: string, sql: string, ...values: Values): Promise<Row[]> {
  const background = new BackgroundSql(file)
  return background.query<Row>(sql, values).finally(() => background.close())
}
