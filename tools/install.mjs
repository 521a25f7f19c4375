/** What the app needs before it can run, installed as far as it is missing. Only Node.js itself must be there. */
import { existsSync } from 'node:fs'
import { readFile } from 'node:fs/promises'
import { PlainError, run } from './run.mjs'

export async function checkNode() {
  const { engines } = JSON.parse(await readFile('package.json', 'utf8'))
  const [major = 0, minor = 0] = engines.node.match(/\d+/g).map(Number)
  const [ownMajor = 0, ownMinor = 0] = process.versions.node.split('.').map(Number)
  if (ownMajor > major || (ownMajor === major && ownMinor >= minor)) return
  throw new PlainError(`Tarnwell needs Node.js ${major}.${minor} or newer. This is ${process.versions.node}.`)
}

/** Installs the packages when those in node_modules are not the ones of package-lock.json. */
export async function installPackages() {
  const wanted = await readLock('package-lock.json')
  const installed = await readLock('node_modules/.package-lock.json')
  const complete = Object.entries(wanted).every(
    ([path, { version, optional, devOptional }]) =>
      path === '' || optional || devOptional || (installed[path]?.version === version && existsSync(path)),
  )
  if (complete) return
  // Without scripts: the only package that needs one is the database engine, see below.
  const { ok, output } = await run('npm', ['install', '--ignore-scripts', '--no-audit', '--no-fund'])
  if (!ok) throw new PlainError(`${output}\nThe packages could not be installed. "npm ping" tells if npm is reachable.`)
}

/**
 * @param {string} file
 * @returns {Promise<Record<string, { version: string, optional?: boolean, devOptional?: boolean }>>}
 */
async function readLock(file) {
  const text = await readFile(file, 'utf8').catch(() => '{}')
  return JSON.parse(text).packages ?? {}
}

/** Fetches the database engine for this machine, or compiles it where no ready one can be had (half a minute). */
export async function prepareDatabase() {
  const opens = ['--eval', `new (require('better-sqlite3'))(':memory:')`]
  if ((await run(process.execPath, opens)).ok) return
  // Less optimised than usual: it compiles in half the time and is fast enough for one machine.
  const flags = { CFLAGS: '-O1', CXXFLAGS: '-O1', JOBS: 'max' }
  const { output } = await run('npm', ['rebuild', 'better-sqlite3'], flags)
  if ((await run(process.execPath, opens)).ok) return
  throw new PlainError(
    `${output}\nThe database engine (better-sqlite3) could not be compiled. ` +
      'It needs python3, make and a C++ compiler (Debian: apt-get install python3 make g++).',
  )
}
