import { mkdtemp } from 'node:fs/promises'
import { join } from 'node:path'
import { startServer, type RunningServer, type ServerOptions } from '../../server/start'

export interface AppServer {
  readonly url: string
  stop(): Promise<void>
  /** Starts it again after a stop: the same address, the same data. */
  start(): Promise<void>
}

/** A server on a free port for the build in `runDir`, with new demo data of its own. */
export async function startAppServer(runDir: string, options: Partial<ServerOptions> = {}): Promise<AppServer> {
  const dataDir = await mkdtemp(join(runDir, 'data-'))
  const settings = { appDir: join(runDir, 'app'), dataDir, log: false, ...options }
  let running: RunningServer | null = await startServer({ port: 0, ...settings })
  const { url } = running
  return {
    url,
    async stop() {
      await running?.close()
      running = null
    },
    async start() {
      running ??= await startServer({ ...settings, port: Number(new URL(url).port) })
    },
  }
}
