/**
 * What the measurements in tools/bench/ share. A new one is a new file there:
 *
 *     export default async function ({ signInAs, open }: Bench) {
 *       await signInAs('parent')
 *       const page = await open('/#/pages/mine/mine')
 *       const ms = await timeFromTap(page.getByText('设置'), '.settings')
 *       report('From a tap to the settings', ms, { target: 100 })
 *     }
 */
import { chromium, type BrowserContext, type Locator, type Page } from 'playwright-core'
import type { AppServer } from '../e2e/support/server'
import { demoAccounts, demoPassword } from '../server/demo/accounts'
import { chromiumOptions } from './chromium.mjs'

const CPU_SLOWDOWN = 4
const FRONT_PAGE = '.page:not([class*=covered], [class*=leave])'
/** For this long after its first page the app is still busy with its start. */
export const START_UP_MS = 3000

export interface Bench {
  serverUrl: string
  /** Keeps what the app stores from one `open` to the next. */
  phone: BrowserContext
  /** Starts the app on the slowed CPU, and gives it `restMs` to come to rest. */
  open(path: string, restMs?: number): Promise<Page>
  /** The app is signed in at every later `open`. */
  signInAs(account: keyof typeof demoAccounts): Promise<void>
  /** From now on the server's list of schools has 300 rows. */
  listManySchools(): Promise<void>
}

/** The server is its own: `server.services` has the database, to be filled. More of them can be started in `runDir`. */
export type Measurement = (bench: Bench, server: AppServer, runDir: string) => Promise<void>

/** Else some rounds measure only how the browser tidies its memory, which it does a few seconds after a start. */
const NO_TIDYING = '--js-flags=--no-memory-reducer'

export async function openBench(serverUrl: string, profileDir: string): Promise<Bench> {
  const phone = await chromium.launchPersistentContext(profileDir, {
    ...(await chromiumOptions(['--use-fake-device-for-media-stream', NO_TIDYING])),
    viewport: { width: 390, height: 844 },
    deviceScaleFactor: 2,
    isMobile: true,
    hasTouch: true,
    locale: 'zh-CN',
    permissions: ['notifications'],
  })
  // tsx wraps named functions in this helper, also those that are sent to the page.
  await phone.addInitScript('globalThis.__name = value => value')

  async function open(path: string, restMs = 700): Promise<Page> {
    const page = await phone.newPage()
    const cpu = await phone.newCDPSession(page)
    await cpu.send('Emulation.setCPUThrottlingRate', { rate: CPU_SLOWDOWN })
    // A page that follows on an empty tab does not get the code that the browser has compiled at earlier starts.
    await page.goto('data:,')
    await page.goto(serverUrl + path)
    await page.waitForSelector(`${FRONT_PAGE} .app > :not(.topbar)`)
    await page.waitForTimeout(restMs)
    return page
  }

  async function signInAs(account: keyof typeof demoAccounts): Promise<void> {
    const page = await open('/#/subPkg/login/login')
    const front = page.locator(FRONT_PAGE)
    await front.getByRole('button', { name: '注册账号密码登录' }).click()
    await front.getByRole('textbox', { name: '手机号' }).fill(demoAccounts[account].phone)
    await front.getByText('请输入密码登录').waitFor()
    await front.getByRole('textbox', { name: '密码' }).fill(demoPassword)
    await front.getByRole('button', { name: '登录', exact: true }).click()
    await page.getByRole('button', { name: '同意', exact: true }).click()
    await page.getByText('登录成功').waitFor()
    // The session is written to the phone's storage a moment later.
    await page.waitForTimeout(1000)
    await page.close()
  }

  async function listManySchools(): Promise<void> {
    const { list } = (await (await fetch(`${serverUrl}/institutions/public?cards=1`)).json()) as {
      list: { id: number }[]
    }
    const many = Array.from({ length: 300 }, (_, index) => ({ ...list[index % list.length], id: index + 1 }))
    const revision = 'three hundred'
    await phone.route('**/institutions/public?*', route => {
      const isKnown = new URL(route.request().url()).searchParams.get('known') === revision
      return route.fulfill({ json: isKnown ? { revision, isUnchanged: true } : { revision, list: many } })
    })
    // Each of them opens as the school that it is a copy of.
    await phone.route(/\/institutions\/public\/\d+(\?|$)/, async route => {
      const [, id = ''] = /public\/(\d+)/.exec(route.request().url()) ?? []
      const { id: original } = list[(Number(id) - 1) % list.length]!
      const answer = await route.fetch({ url: route.request().url().replace(`public/${id}`, `public/${original}`) })
      const { institution } = (await answer.json()) as { institution: object }
      await route.fulfill({ json: { institution: { ...institution, id: Number(id) } } })
    })
  }

  return { serverUrl, phone, open, signInAs, listManySchools }
}

