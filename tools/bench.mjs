/**
 * npm run bench: what the app costs a mid-range phone. Each file in tools/bench/ is one measurement.
 * npm run bench -- NAME: only those whose file name holds NAME.
 */
import { mkdtemp, readdir, rm } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { startAppServer } from '../e2e/support/server'
import { openBench } from './bench-kit'
import { build } from './build.mjs'

const wanted = process.argv.slice(2)
const all = (await readdir('tools/bench')).flatMap(file => /^(.+)\.ts$/.exec(file)?.[1] ?? []).sort()
const names = all.filter(name => wanted.length === 0 || wanted.some(part => name.includes(part)))
if (names.length === 0) {
  console.error(`No measurement has that name. There are: ${all.join(', ')}`)
  process.exit(1)
}

const runDir = await mkdtemp(join(tmpdir(), 'tarnwell-bench-'))
try {
  await build(join(runDir, 'app'))
  for (const name of names) {
    console.log(name)
    await measure(name).catch(error => {
      console.error(error)
      process.exitCode = 1
    })
  }
} finally {
  await rm(runDir, { recursive: true, force: true })
}

/**
 * With a server and a phone of its own, so that a figure is the same alone and after other measurements.
 * @param {string} name
 */
async function measure(name) {
  /** @type {{ default: import('./bench-kit').Measurement }} */
  const { default: measurement } = await import(`./bench/${name}.ts`)
  const server = await startAppServer(runDir, { signInAlerts: false })
  try {
    const bench = await openBench(server.url, join(runDir, `browser-${name}`))
    await measurement(bench, server, runDir).finally(() => bench.phone.close())
  } finally {
    await server.stop()
  }
}
