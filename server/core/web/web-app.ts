import { readFile, stat } from 'node:fs/promises'
import { extname, resolve, sep } from 'node:path'
import type { FastifyInstance, FastifyReply, FastifyRequest } from 'fastify'
import { compress, encodingFor, type Encoding } from './compression'
import { openToAnyone } from '../access'
import { notFound } from '../problem'

/** The app's start, and the links that people share: the app finds its way from there. */
export const appLinks = ['/', '/app/', '/app/inst/:id', '/app/hub/:sub/:id', '/app/mdac/:token', '/app/ref/:code']

/** Else another site could show the app in a frame and have people tap where they see something else. */
export const FRAMED_BY_ITSELF = "frame-ancestors 'self'"

const TEXT_TYPES: Readonly<Record<string, string>> = {
  '.html': 'text/html; charset=utf-8',
  '.js': 'text/javascript; charset=utf-8',
  '.css': 'text/css; charset=utf-8',
  '.json': 'application/json; charset=utf-8',
  '.webmanifest': 'application/manifest+json',
  '.svg': 'image/svg+xml',
}

/** Delivers the built app. The build has compressed its texts; for older browsers that is done at the first use. */
export function serveBuiltApp(app: FastifyInstance, appDir: string): void {
  const root = resolve(appDir)
  const compressed = new Map<string, Promise<Buffer>>()

  async function sendText(path: string, type: string, request: FastifyRequest, reply: FastifyReply) {
    const file = resolve(root, path)
    const info = file.startsWith(root + sep) ? await stat(file).catch(() => null) : null
    if (!info?.isFile()) throw notFound()
    const etag = `W/"${info.mtimeMs}-${info.size}"`
    reply.headers({ 'content-type': type, 'cache-control': cacheRuleOf(path), etag, vary: 'accept-encoding' })
    if (type === TEXT_TYPES['.html']) reply.header('content-security-policy', FRAMED_BY_ITSELF)
    if (request.headers['if-none-match'] === etag) return reply.code(304).send()
    const encoding = encodingFor(request)
    // Not after the path: the same file has any number of them, such as "/./a.js".
    const key = `${encoding} ${etag} ${file}`
    const body = compressed.get(key) ?? readCompressed(file, encoding)
    compressed.set(key, body)
    body.catch(() => compressed.delete(key))
    if (encoding !== 'identity') reply.header('content-encoding', encoding)
    return reply.send(await body)
  }

  for (const link of appLinks) {
    app.get(link, openToAnyone, (request, reply) => sendText('index.html', TEXT_TYPES['.html']!, request, reply))
  }
  app.get<{ Params: { '*': string } }>('/*', openToAnyone, (request, reply) => {
    const path = request.params['*']
    const type = TEXT_TYPES[extname(path)]
    if (type) return sendText(path, type, request, reply)
    return reply.header('cache-control', cacheRuleOf(path)).sendFile(path, root, { cacheControl: false })
  })
}

async function readCompressed(file: string, encoding: Encoding): Promise<Buffer> {
  const built = encoding === 'br' && (await readFile(`${file}.br`).catch(() => null))
  return built || compress(await readFile(file), encoding, 'file')
}

/** The build names what lies in "assets" after its content. */
function cacheRuleOf(path: string): string {
  return path.startsWith('assets/') ? 'public, max-age=31536000, immutable' : 'no-cache'
}
