import { readdir } from 'node:fs/promises'
import { join } from 'node:path'
import { promisify } from 'node:util'
import multipart from '@fastify/multipart'
import staticFiles from '@fastify/static'
import websocket from '@fastify/websocket'
import fastify, { type FastifyInstance, type FastifyRequest } from 'fastify'
import { checkAccess } from './access'
import { compressAnswers } from './web/compression'
import { defineSetting } from './documents'
import { answerProblems, ApiProblem, tooLarge } from './problem'
import { projectDir } from './project'
import type { DemoContent, Routes, Services } from './services'
import { Turns } from './turns'

const BODY_LIMIT = 4 * 1024 * 1024
/** For those who aren't signed in, unless the route has a limit of its own. */
const GUEST_BODY_LIMIT = 100_000
/** A video of 500 MB on a slow line. */
const LONGEST_UPLOAD_MS = 60 * 60_000
/** As long as a phone waits for a photo that it sends as text. */
const LONGEST_JSON_MS = 2 * 60_000
/** Frames of a phone are short; larger ones would be kept in memory until they end. */
const MOST_SOCKET_BYTES = 4096
/** Far more than any record needs, and far less than what the database and recursive code give up at. */
const MAX_NESTING = 64
/** Texts are read at once, but a million tiny values take a second. */
const MAX_VALUES = 200_000

/** The API: everything but the app's own files. */
export async function createApi(services: Services): Promise<FastifyInstance> {
  const api = fastify({
    bodyLimit: BODY_LIMIT,
    forceCloseConnections: true,
    trustProxy: [...services.trustedProxies],
    requestTimeout: LONGEST_UPLOAD_MS,
  })
  // A browser must not guess that an upload or an answer is a page.
  api.addHook('onRequest', async (_request, reply) => void reply.header('x-content-type-options', 'nosniff'))
  const turns = new Turns()
  endSlowBodies(api)
  readJsonBodies(api, turns)
  api.addHook('preValidation', async request => {
    // Opening a socket takes no work.
    if (!request.ws) await turns.take(request)
  })
  compressAnswers(api)
  answerProblems(api)
  await api.register(websocket, { options: { maxPayload: MOST_SOCKET_BYTES } })
  await api.register(multipart)
  await api.register(staticFiles, { serve: false })
  checkAccess(api, services)
  services.expiry.runWith(api)
  for (const [subject, file] of await routeFiles()) {
    const { default: routes } = (await import(`../${subject}/${file}.ts`)) as { default: Routes }
    // A scope of its own, so that a hook of one family does not reach the others.
    await api.register(async scope => routes(scope, services))
  }
  services.expiry.endBy(() => services.db.emptyLog())
  services.db.measure()
  return api
}

const FilledWith = defineSetting('demo-content', { files: [] as string[], isForFamilies: false })

/** What every site begins with. All other demo content is invented. */
const NEEDED_CONTENT = ['options', 'question-banks']

/**
 * Runs what this database has not been filled with yet. One that was opened for real families once gets no invented
 * content any more, however it is started later.
 */
export async function fillWithDemoContent(services: Services, { isForFamilies = false } = {}): Promise<void> {
  const { db } = services
  const filled = db.read(FilledWith)
  // On a full disk a start must write nothing.
  if (isForFamilies && !filled.isForFamilies) {
    filled.isForFamilies = true
    db.write(FilledWith, filled)
  }
  for (const file of filled.isForFamilies ? NEEDED_CONTENT : await modulesIn('demo')) {
    if (filled.files.includes(file)) continue
    const { default: fill } = (await import(`../demo/${file}.ts`)) as { default: DemoContent }
    db.transaction(() => {
      fill(services)
      filled.files.push(file)
      db.write(FilledWith, filled)
    })
  }
}

/** Every "routes.ts" and "…-routes.ts" in the folder of a subject. */
async function routeFiles(): Promise<[subject: string, file: string][]> {
  const found: [string, string][] = []
  for (const entry of await readdir(join(projectDir, 'server'), { withFileTypes: true })) {
    if (!entry.isDirectory()) continue
    for (const file of await modulesIn(entry.name)) if (/(^|-)routes$/.test(file)) found.push([entry.name, file])
  }
  return found
}

async function modulesIn(folder: string): Promise<string[]> {
  const files = await readdir(join(projectDir, 'server', folder))
  return files.flatMap(file => /^([\w-]+)\.ts$/.exec(file)?.[1] ?? []).sort()
}

/** A request that never ends would be held for good. Files get the time that they need. */
function endSlowBodies(api: FastifyInstance): void {
  api.addHook('preParsing', async ({ raw, method, headers }) => {
    if (method === 'GET' || headers['content-type']?.startsWith('multipart/')) return
    const timer = setTimeout(() => raw.destroy(), LONGEST_JSON_MS)
    raw.once('close', () => clearTimeout(timer)).once('end', () => clearTimeout(timer))
  })
}

/** A call without anything to say may come with the JSON type and no body. */
function readJsonBodies(api: FastifyInstance, turns: Turns): void {
  const parse = promisify(api.getDefaultJsonParser('error', 'error'))
  const isTooLong = ({ user, routeOptions }: FastifyRequest, bytes: number) =>
    !user && bytes > GUEST_BODY_LIMIT && routeOptions.bodyLimit === BODY_LIMIT
  api.addHook('preParsing', async (request, reply) => {
    const { 'content-type': type, 'content-length': length } = request.headers
    if (!type?.startsWith('application/json') || !isTooLong(request, Number(length ?? 0))) return
    // Else the rest of it would still be received.
    reply.header('connection', 'close')
    throw tooLarge()
  })
  api.addContentTypeParser('application/json', { parseAs: 'buffer' }, async (request: FastifyRequest, body: Buffer) => {
    if (body.length === 0) return {}
    // Not every request says how long it is.
    if (isTooLong(request, body.length)) throw tooLarge()
    await turns.take(request)
    if (hasMoreValues(body, MAX_VALUES)) throw tooLarge()
    const value: unknown = await parse(request, body.toString())
    if (isNestedDeeper(value, MAX_NESTING)) throw nestedTooDeeply
    return value
  })
}

/** Before any of them is read. Punctuation in texts counts too. */
function hasMoreValues(json: Buffer, max: number): boolean {
  const [comma, list, record] = Buffer.from(',[{')
  let count = 0
  for (let at = 0; at < json.length && count <= max; at++) {
    if (json[at] === comma || json[at] === list || json[at] === record) count++
  }
  return count > max
}

function isNestedDeeper(value: unknown, levels: number): boolean {
  if (typeof value !== 'object' || value === null) return false
  return (
    levels === 0 ||
    (Array.isArray(value) ? value : Object.values(value)).some(inner => isNestedDeeper(inner, levels - 1))
  )
}

const nestedTooDeeply = new ApiProblem(400, 'INVALID_INPUT', ['内容层级过深', 'This is nested too deeply'])
