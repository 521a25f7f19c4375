/**
 * The shared server runs in another process than the journeys. They get their sessions on it, and the answers to its
 * security checks, from this listener, which exists only during a test run: neither the app nor its server has a way
 * around signing in.
 */
import { once } from 'node:events'
import { createServer } from 'node:http'
import type { AddressInfo } from 'node:net'
import type { AppServer, NewSession } from './server'

export async function openSessionDesk(server: AppServer): Promise<{ url: string; close(): void }> {
  const desk = createServer((request, response) => {
    const query = new URL(request.url!, 'http://desk').searchParams
    response.setHeader('connection', 'close')
    const ticket = query.get('ticket')
    if (ticket) return void response.end(String(server.placeOfPuzzle(ticket)))
    server.beginSession(query.get('phone')!, query.get('deviceId')!).then(
      session => response.end(JSON.stringify(session)),
      (error: Error) => response.writeHead(400).end(error.message),
    )
  })
  await once(desk.listen(0, '127.0.0.1'), 'listening')
  return { url: `http://127.0.0.1:${(desk.address() as AddressInfo).port}`, close: () => desk.close() }
}

export async function askSessionDesk(deskUrl: string, phone: string, deviceId: string): Promise<NewSession> {
  const answer = await fetch(`${deskUrl}/?${new URLSearchParams({ phone, deviceId })}`)
  if (!answer.ok) throw new Error(await answer.text())
  return answer.json()
}

export async function askPlaceOfPuzzle(deskUrl: string, ticket: string): Promise<number> {
  return Number(await (await fetch(`${deskUrl}/?${new URLSearchParams({ ticket })}`)).text())
}
