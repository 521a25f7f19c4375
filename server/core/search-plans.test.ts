import { setImmediate } from 'node:timers/promises'
import Database from 'better-sqlite3'
import { expect, test } from 'vitest'
import { Users } from '../account/records'
import { demoAccounts } from '../demo/accounts'
import { pageCalls } from './page-calls'
import { openTestServer } from './test-server'

/** They grow with the number of families. */
const LARGE = [
  'assessment-results',
  'content-lists',
  'conversations',
  'credentials',
  'enrollment-orders',
  'identities',
  'learner-profiles',
  'messages',
  'occurrences',
  'owned-files',
  'push-phones',
  'refresh-tokens',
  'reviews',
  'sessions',
  'system-messages',
  'travelers',
  'users',
]

const { api, as, services } = await openTestServer()

/** SQLite plans by its notes on the collections. From now on they tell of a thousand times as many documents. */
function pretendTown(): void {
  const database = new Database(services.db.file)
  database.function('grown', stat => String(stat).replace(/^\d+/, count => `${count}000`))
  database.exec('UPDATE sqlite_stat1 SET stat = grown(stat)')
  // The server reads them again with its next search after a change of the tables.
  database.exec('CREATE TABLE town (id)')
  database.close()
  services.db.collection(Users).get(1)
}

test('no search that somebody waits for reads a large collection from end to end', { timeout: 60_000 }, async () => {
  const call = async (caller: keyof typeof demoAccounts | 'guest', url: string, payload?: object) => {
    const headers = caller === 'guest' ? {} : as(caller)
    const answer = await api.inject({ method: payload ? 'POST' : 'GET', url: encodeURI(url), headers, payload })
    expect(answer.statusCode, `${caller} ${url}: ${answer.payload.slice(0, 200)}`).toBe(200)
    return answer.json()
  }
  for (const [caller, url] of pageCalls(services.db)) await call(caller, url)
  const { conversation } = await call('parent', '/cs/conversation/mine')
  await call('parent', `/cs/conversations/${conversation.id}/messages`, { content: '你好' })
  await call('agent', `/cs/conversations/${conversation.id}/messages`, { content: '您好', asAgent: true })
  await call('parent', '/user/enrollment-orders/sync', { items: [] })
  services.deletion.complete(demoAccounts.promoter.id)

  // Until then the server reads on from the state before.
  await setImmediate()
  pretendTown()
  const plans = services.db.searchPlans().filter(plan => LARGE.some(name => plan.startsWith(`${name}: `)))
  expect(plans.length).toBeGreaterThan(50)
  // A page of the newest reads only its own documents.
  const isNewestPage = (plan: string) => /" +ORDER BY id DESC LIMIT/.test(plan)
  const readsAll = (plan: string) => /: SCAN (?!.*USING (COVERING )?INDEX)/.test(plan)
  expect(plans.filter(plan => readsAll(plan) && !isNewestPage(plan))).toEqual([])
})
