/** Sessions of demo accounts, for phones and for calls. Journeys reach this through the harness. */
import { randomUUID } from 'node:crypto'
import type { Page } from 'playwright-core'
import { inject } from 'vitest'
import { demoAccounts, unsettledAccounts } from '../../server/demo/accounts'
import type { AppServer, NewSession } from './server'
import { askSessionDesk } from './session-desk'

const NAMED_ACCOUNTS = { ...demoAccounts, ...unsettledAccounts }

/** A demo account by its name, or any account by its number. */
export type Account = keyof typeof NAMED_ACCOUNTS | { readonly phone: string }

export const urlOf = (server?: AppServer): string => server?.url ?? inject('appUrl')

function beginSession(account: Account, deviceId: string, server?: AppServer): Promise<NewSession> {
  const { phone } = typeof account === 'string' ? NAMED_ACCOUNTS[account] : account
  return server?.beginSession(phone, deviceId) ?? askSessionDesk(inject('sessionDeskUrl'), phone, deviceId)
}

type Call = <Answer = unknown>(path: string, body?: object) => Promise<Answer>

/** Calls the API as this account, or as a guest with null. A refusal rejects, with its status and answer as message. */
export function apiAs(
  account: Account | null,
  server?: AppServer,
): Record<'get' | 'post' | 'put' | 'patch' | 'delete', Call> {
  let session: Promise<NewSession> | undefined
  const caller =
    (method: string): Call =>
    async (path, body) => {
      const headers = new Headers(body && { 'content-type': 'application/json' })
      if (account) {
        session ??= beginSession(account, '', server)
        headers.set('authorization', `Bearer ${(await session).token}`)
      }
      const answer = await fetch(urlOf(server) + path, { method, headers, body: JSON.stringify(body) })
      const text = await answer.text()
      if (!answer.ok) throw new Error(`${method} ${path}: ${answer.status} ${text}`)
      return text ? JSON.parse(text) : undefined
    }
  return {
    get: caller('GET'),
    post: caller('POST'),
    put: caller('PUT'),
    patch: caller('PATCH'),
    delete: caller('DELETE'),
  }
}

/** Ends the app and leaves a new session in the phone's storage, or none. The app encrypts the tokens when it starts. */
export async function storeSession(page: Page, account: Account | null, server?: AppServer): Promise<void> {
  // Any document of the app's origin in which the app doesn't run.
  await page.goto(`${urlOf(server)}/worker.js`)
  const stored = await page.evaluate(changeStorage, {})
  const deviceId = String(stored.auth_device_id_v1 ?? randomUUID())
  const session = account && (await beginSession(account, deviceId, server))
  await page.evaluate(changeStorage, {
    auth_device_id_v1: deviceId,
    auth_token: session?.token,
    auth_refresh_token: session?.refreshToken,
    auth_refresh_expires_at: session?.refreshExpiresAt,
    user_info: session?.user,
  })
}

/** Ends the app and leaves these values in the phone's storage. Open the app again afterwards. */
export async function storeValues(page: Page, values: Record<string, unknown>): Promise<void> {
  await page.goto(new URL('/worker.js', page.url()).href)
  await page.evaluate(changeStorage, values)
}

/** What the app has written under a key. It writes a moment after the change. */
export function readStored<Value>(page: Page, key: string): Promise<Value | undefined> {
  return page.evaluate(async key => {
    const opening = indexedDB.open('tarnwell-storage')
    await new Promise(resolve => (opening.onsuccess = resolve))
    const reading = opening.result.transaction('rows').objectStore('rows').get(key)
    await new Promise(resolve => (reading.onsuccess = resolve))
    opening.result.close()
    return reading.result?.packed ? JSON.parse(await reading.result.packed.text()) : reading.result?.value
  }, key)
}

/** Runs in the browser. Undefined removes a key. Gives the stored texts. */
async function changeStorage(changes: Record<string, unknown>): Promise<Record<string, string>> {
  // The worker may still be writing for the app that has just ended.
  const worker = navigator.serviceWorker?.controller
  if (worker) {
    const { port1, port2 } = new MessageChannel()
    worker.postMessage({ task: 'settle' }, [port2])
    await new Promise(resolve => (port1.onmessage = resolve))
  }
  const opening = indexedDB.open('tarnwell-storage', 1)
  opening.onupgradeneeded = () => opening.result.createObjectStore('rows', { keyPath: 'key' })
  await new Promise(resolve => (opening.onsuccess = resolve))
  const rows = opening.result.transaction('rows', 'readwrite').objectStore('rows')
  for (const [key, value] of Object.entries(changes)) {
    if (value === undefined) rows.delete(key)
    else rows.put({ key, value })
  }
  const all = rows.getAll()
  await new Promise(resolve => (rows.transaction.oncomplete = resolve))
  opening.result.close()
  return Object.fromEntries(all.result.filter(row => typeof row.value === 'string').map(row => [row.key, row.value]))
}
