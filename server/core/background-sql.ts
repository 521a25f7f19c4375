/** SQL over the whole database, in a thread of its own: answers to families don't wait for it. */
import { Worker } from 'node:worker_threads'
import { projectDir } from './project'

const THREAD = `
const { parentPort, workerData: { file, sql, values, from } } = require('node:worker_threads')
const Database = require(require.resolve('better-sqlite3', { paths: [from] }))
const database = new Database(file)
try {
  database.pragma('busy_timeout = 5000')
  const statement = database.prepare(sql)
  parentPort.postMessage(statement.reader ? statement.all(...values) : [statement.run(...values)])
} catch ({ message }) {
  // The engine's own errors lose their words on the way to another thread.
  throw new Error(message)
} finally {
  database.close()
}
`

export function queryInBackground<Row>(file: string, sql: string, ...values: (string | number)[]): Promise<Row[]> {
  return new Promise((resolve, reject) => {
    const thread = new Worker(THREAD, { eval: true, workerData: { file, sql, values, from: projectDir } })
    let rows: Row[] = []
    thread.once('message', found => (rows = found as Row[]))
    thread.once('error', reject)
    // Only then has it let go of the database.
    thread.once('exit', () => resolve(rows))
  })
}
