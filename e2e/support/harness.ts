/**
 * A phone for journeys through the real app: the built app, served by the real server, in a real browser.
 *
 *     test('a parent sees what the admin has changed', async () => {
 *       const server = await startOwnServer()
 *       await apiAs('admin', server).put('/admin/app-update', { latestVersionCode: 999 })
 *       const page = await openPhone({ as: 'parent', server, path: '/#/pages/mine/mine', locale: 'en-US' })
 *       await frontPage(page).getByText('Settings').tap()
 *       await switchAccount(page, 'merchant', '/#/subPkgAdmin/merchant/merchant')
 *     })
 *
 * - Accounts: `as` takes a name from server/demo/accounts.ts ('admin', 'leaving') or `{ phone }` for anybody else. The
 *   phone starts as one that signed in earlier. Where signing in is the subject, use `signIn` of ./accounts.
 * - Servers: all journeys share one and run side by side. One that changes what others read, or counts on the demo
 *   content of an account being untouched, takes `startOwnServer()` and hands it to `openPhone` and `apiAs`.
 * - Arranging and checking: `apiAs(account, server).get<Answer>(path)`, `.post(path, body)` and so on. What no
 *   call does, ./arrange does in the data of an own server.
 * - Another server: a journey that has to hold without what only our server knows is a `test.each(anyServer)`, and takes
 *   `startOwnServer(options)`.
 * - Starting without network takes `keepsApp: true`, and `restartOffline` of ./kept-pictures.
 * - Any page error or console error fails the test, unless `expectErrors` names it. A failed test leaves a picture in
 *   .cache/shots/.
 */
import { join } from 'node:path'
import {
  chromium,
  type Browser,
  type BrowserContext,
  type BrowserContextOptions,
  type Locator,
  type Page,
} from 'playwright-core'
import { expect, inject, onTestFinished } from 'vitest'
import { chromiumOptions } from '../../tools/chromium.mjs'
import type { AppServer, AppServerOptions } from './server'
import { askPlaceOfPuzzle } from './session-desk'
import { storeSession, urlOf, type Account } from './sessions'

export { apiAs, type Account } from './sessions'

export interface PhoneOptions extends BrowserContextOptions {
  /** Who is signed in; by default nobody. */
  as?: Account | null
  /** Lets the phone download the whole app for starts without network, as a real one does. That takes seconds. */
  keepsApp?: boolean
  /** The test taps twice as people do. Otherwise the app takes no two taps for a double tap, however fast they come. */
  doubleTaps?: boolean
  /** Where the app starts, by default at its home: "/#/dev/files", "/app/inst/5". */
  path?: string
  /** Page errors and console errors that this test provokes. Every other one fails it. */
  expectErrors?: RegExp[]
  /** One that the test may stop or fill, in place of the one that all tests share. */
  server?: AppServer
}

/** For journeys that run with our server, and once more with one that knows only what all servers do. */
export const anyServer: readonly [name: string, options: AppServerOptions][] = [
  ['our server', {}],
  ['another server', { plain: true }],
]

/** The browser logs each refused request by itself; what the app makes of it is for the test to check. */
const BROWSER_NOTES = /^(Failed to load resource|WebSocket connection to)/

/** By phone; nothing for those on the shared server. */
const ownServers = new WeakMap<BrowserContext, AppServer>()

/** A new phone with nothing cached, and the app in front and ready. It is gone after the test. */
export async function openPhone({
  as,
  keepsApp = false,
  doubleTaps = false,
  path = '/',
  expectErrors = [],
  server,
  permissions = [],
  ...options
}: PhoneOptions = {}): Promise<Page> {
  const browser = await openBrowser()
  const context = await browser.newContext({
    viewport: { width: 390, height: 844 },
    deviceScaleFactor: 2,
    isMobile: true,
    hasTouch: true,
    locale: 'zh-CN',
    timezoneId: 'Asia/Kuala_Lumpur',
    // Otherwise the app would ask for it after each sign-in.
    permissions: ['notifications', ...permissions],
    ...options,
  })
  context.setDefaultTimeout(20_000)
  if (server) ownServers.set(context, server)
  await context.addInitScript(hurryMotion)
  if (!keepsApp) await context.addInitScript(skipKeepingApp)
  if (!doubleTaps) await context.addInitScript(keepTapsApart)
  const errors: string[] = []
  const note = (text: string, page: Page | null) =>
    expectErrors.some(expected => expected.test(text)) || errors.push(`${text} (at ${page?.url()})`)
  context.on('weberror', event => note(event.error().stack || String(event.error()), event.page()))
  context.on('console', message => {
    if (message.type() === 'error' && !BROWSER_NOTES.test(message.text())) note(message.text(), message.page())
  })
  onTestFinished(async ({ task }) => {
    const page = context.pages().at(-1)
    if (page && task.result?.state === 'fail') await showFailure(page, task.name).catch(() => {})
    await context.close()
    expect(errors, 'errors of the page').toEqual([])
  })
  const page = await context.newPage()
  if (as) await storeSession(page, as, server)
  await openApp(page, path)
  return page
}

/** Ends the app and starts it anew. What it has stored stays. Goes on with the page that this gives. */
export async function restartPhone(page: Page, path = '/'): Promise<Page> {
  const next = await page.context().newPage()
  await page.close()
  await openApp(next, path)
  return next
}

