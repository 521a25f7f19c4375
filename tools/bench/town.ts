/**
 * A town with ten times the demo content beside the demo content itself: what pages load, fifty families at once, and the
 * home tab. The machine counts in both, so compare the two rather than trust a figure.
 * `TARNWELL_TOWN=large npm run bench -- town` takes a town of 50,000 accounts instead, which needs 8 GB of disk.
 */
import { join } from 'node:path'
import type { Page } from 'playwright-core'
import { startAppServer, type AppServer } from '../../e2e/support/server'
import { Users } from '../../server/account/records'
import { pageCalls, type Caller } from '../../server/core/page-calls'
import { demoAccounts } from '../../server/demo/accounts'
import { openBench, repeat, report, type Bench } from '../bench-kit'
import { fillTown, type TownSize } from '../town'
import { callTogether, timeCall } from '../town-callers.mjs'

const ROUNDS = 7
const FAMILIES = 50
const AGENTS = 10
const LOAD_MS = 8000
const SLOWEST_SHOWN = 12

const isLarge = process.env.TARNWELL_TOWN === 'large'
const size: TownSize = isLarge ? 'large' : 'ten'

/**
 * Compares the two servers in three ways: single calls, calls under load, and the home tab in a
 * browser. The town is stopped at the end even when one of these fails.
 */
export default async function (demoPhone: Bench, demo: AppServer, runDir: string) {
  const town = await startAppServer(runDir, { signInAlerts: false })
  try {
    fillTown(town.services, size)
    // So that it measures its collections again.
    await town.stop()
    await town.start()
    await compareCalls(demo, town)
    // Both servers are loaded by families alone first, and then by families with agents beside
    // them.
    for (const agents of [0, AGENTS]) await compareLoad(demo, town, agents)

    const townPhone = await openBench(town.url, join(runDir, 'browser-of-town'))
    // The browser is closed whether or not the comparison succeeds, and before the server that it
    // uses stops.
    await compareHome(demoPhone, townPhone).finally(() => townPhone.phone.close())
  } finally {
    await town.stop()
  }
}

/**
 * Sorts a copy, so the caller's list keeps its order. Of 7 values it takes index 3, the middle
 * one; of an even number, the upper of the two in the middle.
 */
const median = (values: readonly number[]) => [...values].sort((a, b) => a - b)[values.length >> 1]!
/**
 * The value at which the slowest tenth begins: index 90 of 100 sorted values.
 */
const slowestTenth = (values: readonly number[]) => [...values].sort((a, b) => a - b)[Math.floor(values.length * 0.9)]!

function tokenFor({ services }: AppServer, uid: number): string {
  return services.sessions.begin(uid, { id: '', label: '' }).token
}

async function compareCalls(demo: AppServer, town: AppServer): Promise<void> {
  const servers = [demo, town]
  // A guest has an empty list, so looking up either server in it gives undefined, and the call
  // goes without a token. The others have one token for each server, in the order of `servers`.
  const tokenOf = new Map<Caller, (string | undefined)[]>([['guest', []]])
  for (const [caller, { id }] of Object.entries(demoAccounts)) {
    tokenOf.set(
      caller as Caller,
      servers.map(server => tokenFor(server, id)),
    )
  }
  const found: { name: string; ms: number; factor: number }[] = []
  // The calls are listed from the demo server's records and put to both servers, so the town must
  // hold the same demo content for the times to be comparable.
  for (const [caller, path] of pageCalls(demo.services.db)) {
    const times: [number[], number[]] = [[], []]
    // Runs 8 rounds and leaves out round 0, in which a server may still have to fill its caches,
    // so each median is of 7 times. Both servers are called in each round, so a slow moment of the
    // machine is likely to touch both.
    for (let round = 0; round <= ROUNDS; round++) {
      for (const [at, server] of servers.entries()) {
        const ms = await timeCall({ url: server.url, token: tokenOf.get(caller)![at] }, { path })
        if (round > 0) times[at]!.push(ms)
      }
    }
    // The first median is the demo server's and the second the town's: 10 ms and 30 ms give a
    // factor of 3.
    const [before, ms] = times.map(median) as [number, number]
    found.push({ name: `${caller} ${path}`, ms, factor: ms / before })
  }
  found.sort((a, b) => b.ms - a.ms)
  console.log(
    `  The ${SLOWEST_SHOWN} slowest of ${found.length} calls in the town, and how many times as long as with the demo content`,
  )
  for (const { name, ms, factor } of found.slice(0, SLOWEST_SHOWN)) {
    console.log(`    ${name.padEnd(56)} ${ms.toFixed(0).padStart(5)} ms  × ${factor.toFixed(1)}`)
  }
}

