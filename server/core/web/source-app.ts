import { readFile } from 'node:fs/promises'
import type { IncomingMessage, Server } from 'node:http'
import { join, resolve } from 'node:path'
import type { FastifyInstance } from 'fastify'
import { openToAnyone } from '../access'
import { notFound } from '../problem'
import { projectDir } from '../project'
import { appLinks, FRAMED_BY_ITSELF } from './web-app'

/** Delivers the app straight from its sources, and each change of the code as it is made. */
export async function serveSourceApp(app: FastifyInstance, dataDir: string): Promise<void> {
  leaveViteSockets(app.server)
  // Loaded here, since it takes longer than all the rest of the server.
  const { createServer } = await import('vite')
  const vite = await createServer({
    root: projectDir,
    appType: 'custom',
    server: {
      middlewareMode: true,
      ws: { server: app.server },
      // Neither the database nor anything else beside the app's own sources is for the browser.
      fs: { allow: ['src', 'node_modules'] },
      watch: { ignored: [`${resolve(dataDir)}/**`] },
    },
  })
  app.addHook('onClose', () => vite.close())

  for (const link of appLinks) {
    app.get(link, openToAnyone, async (_request, reply) => {
      const page = await readFile(join(projectDir, 'index.html'), 'utf8')
      reply.header('content-security-policy', FRAMED_BY_ITSELF)
      return reply.type('text/html').send(await vite.transformIndexHtml('/', page))
    })
  }
  app.get('/*', openToAnyone, (request, reply) => {
    reply.hijack()
    vite.middlewares(request.raw, reply.raw, () => {
      const { status, code, texts } = notFound()
      reply.raw.writeHead(status, { 'content-type': 'application/json' })
      reply.raw.end(JSON.stringify({ error: code, message: texts[0] }))
    })
  })
}

/** The API answers every socket that it hears of, so it must not hear of those by which Vite tells of changes. */
function leaveViteSockets(server: Server): void {
  const listeners = server.listeners('upgrade') as ((request: IncomingMessage, ...rest: unknown[]) => void)[]
  server.removeAllListeners('upgrade')
  server.on('upgrade', (request: IncomingMessage, ...rest: unknown[]) => {
    if (request.headers['sec-websocket-protocol']?.startsWith('vite-')) return
    for (const listener of listeners) listener(request, ...rest)
  })
}
