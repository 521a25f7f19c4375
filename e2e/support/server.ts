import { existsSync } from 'node:fs'
import { cp, mkdtemp } from 'node:fs/promises'
import { join } from 'node:path'
import { Users } from '../../server/account/records'
import { fillWithDemoContent } from '../../server/core/api'
import { openServices, type Services } from '../../server/core/services'
import { sessionUserOf } from '../../server/sign-in/session-user'
import { Puzzles } from '../../server/sign-in/captcha'
import type { AuthTokens } from '../../server/sign-in/sessions'
import { startServer, type RunningServer, type ServerOptions } from '../../server/start'
import { startPlainServer } from './plain-server'

/** What every way to sign in answers. */
export type NewSession = AuthTokens & { user: object }

export interface AppServer {
  readonly url: string
  /** The database and all else that routes use, to arrange what no call can. Only while it runs. */
  readonly services: Services
  /** Signs in the owner of this number: no password or code is needed, and their other phones are not told. */
  beginSession(phone: string, deviceId: string): Promise<NewSession>
  /** Where the boat of a security check belongs. */
  placeOfPuzzle(ticket: string): number
  stop(): Promise<void>
  /** Starts it again after a stop: the same address, the same data. */
  start(): Promise<void>
}

export interface AppServerOptions extends Partial<ServerOptions> {
  /** Phones reach it as a server that lacks all that ours adds to the contract. */
  readonly plain?: boolean
}

const demoDataIn = (runDir: string) => join(runDir, 'demo-data')

/** Makes the demo content once, so that each server of the run only has to copy it. */
export async function prepareDemoData(runDir: string): Promise<void> {
  const services = openServices({ dataDir: demoDataIn(runDir), development: true, log: false })
  await fillWithDemoContent(services)
  await services.db.close()
}

/** A server on a free port for the build in `runDir`, with demo data of its own. */
export async function startAppServer(
  runDir: string,
  { plain = false, ...options }: AppServerOptions = {},
): Promise<AppServer> {
  const dataDir = options.dataDir ?? (await mkdtemp(join(runDir, 'data-')))
  // The time of a media file is its version in the records.
  if (existsSync(demoDataIn(runDir)))
    await cp(demoDataIn(runDir), dataDir, { recursive: true, preserveTimestamps: true })
  const settings = { appDir: join(runDir, 'app'), log: false, ...options, dataDir }
  let running: RunningServer | null = await startServer({ port: 0, ...settings })
  const { url } = running
  const plainServer = plain ? await startPlainServer(url) : null
  const server: AppServer = {
    url: plainServer?.url ?? url,
    get services() {
      if (!running) throw new Error('The server is stopped.')
      return running.services
    },
    async beginSession(phone, deviceId) {
      const { db, sessions } = server.services
      const user = db.collection(Users).first({ phone })
      if (!user) throw new Error(`No account has the number ${phone}.`)
      return { ...sessions.begin(user.id, { id: deviceId, label: 'Journey phone' }), user: sessionUserOf(db, user) }
    },
    placeOfPuzzle: ticket => server.services.db.collection(Puzzles).first({ ticket })!.place,
    async stop() {
      plainServer?.stop()
      await running?.close()
      running = null
    },
    async start() {
      running ??= await startServer({ ...settings, port: Number(new URL(url).port) })
    },
  }
  return server
}
