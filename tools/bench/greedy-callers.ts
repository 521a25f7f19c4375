/**
 * Fifty families use the app, while an account, a guest and a merchant ask the server for the most that they can get, each
 * by 30 connections. Everybody shares this machine, so the figures are good only where nothing else runs.
 */
import { setTimeout } from 'node:timers/promises'
import sharp from 'sharp'
import type { AppServer } from '../../e2e/support/server'
import { newUser, Users } from '../../server/account/records'
import { demoAccounts } from '../../server/demo/accounts'
import { demoLearners } from '../../server/demo/learners'
import { AssessmentResults } from '../../server/level-test/result-records'
import { report, type Bench } from '../bench-kit'
import { callTogether, type Call, type Calling } from '../town-callers.mjs'

const FAMILIES = 50
const CONNECTIONS = 30
const LOAD_MS = 10_000
/**
 * The greedy callers start this long before the families and keep calling for about as long after
 * them.
 */
const HEAD_START_MS = 2000
/** Between two calls of a phone whose owner goes from page to page. */
const REST_MS = 100

/**
 * The same families are measured twice, first by themselves and then under load, so that the
 * greedy callers are what differs between the two sets of figures.
 */
export default async function (_bench: Bench, server: AppServer) {
  const families = familiesOf(server)
  await measure('alone', families)
  // Made after the first measurement, because this stores records and encodes a large picture,
  // which would disturb the families that should be alone.
  const greedy = [greedyAccount(server), greedyGuest(server), await greedyMerchant(server)]
  // Thirty entries of one caller object are thirty connections with the same address and token.
  // They run for 10,000 + 2 × 2000 = 14,000 ms: the families begin after 2000 ms and take 10,000,
  // so about 2000 ms of load remain when they finish.
  const attack = greedy.map(caller => callTogether(Array(CONNECTIONS).fill(caller), LOAD_MS + 2 * HEAD_START_MS))
  await setTimeout(HEAD_START_MS)
  await measure('beside greedy callers', families)
  await Promise.all(attack)
}

async function measure(name: string, families: readonly Calling[]): Promise<void> {
  const waits = (await callTogether(families, LOAD_MS)).flat().sort((a, b) => a - b)
  report(`Families ${name}: median wait`, waits)
  // Of 1000 waits this takes index 990, which nine longer or equal ones follow. The index stays
  // below the length, so it finds a value unless there are no waits at all.
  report(`Families ${name}: one call in a hundred`, waits[Math.floor(waits.length * 0.99)]!)
  report(`Families ${name}: longest wait`, waits.at(-1)!, { target: 1000 })
}

function tokenFor({ services }: AppServer, uid: number): string {
  // Begins a session directly in the server's services, so that no sign-in call is needed.
  return services.sessions.begin(uid, { id: '', label: '' }).token
}

const json = (method: string, path: string, value: unknown): Call => ({ path, method, body: JSON.stringify(value) })

function familiesOf(server: AppServer): Calling[] {
  const users = server.services.db.collection(Users)
  const paths = [
    '/',
    '/user/me',
    '/institutions/public?cards=1',
    '/institutions/public/101',
    '/institutions/public/101/reviews',
    '/hub/public?module=stay&sub=share-room',
    '/cs/conversations/threads',
    '/user/pending-reviews',
  ]
  const calls = [...paths.map(path => ({ path })), json('POST', '/user/enrollment-orders/sync', { items: [] })]
  return Array.from({ length: FAMILIES }, (_, at) => {
    // The index makes phone, name and address differ, so these are fifty accounts at fifty
    // addresses, whereas the connections of a greedy caller share one.
    const { id } = users.insert(newUser({ phone: `1390000${1000 + at}`, nickName: `家庭${at}` }))
    return { url: server.url, address: `198.51.100.${at}`, token: tokenFor(server, id), restMs: REST_MS, calls }
  })
}

/** Long lists, and the largest records that an account may keep. */
function greedyAccount(server: AppServer): Calling {
  const profileId = demoLearners.daughter.id
  const details = Array.from({ length: 6000 }, (_, at) => ({ stem: `apple ${at}`, a: 1, b: '' }))
  const results = server.services.db.collection(AssessmentResults)
  // Sixteen results of 6000 details each belong to one profile, so the call for its results
  // further down concerns at least 96,000 details.
  for (let at = 1; at <= 16; at++) results.insert({ profileId, finishedAt: at, result: { score: 1, details } })
  const travelers = Array.from({ length: 500 }, (_, at) => ({
    profileKey: `${at}`,
    form: { name: 'a' },
    updatedAt: at,
  }))
  const order = { status: 'pending', type: 'institution', productId: '101', title: 'a' }
  // Each item has its own id and class key, so these are a thousand different orders and not
  // repeats of one.
  const items = Array.from({ length: 1000 }, (_, at) => ({ ...order, id: `${at}`, classKey: `none ${at}` }))
  const calls = [
    json('PUT', '/user/mdac/travelers', { travelers }),
    json('POST', '/user/enrollment-orders/sync', { items }),
    { path: `/cefr/profiles/${profileId}/results` },
    json('POST', '/media/sign', Array(99_000).fill([])),
  ]
  return {
    url: server.url,
    address: '192.0.2.1',
    token: tokenFor(server, demoAccounts.parent.id),
    isGreedy: true,
    calls,
  }
}

function greedyGuest({ url }: AppServer): Calling {
  const calls = [
    json('POST', '/nowhere', Array(1_300_000).fill([])),
    json('POST', '/user/me', Array(33_000).fill([])),
    { path: '/institutions/public' },
  ]
  return { url, address: '192.0.2.2', isGreedy: true, calls }
}

/** Uploads the largest pictures, and asks for small copies that nobody has asked for yet. */
async function greedyMerchant(server: AppServer): Promise<Calling> {
  const { url, services } = server
  const size = { width: 8192, height: 6144, channels: 3, background: '#123' } as const
  const picture = await sharp({ create: size }).jpeg({ progressive: true }).toBuffer()
  const keys = Array.from({ length: 20 }, (_, at) => `institutions/large-${at}.jpg`)
  for (const key of keys) services.media.put(key, picture)
  // Twenty keys in two variants ask for forty signed addresses. They are signed here, before the
  // load begins, so that the callers go straight to the copies.
  const copies = ['list', 'gallery'].map(async variant => {
    const headers = { 'content-type': 'application/json' }
    const body = JSON.stringify({ keys, variant })
    const answer = await fetch(`${url}/media/sign`, { method: 'POST', headers, body })
    const { items } = (await answer.json()) as { items: { signed: string }[] }
    return items.map(({ signed }) => ({ path: signed.slice(url.length) }))
  })
  const form = new FormData()
  // The 14 million zero bytes follow the picture, so the file grows without a change to the JPEG
  // in front of them.
  form.append('file', new Blob([new Uint8Array(picture), new Uint8Array(14_000_000)]), 'a.jpg')
  // As a blob the form is encoded once for all uploads, and the blob's type keeps the multipart
  // boundary that is needed to split the body again.
  const upload = { path: '/merchant/institutions/image/upload', method: 'POST', body: await new Response(form).blob() }
  // An upload follows each copy, so forty copies become eighty calls.
  const calls = (await Promise.all(copies)).flat().flatMap(copy => [copy, upload])
  return { url, address: '192.0.2.3', token: tokenFor(server, demoAccounts.merchant.id), isGreedy: true, calls }
}
