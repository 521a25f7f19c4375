/** Another server, as far as the app can tell: it stands before the real one and knows none of `server/additions.ts`. */
import { createServer, request, type IncomingMessage, type RequestOptions } from 'node:http'
import type { AddressInfo } from 'node:net'
import { buffer } from 'node:stream/consumers'
import { WebSocket, WebSocketServer } from 'ws'
import { addedPaths, additions } from '../../server/additions'

interface PlainServer {
  readonly url: string
  stop(): void
}

export async function startPlainServer(realUrl: string): Promise<PlainServer> {
  const { port: realPort } = new URL(realUrl)
  const server = createServer(async (asked, answer) => {
    const { pathname, searchParams } = new URL(asked.url!, realUrl)
    if (addedPaths.some(path => path.test(pathname))) return void answer.writeHead(404).end('{}')
    for (const name of addedTo(pathname, 'parameters')) searchParams.delete(name)
    // A phone or a server that is stopped leaves in the middle of a message.
    const body = await withoutAdditions(asked, pathname).catch(() => null)
    if (!body) return void answer.destroy()
    // Packed answers can't be read, and a kept one would be the real server's.
    const {
      'accept-encoding': _packed,
      'if-none-match': _kept,
      'transfer-encoding': _pieces,
      ...headers
    } = asked.headers
    const options: RequestOptions = {
      port: realPort,
      method: asked.method,
      path: `${pathname}?${searchParams}`,
      headers: { ...headers, ...(body.length > 0 && { 'content-length': body.length }) },
    }
    request(options, async got => {
      const { etag: _etag, 'transfer-encoding': _chunked, ...kept } = got.headers
      const content = await withoutAdditions(got, pathname).catch(() => null)
      if (!content) return void answer.destroy()
      answer.writeHead(got.statusCode!, { ...kept, ...(content.length > 0 && { 'content-length': content.length }) })
      answer.end(content)
    })
      .on('error', () => answer.destroy())
      .end(body)
  })
  const sockets = new WebSocketServer({ server })
  sockets.on('connection', (phone, { url, headers }) => {
    const { pathname } = new URL(url!, realUrl)
    const real = new WebSocket(`ws://127.0.0.1:${realPort}${url}`, { origin: headers.origin })
    const opened = new Promise(resolve => real.once('open', resolve))
    phone.on('message', async data => {
      await opened
      real.send(String(data))
    })
    real.on('message', data => phone.send(strip(String(data), pathname)))
    real.on('close', () => phone.close()).on('error', () => phone.close())
    phone.on('close', () => real.close())
  })
  await new Promise<void>(resolve => server.listen(0, '127.0.0.1', resolve))
  return {
    url: `http://127.0.0.1:${(server.address() as AddressInfo).port}`,
    stop() {
      sockets.close()
      for (const phone of sockets.clients) phone.terminate()
      server.closeAllConnections()
      server.close()
    },
  }
}

async function withoutAdditions(message: IncomingMessage, path: string): Promise<Buffer> {
  const content = await buffer(message)
  const isJson = message.headers['content-type']?.includes('json')
  return isJson && content.length > 0 ? Buffer.from(strip(content.toString(), path)) : content
}

function strip(json: string, path: string): string {
  const fields = new Set(addedTo(path, 'fields'))
  return JSON.stringify(JSON.parse(json, (name, value: unknown) => (fields.has(name) ? undefined : value)))
}

function addedTo(path: string, kind: 'parameters' | 'fields'): readonly string[] {
  return additions.flatMap(addition => (addition.at.test(path) && addition[kind]) || [])
}
