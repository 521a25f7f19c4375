/**
 * npm test: everything that must hold before a change is handed on.
 * npm test -- NAME: only the unit tests and journeys whose file name holds NAME.
 */
import { spawnSync } from 'node:child_process'
import { readFile, rm } from 'node:fs/promises'
import { inspect } from 'node:util'
import { build } from './build.mjs'
import { installChromium } from './chromium.mjs'
import { checkNode, installPackages, prepareDatabase } from './install.mjs'
import { PlainError, run } from './run.mjs'

const BUILT_APP = '.cache/test-build'
/** Types and lint hold the whole project in memory, more than Node.js allows by itself on a small machine. */
const LARGE_HEAP = `--max-old-space-size=6144 ${process.env.NODE_OPTIONS ?? ''}`

const names = process.argv.slice(2)
/** @type {string[]} */
const failed = []
let passedTests = 0
let failedTests = 0

/**
 * One line when all is well, everything that was printed when not.
 * @param {string} name
 * @param {() => Promise<{ ok: boolean, output: string } | void>} work
 */
async function step(name, work) {
  const start = Date.now()
  const { ok, output } = (await work().catch(failureOf)) ?? { ok: true, output: '' }
  console.log(`${ok ? '✓' : '✗'} ${name.padEnd(16)} ${((Date.now() - start) / 1000).toFixed(1).padStart(6)} s`)
  if (ok) return
  failed.push(name)
  console.log(output.trimEnd())
}

/** @param {unknown} error */
function failureOf(error) {
  return { ok: false, output: error instanceof PlainError ? error.message : inspect(error) }
}

/**
 * Runs a tool of node_modules.
 * @param {string} command with its arguments
 */
function tool(command) {
  /** @type {Record<string, string>} */
  const colors = process.stdout.isTTY ? { FORCE_COLOR: '1' } : { NO_COLOR: '1' }
  return run('npx', ['--no-install', ...command.split(' ')], { NODE_OPTIONS: LARGE_HEAP, BUILT_APP, ...colors })
}

/** @param {string} project */
async function runTests(project) {
  const report = `.cache/tests-${project}.json`
  await rm(report, { force: true })
  // Only failed tests are printed, with what they have logged.
  const reporters = '--silent=passed-only --reporter=minimal --reporter=json'
  const result = await tool(`vitest run --project ${project} ${reporters} --outputFile=${report}`)
  const counts = JSON.parse(await readFile(report, 'utf8').catch(() => '{}'))
  passedTests += counts.numPassedTests ?? 0
  failedTests += counts.numFailedTests ?? 0
  return result
}

await step('Packages', async () => {
  await checkNode()
  await installPackages()
})
if (failed.length > 0) process.exit(1)
const database = step('Database engine', prepareDatabase)
const browser = step('Browser', installChromium)

if (names.length > 0) {
  await Promise.all([database, browser])
  const { status } = spawnSync(process.execPath, ['node_modules/vitest/vitest.mjs', 'run', ...names], {
    stdio: 'inherit',
  })
  process.exit(failed.length > 0 ? 1 : (status ?? 1))
}

// First, so that nobody waits for minutes to learn that no journey can run.
await step('Build', () => build(BUILT_APP))
if (failed.includes('Build')) {
  await Promise.all([database, browser])
  process.exit(1)
}

await Promise.all([
  step('Types', () => tool('vue-tsc --noEmit --incremental --tsBuildInfoFile .cache/types.tsbuildinfo')),
  step('Faults', () =>
    tool('eslint . --max-warnings 0 --cache --cache-strategy content --cache-location .cache/eslint'),
  ),
  step('Format', () =>
    tool('prettier . --check --log-level warn --cache --cache-strategy content --cache-location .cache/prettier'),
  ),
  step('Order of rooms', () => run(process.execPath, ['tools/rooms.mjs'])),
  step('Unused code', () => tool('knip --no-progress')),
  step('Unit tests', () => runTests('unit')),
  database
    .then(() => step('Server tests', () => runTests('server')))
    .then(() => browser)
    .then(() => step('Journeys', () => runTests('journeys'))),
])
console.log(`\nTests: ${passedTests} passed, ${failedTests} failed`)
if (failed.length > 0) console.log(`Not in order: ${failed.join(', ')}`)
process.exitCode = failed.length > 0 ? 1 : 0
