import { mkdtempSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import type { FastifyInstance } from 'fastify'
import { afterAll } from 'vitest'
import { createApi, fillWithDemoContent } from './api'
import { demoAccounts } from './demo/accounts'
import { openServices, type Services } from './services'

export interface TestServer {
  /** Call it with `api.inject(...)`: no port is opened. */
  readonly api: FastifyInstance
  readonly services: Services
  /** The headers of a request by this account. */
  as(account: keyof typeof demoAccounts): { authorization: string }
}

/** A server with the demo content and data of its own, for one test file. */
export async function openTestServer(): Promise<TestServer> {
  const dataDir = mkdtempSync(join(tmpdir(), 'tarnwell-'))
  const services = openServices({ dataDir, development: true, log: false })
  await fillWithDemoContent(services)
  const api = await createApi(services)
  afterAll(async () => {
    await api.close()
    services.db.close()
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
