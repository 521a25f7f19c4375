import { mkdir, readdir, readFile, rm, stat, writeFile } from 'node:fs/promises'
import { join } from 'node:path'
import { promisify } from 'node:util'
import { brotliCompress } from 'node:zlib'
import { PlainError, run } from './run.mjs'

const SOURCES = ['src', 'public', 'tools', 'index.html', 'vite.config.ts', 'package-lock.json']
const SETTINGS_OF_BUILD = '.cache/build-settings.json'

/**
 * With the pages of src/dev/ unless told otherwise: journeys and measurements use them.
 * @param {string} outDir
 */
export async function build(outDir, { devPages = true } = {}) {
  const vite = 'node_modules/vite/bin/vite.js'
  const args = [vite, 'build', '--outDir', outDir, '--emptyOutDir', '--logLevel', 'warn']
  const settings = { NODE_ENV: 'production', VITE_DEV_PAGES: devPages ? 'on' : 'off' }
  const { ok, output } = await run(process.execPath, args, settings)
  if (!ok) throw new PlainError(`${output}\nThe app could not be built.`)
  await compressTexts(outDir)
}

/**
 * As small as they get, which takes seconds: a server that has just started would keep its first visitors waiting.
 * @param {string} outDir
 */
async function compressTexts(outDir) {
  const files = await readdir(outDir, { recursive: true })
  const texts = files.filter(file => /\.(html|js|css|json|webmanifest|svg)$/.test(file)).map(file => join(outDir, file))
  await Promise.all(
    texts.map(async file => writeFile(`${file}.br`, await promisify(brotliCompress)(await readFile(file)))),
  )
}

/** Builds the app into "dist", unless the one there is made of the present sources and settings. */
export async function buildWhenOld() {
  const settings = JSON.stringify(Object.entries(process.env).filter(([name]) => name.startsWith('VITE_')))
  const builtAt = await changedAt('dist/index.html')
  const builtWith = await readFile(SETTINGS_OF_BUILD, 'utf8').catch(() => '')
  if (settings === builtWith && builtAt > Math.max(...(await Promise.all(SOURCES.map(newestIn))))) return
  // A build that is stopped may leave a page without its worker, and is made again then.
  await rm(SETTINGS_OF_BUILD, { force: true })
  await build('dist', { devPages: process.env.VITE_DEV_PAGES === 'on' })
  await mkdir('.cache', { recursive: true })
  await writeFile(SETTINGS_OF_BUILD, settings)
}

/**
 * When the newest file below `path` has changed; a folder changes when a file in it comes or goes.
 * @param {string} path
 * @returns {Promise<number>}
 */
async function newestIn(path) {
  const entries = await readdir(path, { recursive: true }).catch(() => [])
  return Math.max(...(await Promise.all(['', ...entries].map(entry => changedAt(join(path, entry))))))
}

/** @param {string} path */
async function changedAt(path) {
  return stat(path).then(
    ({ mtimeMs }) => mtimeMs,
    () => 0,
  )
}
