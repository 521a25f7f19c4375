/** What the app needs before it can run, installed as far as it is missing. Only Node.js itself must be there. */
import { existsSync } from 'node:fs'
import { readFile } from 'node:fs/promises'
import { PlainError, run } from './run.mjs'

// On Windows a report takes seconds.
/** @type {{ header?: { glibcVersionRuntime?: string } }} */
const { header } = process.platform === 'linux' ? process.report.getReport() : {}
/** There are two kinds of Linux, and some packages are made for each. */
const LIBC = header?.glibcVersionRuntime ? 'glibc' : 'musl'

export async function checkNode() {
  const { engines } = JSON.parse(await readFile('package.json', 'utf8'))
  const [ownMajor = 0, ownMinor = 0] = process.versions.node.split('.').map(Number)
  /** @type {string[]} "^20.19", ">=22.13" */
  const ranges = engines.node.split(' || ')
  const fits = ranges.some(range => {
    const [major = 0, minor = 0] = range.match(/\d+/g)?.map(Number) ?? []
    return ownMajor === major ? ownMinor >= minor : ownMajor > major && range.startsWith('>=')
  })
  if (fits) return
  const versions = engines.node.match(/\d+\.\d+/g).join(', ')
  throw new PlainError(`Tarnwell needs Node.js ${versions} or newer. This is ${process.versions.node}.`)
}

/** Installs the packages when those in node_modules are not the ones of package-lock.json. */
export async function installPackages() {
  if (await hasPackages()) return
  // Without scripts: the only package that needs one is the database engine, see below. With "dev" also where NODE_ENV is
  // "production". Without saving: npm 10 would change package-lock.json, and git refuse the next pull. The others hold
  // whatever somebody has set for npm on this machine.
  const own =
    '--include=optional --include=peer --no-legacy-peer-deps --package-lock --install-strategy=hoisted --no-engine-strict'
  const options = `--ignore-scripts --include=dev --no-save ${own} --no-audit --no-fund`
  const { ok, output } = await run('npm', ['install', ...options.split(' ')])
  // npm says nothing when it could not fetch one of those that only some machines need.
  if (ok && (await hasPackages(isOptional))) return
  throw new PlainError(`${output}\nThe packages could not be installed. "npm ping" tells if npm is reachable.`)
}

/** @param {(entry: LockEntry) => unknown} isAsked */
async function hasPackages(isAsked = () => true) {
  const wanted = await readLock('package-lock.json')
  const installed = await readLock('node_modules/.package-lock.json')
  return Object.entries(wanted).every(
    ([path, entry]) =>
      path === '' ||
      !isAsked(entry) ||
      !isNeeded(entry) ||
      (installed[path]?.version === entry.version && existsSync(path)),
  )
}

/** @param {LockEntry} entry */
const isOptional = ({ optional, devOptional }) => optional || devOptional

/**
 * Of the optional packages, those for this machine.
 * @param {LockEntry} entry
 */
function isNeeded(entry) {
  const { os, cpu, libc } = entry
  if (!isOptional(entry)) return true
  return os?.includes(process.platform) && cpu?.includes(process.arch) && (libc?.includes(LIBC) ?? true)
}

/**
 * @typedef {{ version: string, optional?: boolean, devOptional?: boolean, os?: string[], cpu?: string[], libc?: string[] }} LockEntry
 * @param {string} file
 * @returns {Promise<Record<string, LockEntry>>}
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
  const { output } = await run('npm', ['rebuild', 'better-sqlite3', '--no-ignore-scripts'], flags)
  if ((await run(process.execPath, opens)).ok) return
  throw new PlainError(
    `${output}\nThe database engine (better-sqlite3) could not be compiled. ` +
      'It needs python3, make and a C++ compiler (Debian: apt-get install python3 make g++; Mac: xcode-select --install; ' +
      'Windows: Visual Studio with "Desktop development with C++"), or github.com, which has a ready one.',
  )
}