/** Milliseconds from the finger's lifting to the first frame in which an element of the CSS `selector` is on the screen. */
export async function timeFromTap(target: Locator, selector: string): Promise<number> {
  const watch = await target.page().evaluateHandle(selector => {
    const isOnScreen = (element: Element) => {
      const { left, right, top, bottom } = element.getBoundingClientRect()
      return (
        left < innerWidth &&
        right > 0 &&
        top < innerHeight &&
        bottom > 0 &&
        !element.closest('[inert], [class*=covered]')
      )
    }
    const time = new Promise<number>((resolve, reject) => {
      const look = (tappedAt: number) => {
        const ms = performance.now() - tappedAt
        if ([...document.querySelectorAll(selector)].some(isOnScreen)) resolve(ms)
        else if (ms > 20_000) reject(new Error(`${selector} did not appear`))
        else requestAnimationFrame(() => look(tappedAt))
      }
      const onTap = ({ timeStamp }: Event) => requestAnimationFrame(() => look(timeStamp))
      addEventListener('touchend', onTap, { once: true, capture: true })
    })
    return { time }
  }, selector)
  await target.tap()
  return watch.evaluate(({ time }) => time)
}

interface Trace {
  traceEvents: { name: string; pid: number; tid: number; dur?: number; args: { name?: string } }[]
}

/** Milliseconds of the longest task on the threads that answer taps and draw pages. Keep only one page open meanwhile. */
export async function longestTaskDuring(page: Page, action: () => Promise<unknown>): Promise<number> {
  const browser = page.context().browser()!
  await browser.startTracing(page, { categories: ['toplevel'] })
  await action()
  const { traceEvents } = JSON.parse(String(await browser.stopTracing())) as Trace
  const threads = traceEvents.filter(({ name, args }) => name === 'thread_name' && args.name === 'CrRendererMain')
  const tasks = traceEvents.filter(({ pid, tid }) => threads.some(thread => thread.pid === pid && thread.tid === tid))
  return tasks.reduce((longest, { dur = 0 }) => Math.max(longest, dur), 0) / 1000
}

/** From one more character in a field to the next picture, after a short rest. */
export async function timeKeystroke(input: Locator, key: string): Promise<number> {
  await input.page().waitForTimeout(200)
  return input.evaluate(async (field: HTMLInputElement, typed) => {
    const start = performance.now()
    field.value += typed
    field.dispatchEvent(new Event('input', { bubbles: true }))
    await new Promise(drawn => requestAnimationFrame(() => setTimeout(drawn)))
    return performance.now() - start
  }, key)
}

/** A fast swipe that scrolls down by `pixels`, or up when they are negative. */
export async function scrollBy(page: Page, pixels: number): Promise<void> {
  const input = await page.context().newCDPSession(page)
  await input.send('Input.synthesizeScrollGesture', { x: 195, y: 600, yDistance: -pixels, speed: 6000 })
}

/** One round after the other. */
export async function repeat<T>(rounds: number, measure: (round: number) => Promise<T>): Promise<T[]> {
  const results: T[] = []
  for (let round = 0; round < rounds; round++) results.push(await measure(round))
  return results
}

/** Prints a figure, or the median of several, beside the most that it should be. */
export function report(
  name: string,
  figures: number | readonly number[],
  { target, unit = 'ms' }: { target?: number; unit?: string } = {},
): void {
  const sorted = [figures].flat().sort((a, b) => a - b)
  const median = Math.round(sorted[Math.floor(sorted.length / 2)] ?? NaN)
  const verdict = target === undefined ? '' : `  target ${target} ${unit} ${median <= target ? '✓' : '✗'}`
  console.log(`  ${name.padEnd(48)} ${String(median).padStart(5)} ${unit}${verdict}`)
}
