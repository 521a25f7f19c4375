import { createServer, type IncomingMessage } from 'node:http'
import type { AddressInfo } from 'node:net'
import { buffer } from 'node:stream/consumers'
import type { Page } from 'playwright-core'
import { expect, onTestFinished, test } from 'vitest'
import { WebSocketServer } from 'ws'
import { openPhone, setOnline } from '../support/harness'

interface Received {
  method: string
  url: string
  headers: IncomingMessage['headers']
  body: string
}

/** A server that the app knows nothing of. It keeps what arrives, and never answers a POST of JSON. */
async function startStranger() {
  const received: Received[] = []
  const server = createServer(async (request, response) => {
    const { method = '', url = '', headers } = request
    response.setHeader('Access-Control-Allow-Origin', '*')
    response.setHeader('Access-Control-Allow-Headers', 'authorization, content-type')
    response.setHeader('Access-Control-Allow-Methods', 'PUT')
    if (method === 'OPTIONS') return response.end()
    const body = await buffer(request).catch(() => null)
    if (!body) return
    received.push({ method, url, headers, body: body.toString('latin1') })
    if (method === 'POST' && headers['content-type'] === 'application/json') return
    response.statusCode = method === 'GET' ? 418 : 200
    response.end('{"ok":true}')
  })
  const sockets = new WebSocketServer({ server })
  sockets.on('connection', socket => socket.on('message', text => socket.send(`heard ${text}`)))
  await new Promise<void>(resolve => server.listen(0, '127.0.0.1', resolve))
  onTestFinished(() => {
    sockets.close()
    server.closeAllConnections()
    server.close()
  })
  return { received, url: `http://127.0.0.1:${(server.address() as AddressInfo).port}/echo` }
}

async function openLines(url: string, path = '/#/dev/lines'): Promise<Page> {
  const page = await openPhone({ path })
  await page.getByRole('textbox').fill(url)
  return page
}

/** Uploads of this page take their time: 100 KB a second. */
async function slowDown(page: Page): Promise<void> {
  const session = await page.context().newCDPSession(page)
  const conditions = { offline: false, latency: 0, downloadThroughput: -1, uploadThroughput: 100_000 }
  await session.send('Network.emulateNetworkConditions', conditions)
}

const tap = (page: Page, name: string | RegExp) => page.getByRole('button', { name }).click()
const heard = (page: Page, text: string) => page.locator('.log li', { hasText: text }).first().waitFor()

test('requests: any status answers, silence and cut lines fail with known texts', async () => {
  const { received, url } = await startStranger()
  const page = await openLines(url)
  await tap(page, 'GET')
  await heard(page, '"statusCode":418,"headers":{},"data":{"ok":true}')
  expect(received[0]).toMatchObject({ url: `/echo?page=1&q=${encodeURIComponent('吉隆坡')}` })
  await tap(page, 'POST')
  await heard(page, 'request:fail timeout')
  await setOnline(page, false)
  await page.getByText('none').waitFor()
  await tap(page, 'GET')
  await heard(page, 'request:fail network error')
})

test('uploads: the text fields go first, in their order; an upload can be ended', async () => {
  const { received, url } = await startStranger()
  const page = await openLines(url)
  await tap(page, /Upload/)
  await heard(page, '"statusCode":200')
  const parts = [...received[0]!.body.matchAll(/name="(\w+)"(?:; filename="[^"]+\.png")?/g)].map(part => part[1])
  expect(parts).toEqual(['uploadId', 'locale', 'file'])
  await slowDown(page)
  await tap(page, /Upload/)
  await tap(page, /Abort/)
  await heard(page, 'uploadFile:fail abort')
})

test.each([['On leaving'], ['200 KB']])('a request still leaves while the page closes: %s', async size => {
  const { received, url } = await startStranger()
  const page = await openLines(url)
  await tap(page, new RegExp(size))
  await slowDown(page)
  await page.goto('about:blank')
  await expect.poll(() => received.length).toBe(1)
  expect(received[0]).toMatchObject({ method: 'PUT', headers: { 'content-type': 'application/json' } })
  expect(JSON.parse(received[0]!.body).travelers).toMatch(/^x+$/)
})

test('sockets tell of their own close too', async () => {
  const { url } = await startStranger()
  const page = await openLines(url)
  await tap(page, /Open$/)
  await heard(page, 'socket: "open"')
  await tap(page, /Send/)
  await heard(page, 'heard {')
  await tap(page, /Close/)
  await heard(page, 'socket closed: [1000,"normal closure"]')
})

test('links arrive at the start and while the app runs', async () => {
  const page = await openPhone({ path: '/app/ref/AB12CD' })
  await page.waitForURL(/affiliate-promo/)
  await page.evaluate(() => (location.hash = '/dev/lines'))
  await page.getByText('/app/ref/AB12CD').waitFor()
  await page.evaluate(() => (location.hash = '/app/hub/sport/42'))
  await page.getByText('/app/hub/sport/42').waitFor({ state: 'attached' })
  await page.waitForURL(/hub-detail\?id=42/)
})
