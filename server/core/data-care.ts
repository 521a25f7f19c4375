/** Looks after the database of a server that nobody watches. */
import { existsSync, mkdirSync, renameSync, rmSync, statfsSync, statSync } from 'node:fs'
import { join } from 'node:path'
import { queryInBackground } from './background-sql'
import { DAY_MS, HOUR_MS } from './limits'

/** Reading more than this takes longer than a start may. */
const CHECKED_BEFORE_START = 300_000_000

export const databaseFile = (dataDir: string) => join(dataDir, 'tarnwell.db')
const backupFile = (dataDir: string) => join(dataDir, 'backup', 'tarnwell.db')

/** Rejects when the database is damaged. A very large one is checked while the server runs, and `report` is told. */
export async function checkData(dataDir: string, report: (fault: string) => void): Promise<void> {
  const file = databaseFile(dataDir)
  if (!existsSync(file)) return
  const isSmall = statSync(file).size <= CHECKED_BEFORE_START
  const fault = faultOf(file).then(found => found && describeFault(dataDir, found))
  if (!isSmall) return void fault.then(found => found && report(found))
  const found = await fault
  if (found) throw new DataFault(found)
}

/** Its message is for whoever runs the server. */
export class DataFault extends Error {}

async function faultOf(file: string): Promise<string> {
  try {
    const rows = await queryInBackground<{ quick_check: string }>(file, 'PRAGMA quick_check(1)')
    const said = rows[0]?.quick_check ?? 'ok'
    return said === 'ok' ? '' : said
  } catch (error) {
    return (error as Error).message
  }
}

function describeFault(dataDir: string, fault: string): string {
  const backup = backupFile(dataDir)
  const way = existsSync(backup)
    ? `Stop the server and put yesterday's copy in its place: ${backup}`
    : 'There is no copy of it. "sqlite3 tarnwell.db .recover" saves what can still be read.'
  return `The database ${databaseFile(dataDir)} is damaged (${fault}).\n${way}`
}

/** Once a day a copy of the database, in the place of the last one. */
export function keepBackup(dataDir: string, report: (fault: string) => void): void {
  const copy = backupFile(dataDir)
  const next = `${copy}.new`
  async function backUp(): Promise<void> {
    const age = existsSync(copy) ? Date.now() - statSync(copy).mtimeMs : Infinity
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
