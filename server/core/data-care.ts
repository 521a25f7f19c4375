/** Looks after the database of a server that nobody watches. */
import { existsSync, mkdirSync, renameSync, rmSync, statfsSync, statSync } from 'node:fs'
import { join } from 'node:path'
import { queryInBackground } from './background-sql'
import { DAY_MS, HOUR_MS } from './limits'

/** Reading more than this takes longer than a start may. */
const CHECKED_BEFORE_START = 300_000_000

export const databaseFile = (dataDir: string) => join(dataDir, 'tarnwell.db')
const backupFile = (dataDir: string) => join(dataDir, 'backup', 'tarnwell.db')

/** Rejects when the database is damaged or can't be opened. A very large one is checked while the server runs, and `report` is told. */
export async function checkData(dataDir: string, report: (fault: string) => void): Promise<void> {
  const file = databaseFile(dataDir)
  if (!existsSync(file)) return
  const isSmall = statSync(file).size <= CHECKED_BEFORE_START
  const fault = faultOf(dataDir)
  if (!isSmall) return void fault.then(found => found && report(found))
  const found = await fault
  if (found) throw new DataFault(found)
}

/** Its message is for whoever runs the server. */
export class DataFault extends Error {}

async function faultOf(dataDir: string): Promise<string> {
  try {
    const rows = await queryInBackground<{ quick_check: string }>(databaseFile(dataDir), 'PRAGMA quick_check(1)')
    const said = rows[0]?.quick_check ?? 'ok'
    return said === 'ok' ? '' : describeDamage(dataDir, said)
  } catch (error) {
    const { code, message } = error as Error & { code?: string }
    return /^SQLITE_(CORRUPT|NOTADB)/.test(code ?? '')
      ? describeDamage(dataDir, message)
      : describeClosedData(dataDir, `${code}: ${message}`)
  }
}

function describeDamage(dataDir: string, fault: string): string {
  const file = databaseFile(dataDir)
  const backup = backupFile(dataDir)
  // The log belongs to the damaged file, and would be written into the copy.
  const way = existsSync(backup)
    ? `Stop the server, delete ${file}-wal and ${file}-shm, and put yesterday's copy in the place of ${file}: ${backup}`
    : 'There is no copy of it. "sqlite3 tarnwell.db .recover" saves what can still be read.'
  return `The database ${file} is damaged (${fault}).\n${way}`
}

/** Nothing is lost, and an older copy would lose a day. */
export function describeClosedData(dataDir: string, fault: string): string {
  return `The database ${databaseFile(dataDir)} can't be opened (${fault}). Nothing says that it is damaged, so keep it.
See if the disk is full or read-only, if the folder belongs to this user, and if a backup tool holds the file.`
}

/** Once a day a copy of the database, in the place of the last one. */
export function keepBackup(dataDir: string, report: (fault: string) => void): void {
  const copy = backupFile(dataDir)
  const next = `${copy}.new`
  async function backUp(): Promise<void> {
    const age = existsSync(copy) ? Math.abs(Date.now() - statSync(copy).mtimeMs) : Infinity
    if (age < DAY_MS) return
    const { bavail, bsize } = statfsSync(dataDir)
    if (bavail * bsize < 2 * statSync(databaseFile(dataDir)).size) return report('No room for a copy of the database')
    mkdirSync(join(dataDir, 'backup'), { recursive: true })
    rmSync(next, { force: true })
    await queryInBackground(databaseFile(dataDir), 'VACUUM INTO ?', next)
    renameSync(next, copy)
  }
  const attempt = () => void backUp().catch((error: Error) => report(`No copy of the database: ${error.message}`))
  setInterval(attempt, HOUR_MS).unref()
}
