import { createApi, fillWithDemoContent } from './core/api'
import type { Development } from './core/web/development'
import { openServices, type ServiceOptions, type Services } from './core/services'
import { serveSourceApp } from './core/web/source-app'
import { serveBuiltApp } from './core/web/web-app'

const OWN_MACHINE = ['127.0.0.1', '::1', 'localhost']

export interface ServerOptions extends Omit<ServiceOptions, 'development'> {
  /** 0 takes any free one. */
  readonly port: number
  /** The built app, "dist". */
  readonly appDir: string
  /** By default only this machine reaches the server. */
  readonly host?: string
  /** Delivers the app from its sources in place of `appDir`, with hot reload. */
  readonly dev?: boolean
  /** Development paths and demo passwords; by default for this machine, and only while no other one reaches the server. */
  readonly development?: Development
  /** Begins without invented schools and people. */
  readonly isForFamilies?: boolean
}

export interface RunningServer {
  readonly url: string
  readonly development: Development
  readonly services: Services
  close(): Promise<void>
}

export async function startServer({
  port,
  appDir,
  host = '127.0.0.1',
  dev = false,
  development = OWN_MACHINE.includes(host) && 'local',
  isForFamilies,
  ...options
}: ServerOptions): Promise<RunningServer> {
  const services = openServices({ ...options, development })
  await fillWithDemoContent(services, { isForFamilies })
  const app = await createApi(services)
  app.addHook('onClose', () => services.db.close())
  if (dev) await serveSourceApp(app, options.dataDir)
  else serveBuiltApp(app, appDir)
  return { url: await app.listen({ port, host }), development, services, close: () => app.close() }
}
