/**
 * Builds the service worker to "/worker.js", with the list of what the app consists of. While the app is served from
 * its sources, the worker keeps nothing of it.
 */
import { createHash } from 'node:crypto'
import { readdir, readFile, writeFile } from 'node:fs/promises'
import { join, sep } from 'node:path'
import { build } from 'vite'

/** @import { BuiltApp } from '@/phone/worker/built-app' */

const WORKER = 'worker.js'

/** @returns {import('vite').Plugin} */
export function serviceWorker() {
  return {
    name: 'tarnwell-service-worker',
    configureServer({ middlewares }) {
      middlewares.use(`/${WORKER}`, (_request, response, next) => {
        buildWorker(null).then(code => response.setHeader('Content-Type', 'text/javascript').end(code), next)
      })
    },
    async writeBundle({ dir }) {
      if (dir) await writeFile(join(dir, WORKER), await buildWorker(await describeApp(dir)))
    },
  }
}

/**
 * @param {string} dir
 * @returns {Promise<BuiltApp>}
 */
async function describeApp(dir) {
  const entries = await readdir(dir, { recursive: true, withFileTypes: true })
  const files = entries.filter(entry => entry.isFile()).map(entry => join(entry.parentPath, entry.name))
  /** @type {string[]} */
  const assets = []
  /** @type {Record<string, string>} */
  const shipped = {}
  for (const file of files.sort()) {
    const path = file.slice(dir.length).replaceAll(sep, '/')
    if (path.startsWith('/assets/')) assets.push(path)
    else if (path !== '/index.html' && path !== `/${WORKER}`) shipped[path] = hashOf(await readFile(file))
  }
  return { page: await readFile(join(dir, 'index.html'), 'utf8'), assets, shipped }
}

/** @param {Buffer} content */
function hashOf(content) {
  return createHash('sha256').update(content).digest('hex').slice(0, 8)
}

/** @param {BuiltApp | null} app */
async function buildWorker(app) {
  const result = await build({
    configFile: false,
    publicDir: false,
    resolve: { tsconfigPaths: true },
    logLevel: 'warn',
    define: { __BUILT_APP__: JSON.stringify(app) },
    build: {
      write: false,
      modulePreload: false,
      rolldownOptions: { input: 'src/phone/worker/worker.ts', output: { format: 'iife', entryFileNames: WORKER } },
    },
  })
  const [output] = [result].flat()
  if (!output || !('output' in output)) throw new Error('The service worker could not be built.')
  return output.output[0].code
}
