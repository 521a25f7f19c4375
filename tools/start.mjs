/**
 * npm start: from a fresh clone, or after a pull, to the running app.
 * npm run dev: the same, with changes of the code shown at once.
 */
import { spawn } from 'node:child_process'
import { buildWhenOld } from './build.mjs'
import { checkNode, installPackages, prepareDatabase } from './install.mjs'
import { PlainError } from './run.mjs'

const dev = process.argv.includes('--dev')

/**
 * Tells what goes on when it takes longer than a moment.
 * @param {string} name
 * @param {Promise<void>} work
 */
async function tell(name, work) {
  const slow = setTimeout(() => console.log(`${name} …`), 700)
  await work.finally(() => clearTimeout(slow))
}

function serve() {
  const server = spawn(process.execPath, ['--import', 'tsx', 'server/main.ts', ...process.argv.slice(2)], {
    stdio: 'inherit',
  })
  server.on('exit', code => process.exit(code ?? 1))
  // Ctrl+C reaches the server by itself; it ends first, and this process after it.
  process.on('SIGINT', () => {})
  process.on('SIGTERM', () => server.kill())
}

try {
  await checkNode()
  await tell('Installing packages', installPackages())
  await Promise.all([
    tell('Preparing the database engine', prepareDatabase()),
    dev || tell('Building the app', buildWhenOld()),
  ])
  serve()
} catch (error) {
  console.error(error instanceof PlainError ? error.message : error)
  process.exit(1)
}