/** Starts the app anew in the same `page`, so that its routes and listeners stay. */
export async function reopenApp(page: Page, path = '/'): Promise<void> {
  // Otherwise the browser would only hand the new address to the running app.
  await page.goto('about:blank')
  await openApp(page, path)
}

/**
 * Starts the app anew with another account signed in, or nobody for null. All else that it has stored stays. What the
 * running app does when its account changes is only seen by going through its screens.
 */
export async function switchAccount(page: Page, account: Account | null, path = '/'): Promise<void> {
  await storeSession(page, account, ownServers.get(page.context()))
  await openApp(page, path)
}

/** Where the boat of a security check belongs. Only its server knows. */
export async function placeOfPuzzle(page: Page, ticket: string): Promise<number> {
  const server = ownServers.get(page.context())
  return server ? server.placeOfPuzzle(ticket) : askPlaceOfPuzzle(inject('sessionDeskUrl'), ticket)
}

/** As a link that is tapped elsewhere reaches the running app: "/pages/mine/mine", "/app/inst/5". */
export async function followLink(page: Page, link: string): Promise<void> {
  await page.evaluate(hash => void (location.hash = hash), link)
}

/** The page in front; those that it covers, tabs included, stay in the document. */
export function frontPage(page: Page): Locator {
  return page.locator('.page:not([class*=covered], [class*=leave])')
}

/** The phone shows something else for so many milliseconds, or until something has happened. */
export async function leaveFor(page: Page, stay: number | (() => Promise<unknown>) = 0): Promise<void> {
  const setVisibility = (state: string) =>
    page.evaluate(value => {
      Object.defineProperty(document, 'visibilityState', { value, configurable: true })
      document.dispatchEvent(new Event('visibilitychange'))
    }, state)
  await setVisibility('hidden')
  if (typeof stay === 'function') await stay()
  else if (stay > 0) await page.clock.setSystemTime(Date.now() + stay)
  await setVisibility('visible')
}

/** False cuts the phone's network. */
export async function setOnline(page: Page, online: boolean): Promise<void> {
  await page.context().setOffline(!online)
}

/** A picture for whoever sits at this machine, and words for the log of another one. */
async function showFailure(page: Page, name: string): Promise<void> {
  const words = await page.locator('body').innerText()
  console.log(`A phone of ${name}, at ${page.url()}, showed: ${words.replace(/\s+/g, ' ').slice(0, 1500)}`)
  await takeShot(page, `failed ${name}`)
}

/** A picture of the screen in .cache/shots/. */
export async function takeShot(page: Page, name: string): Promise<void> {
  await page.screenshot({ path: join('.cache/shots', `${name.replace(/[^\p{L}\p{N}]+/gu, '-')}.png`) })
}

/** A server for this test alone: hand it to `openPhone`, fill it, stop it and start it again as you like. */
export async function startOwnServer(options?: AppServerOptions): Promise<AppServer> {
  // Loaded here, since few tests need it and all would wait for it.
  const { startAppServer } = await import('./server')
  const server = await startAppServer(inject('runDir'), options)
  onTestFinished(() => server.stop())
  return server
}

async function openApp(page: Page, path: string): Promise<void> {
  await page.goto(urlOf(ownServers.get(page.context())) + path)
  await frontPage(page).locator('.app > :not(.topbar)').first().waitFor({ state: 'attached' })
  await page.locator('#splash:not(.leaving)').waitFor({ state: 'detached' })
}

/** Runs in the browser: what slides or fades does so ten times as fast. Else the journeys wait for it most of their time. */
function hurryMotion(): void {
  const hurry = ({ target }: Event) => {
    for (const motion of (target as Element).getAnimations({ subtree: true })) motion.updatePlaybackRate(10)
  }
  addEventListener('transitionrun', hurry, true)
  addEventListener('animationstart', hurry, true)
}

/** Runs in the browser before the app: the worker never hears that it should prepare the next start. */
function skipKeepingApp(): void {
  const worker = globalThis.ServiceWorker?.prototype
  if (!worker) return
  worker.postMessage = new Proxy(worker.postMessage, {
    apply: (post, self, args) => args[0]?.task === 'prepare' || Reflect.apply(post, self, args),
  })
}

/** Runs in the browser before the app: for that, a press far away comes before each of the test's own. */
function keepTapsApart(): void {
  const farAway = { clientX: -1000, clientY: -1000 }
  const press = ({ isTrusted }: Event) => isTrusted && dispatchEvent(new PointerEvent('pointerdown', farAway))
  addEventListener('pointerdown', press, true)
}

/** What the browser prepares for the next page and reads ahead of this one. With all cores busy it only takes their time. */
const PREPARATIONS = ['SpareRendererForSitePerProcess', 'ScriptStreaming', 'BackgroundResourceFetch']

/** For all tests of this process; it goes with it. */
let launched: Promise<Browser> | undefined

function openBrowser(): Promise<Browser> {
  launched ??= chromiumOptions(['--use-fake-device-for-media-stream'], PREPARATIONS).then(async options => {
    const browser = await chromium.launch(options)
    // After a crash the next test gets a new one.
    return browser.once('disconnected', () => (launched = undefined))
  })
  return launched
}
