import { existsSync, readdirSync, readFileSync } from 'node:fs'
import { join } from 'node:path'
import { expect, test } from 'vitest'
import { demoAccounts } from '../demo/accounts'
import { projectDir } from './project'
import { collectRoutes, openTestServer } from './test-server'

type Caller = keyof typeof demoAccounts | 'guest'

const routes = collectRoutes()
const { api, as } = await openTestServer()

const callers = ['guest', ...Object.keys(demoAccounts)] as Caller[]
const signIn = (caller: Caller) => (caller === 'guest' ? {} : as(caller))
const withIds = (url: string, id: string) => url.replace(/:\w+|\*/g, id)

/** Who gets past the door; the first match holds. A route that opens itself to more people must be named here. */
const doors: readonly [route: RegExp, admitted: readonly Caller[]][] = [
  [/^\w+ \/user\/mdac\/invite\/:token/, callers],
  [/^\w+ \/(auth|captcha|dev|uploads|exchange-rate)\//, callers],
  [/^\w+ \/mdac\/(?!(idcard|schedule)-ocr)/, callers],
  [/^GET \/(terms|privacy|app\/\w+|teaching-material-templates|textbook-presets|travel-packing\/preset)$/, callers],
  [/^GET \/(hub|institutions)\/(public(\/:id(\/reviews)?)?|app-options)$/, callers],
  [/^GET \/cs\/(service-hours|smart-replies)$/, callers],
  [/^\w+ \/cefr\/(bands|bank-categories|guest-ticket|local-bank|tts|speech|gse)/, callers],
  [/^\w+ \/media\/(sign|store|capabilities|region-hint)$/, callers],
  [/^\w+ \/user\//, callers.slice(1)],
  [/^\w+ \/merchant\//, ['merchant', 'supervisor', 'admin']],
  [/^\w+ \/admin\/hub\//, ['supervisor', 'sportSupervisor', 'admin']],
  [/^\w+ \/admin\/teaching-material-templates(\/:id)?$/, ['supervisor', 'sportSupervisor', 'admin']],
  [/^POST \/admin\/institutions\/image\/upload$/, ['supervisor', 'sportSupervisor', 'admin']],
  [/^(GET|POST) \/admin\/institutions(\/:id)?$/, ['supervisor', 'admin']],
  [
    /^\w+ \/admin\/institutions\/(\w+\/upload|:id\/(draft|publish|withdraw-review|gallery-video\/.+))$/,
    ['supervisor', 'admin'],
  ],
  [/^\w+ \/admin\//, ['admin']],
]

test('routes of staff, merchants and users refuse everybody else', { timeout: 60_000 }, async () => {
  expect(routes.length).toBeGreaterThan(200)
  const letIn: string[] = []
  for (const caller of callers) {
    const headers = signIn(caller)
    for (const { method, url } of routes) {
      const admitted = doors.find(([route]) => route.test(`${method} ${url}`))?.[1] ?? callers.slice(1)
      if (admitted.includes(caller)) continue
      const { statusCode } = await api.inject({ method, url: withIds(url, '1'), headers })
      if (statusCode !== (caller === 'guest' ? 401 : 403)) letIn.push(`${caller} ${method} ${url}: ${statusCode}`)
    }
  }
  expect(letIn).toEqual([])
})

/** The names that the server reads from a request. */
function inputNames(readers = 'optional|text|number|wholeNumber|flag|oneOf|matching|list|record'): string[] {
  const folder = join(projectDir, 'server')
  const reader = new RegExp(`(\\w+): (?:${readers})\\(`, 'g')
  const files = readdirSync(folder, { recursive: true, encoding: 'utf8' }).filter(file => file.endsWith('.ts'))
  const sources = files.map(file => readFileSync(join(folder, file), 'utf8')).join('')
  return [...new Set(Array.from(sources.matchAll(reader), ([, name]) => name!))]
}

const names = inputNames()
const everyField = (value: unknown) => JSON.stringify(Object.fromEntries(names.map(name => [name, value])))
const everyParameter = (...values: string[]) => names.flatMap(name => values.map(v => `${name}=${v}`)).join('&')

const malformed: readonly { id: string; payload?: string; query?: string }[] = [
  { id: '1' },
  { id: '-1', payload: 'null', query: everyParameter('-1') },
  { id: '9'.repeat(30), payload: '{"cut', query: everyParameter('a', 'b') },
  { id: 'x%00%2F..', payload: '[]' },
  { id: '1', payload: everyField(Number.MAX_SAFE_INTEGER), query: everyParameter(String(Number.MAX_SAFE_INTEGER)) },
  { id: '1', payload: everyField({ toString: null }) },
  { id: '1', payload: everyField([{ id: [] }]) },
]

test('no route fails on malformed input, whoever calls', { timeout: 120_000 }, async () => {
  const failed = new Set<string>()
  for (const caller of callers) {
    let headers = signIn(caller)
    for (const { method, url } of routes) {
      for (const { id, payload, query = '' } of malformed) {
        const { statusCode } = await api.inject({
          method,
          url: `${withIds(url, id)}?${method === 'GET' ? query : ''}`,
          headers: { ...headers, ...(payload && { 'content-type': 'application/json' }) },
          payload,
        })
        if (statusCode >= 500) failed.add(`${method} ${url}`)
        // The call may have ended the session.
        if (statusCode === 401) headers = signIn(caller)
        if (statusCode === 401 || statusCode === 403) break
      }
    }
    // An account that had locked itself out would have been refused everywhere, and proved nothing.
    if (caller !== 'guest') expect((await api.inject({ url: '/user/mdac/travelers', headers })).statusCode).toBe(200)
  }
  expect([...failed]).toEqual([])
})

/** Linux tells how long this thread has worked, in ns. What other threads do for it doesn't count. */
const WORK_OF_THIS_THREAD = '/proc/thread-self/schedstat'
const workedMs = () => Number(readFileSync(WORK_OF_THIS_THREAD, 'utf8').split(' ')[0]) / 1e6
const MOST_MS = 250

test.skipIf(!existsSync(WORK_OF_THIS_THREAD))(
  'no call with a long text holds up all the others',
  { timeout: 120_000 },
  async () => {
    const texts = Object.fromEntries(inputNames('text').map(name => [name, 'a好'.repeat(250)]))
    const slow = new Set<string>()
    for (const caller of ['parent', 'admin'] as const) {
      for (const { method, url } of routes) {
        const cost = async () => {
          const before = workedMs()
          const input = method === 'GET' ? { query: texts } : { payload: texts }
          // A test server would read the whole answer as text.
          const answer = await api.inject({
            method,
            url: withIds(url, '1'),
            headers: as(caller),
            ...input,
            payloadAsStream: true,
          })
          answer.stream().resume()
          return workedMs() - before
        }
        // The first call may have had its code compiled.
        if ((await cost()) > MOST_MS && (await cost()) > MOST_MS) slow.add(`${method} ${url}`)
      }
    }
    expect([...slow]).toEqual([])
  },
)
