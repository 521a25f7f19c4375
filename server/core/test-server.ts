import { subscribe } from 'node:diagnostics_channel'
import { mkdtempSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import type { FastifyInstance, InjectOptions } from 'fastify'
import { afterAll } from 'vitest'
import { demoAccounts } from '../demo/accounts'
import { createApi, fillWithDemoContent } from './api'
import { openServices, type ServiceOptions, type Services } from './services'

interface TestServer {
  /** Call it with `api.inject(...)`: no port is opened. */
  readonly api: FastifyInstance
  readonly services: Services
  /** The headers of a request by this account. */
  as(account: keyof typeof demoAccounts): { authorization: string }
}

/** A server with the demo content and data of its own, for one test file. */
export async function openTestServer(options: Partial<ServiceOptions> = {}): Promise<TestServer> {
  const dataDir = mkdtempSync(join(tmpdir(), 'tarnwell-'))
  const services = openServices({ dataDir, development: true, log: false, ...options })
  await fillWithDemoContent(services)
  const api = await createApi(services)
  afterAll(async () => {
    await api.close()
    await services.db.close()
    rmSync(dataDir, { recursive: true })
  })
  return {
    api,
    services,
    as: account => {
      const { token } = services.sessions.begin(demoAccounts[account].id, { id: '', label: '' })
      return { authorization: `Bearer ${token}` }
    },
  }
}

export interface Route {
  readonly method: NonNullable<InjectOptions['method']>
  readonly url: string
}

/** Gives the list that fills with the routes of the server that is opened next. */
export function collectRoutes(): readonly Route[] {
  const routes: Route[] = []
  subscribe('fastify.initialization', message => {
    ;(message as { fastify: FastifyInstance }).fastify.addHook('onRoute', ({ method, url }) => {
      for (const each of [method].flat()) if (each !== 'HEAD') routes.push({ method: each as Route['method'], url })
    })
  })
  return routes
}

/** A form with one file, for `api.inject({ ...form, url })`. */
export async function formOf(content: Uint8Array, fields: Readonly<Record<string, string>> = {}, name = 'file') {
  const form = new FormData()
  for (const [field, value] of Object.entries(fields)) form.append(field, value)
  form.append('file', new Blob([new Uint8Array(content)]), name)
  const request = new Request('http://localhost', { method: 'POST', body: form })
  const headers = { 'content-type': request.headers.get('content-type')! }
  return { method: 'POST', headers, payload: Buffer.from(await request.arrayBuffer()) } as const
}