const WHAT_FAMILIES_DO = [
  '/user/me',
  '/institutions/public/101',
  '/cs/unread-count',
  '/institutions/public/101/reviews',
  '/user/notifications/summary',
  '/hub/public?module=stay&sub=share-room',
  '/cs/conversations/threads',
  '/institutions/public/102',
  '/user/pending-reviews',
]
const WHAT_AGENTS_DO = ['/cs/agent/inbox?status=new&limit=50', '/cs/agent/inbox/counts', '/cs/unread-count']

/** Each begins at another of its calls. With each twentieth, a family's phone also syncs its orders. */
function callingAs(server: AppServer, uid: number, paths: readonly string[]) {
  // For nine paths this makes 180 numbers in a row, starting at the account's id. Account 101
  // begins at 101 % 9 = 2, the third path. Nine of the 180 numbers divide by 20, so a family gets
  // 189 calls in all.
  const calls = Array.from({ length: 20 * paths.length }, (_, at) => at + uid).flatMap(at => {
    const sync = { path: '/user/enrollment-orders/sync', body: JSON.stringify({ items: [] }) }
    const call = { path: paths[at % paths.length]! }
    // Families are told from agents by the array itself, not by what it holds, so a copy of the
    // list would get no syncs.
    return paths === WHAT_FAMILIES_DO && at % 20 === 0 ? [call, sync] : [call]
  })
  return { url: server.url, token: tokenFor(server, uid), calls }
}

async function underLoad(server: AppServer, agents: number) {
  // Picks accounts that nothing keeps from ordinary use, such as a password that must be changed
  // or a deletion that is due.
  const ready = { isCsAgent: false, needsPhoneReverify: false, mustChangePassword: false, deletionDueAt: null }
  const families = server.services.db.collection(Users).find({ role: 'user', ...ready }, { limit: FAMILIES })
  const everybody = [
    ...Array.from({ length: FAMILIES }, (_, at) =>
      callingAs(server, families[at % families.length]!.id, WHAT_FAMILIES_DO),
    ),
    ...Array.from({ length: agents }, () => callingAs(server, demoAccounts.agent.id, WHAT_AGENTS_DO)),
  ]
  // The families come first in the list, so the slice keeps their times and drops those of the
  // agents, who are there as load.
  const times = (await callTogether(everybody, LOAD_MS)).slice(0, FAMILIES).flat()
  // Counts the families' calls over the whole load: 4000 calls in 8000 ms are 500 a second.
  return { perSecond: (1000 * times.length) / LOAD_MS, slowest: slowestTenth(times) }
}

async function compareLoad(demo: AppServer, town: AppServer, agents: number): Promise<void> {
  // One server after the other, because both share this machine and would slow each other down.
  const before = await underLoad(demo, agents)
  const now = await underLoad(town, agents)
  const who = `${FAMILIES} families${agents ? `, ${agents} agents` : ''}`
  report(`${who}: calls a second, demo content`, before.perSecond, { unit: '' })
  report(`${who}: calls a second, town`, now.perSecond, { unit: '' })
  // With 500 calls a second on the demo content and 400 in the town, this reports 80 %.
  report(`${who}: of those with the demo content`, (100 * now.perSecond) / before.perSecond, { unit: '%' })
  report(`${who}: slowest tenth in the town`, now.slowest, { target: 200 })
}

async function compareHome(demo: Bench, town: Bench): Promise<void> {
  for (const [name, { open }] of Object.entries({ 'demo content': demo, town })) {
    const visits = await repeat(5, async () => {
      const page = await open('/', 4000)
      const visit = await readVisit(page)
      await page.close()
      return visit
    })
    // The first visit stands apart from the four later ones, which can use what the browser has
    // stored by then.
    const [first, ...later] = visits
    report(`Home list, ${name}, first visit`, first!.list, { target: 1500 })
    report(
      `Home list, ${name}, later visits`,
      later.map(({ list }) => list),
      { target: 900 },
    )
    report(`Longest task, ${name}, first visit`, first!.task, { target: 200 })
    report(
      `Longest task, ${name}, later visits`,
      later.map(({ task }) => task),
      { target: 200 },
    )
  }
}

function readVisit(page: Page): Promise<{ list: number; task: number }> {
  return page.evaluate(async () => {
    const tasks = await new Promise<PerformanceEntryList>(resolve => {
      // The tasks are over when this runs, and `buffered` hands them to the observer afterwards.
      new PerformanceObserver(list => resolve(list.getEntries())).observe({ type: 'longtask', buffered: true })
      // Without a long task the observer is not called, so an empty list ends the wait after half
      // a second. If the observer was quicker, this changes nothing.
      setTimeout(() => resolve([]), 500)
    })
    const list = performance.getEntriesByName('home list')[0]?.startTime ?? NaN
    // The 0 stands for a visit without long tasks, where the maximum of nothing would be
    // -Infinity.
    return { list, task: Math.max(0, ...tasks.map(({ duration }) => duration)) }
  })
}
