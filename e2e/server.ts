import { mkdtemp } from 'node:fs/promises'
import { join } from 'node:path'
import { preview } from 'vite'

export interface AppServer {
  readonly url: string
  stop(): Promise<void>
  /** Starts it again after a stop: the same address, the same data. */
  start(): Promise<void>
}

interface Running {
  url: string
  close(): Promise<void>
}

type StartServer = (options: { port: number; dataDir: string; appDir: string; log?: boolean }) => Promise<Running>

/** A server with data of its own, on a free port, for the build in `runDir`. */
export async function startAppServer(runDir: string): Promise<AppServer> {
  const startServer = await loadStartServer()
  const appDir = join(runDir, 'app')
  const dataDir = await mkdtemp(join(runDir, 'data-'))
  let running: Running | null = await startServer({ port: 0, dataDir, appDir, log: false })
  const { url } = running
  return {
    url,
    async stop() {
      await running?.close()
      running = null
    },
    async start() {
      running ??= await startServer({ port: Number(new URL(url).port), dataDir, appDir, log: false })
    },
  }
}

async function loadStartServer(): Promise<StartServer> {
  const [load] = Object.values(import.meta.glob<{ startServer: StartServer }>('../server/start.ts'))
  return load ? (await load()).startServer : startPreview
}

/** Until the API server stands: the built app alone. */
const startPreview: StartServer = async ({ port, appDir }) => {
  const server = await preview({ build: { outDir: appDir }, preview: { port, host: '127.0.0.1' }, logLevel: 'warn' })
  return { url: server.resolvedUrls!.local[0]!.replace(/\/$/, ''), close: () => server.close() }
}
