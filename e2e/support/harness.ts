/**
 * A phone for journeys through the real app: the built app, served by the real server, in a real browser.
 *
 *     test('the language changes at once', async () => {
 *       const page = await openPhone({ locale: 'en-US' })
 *       await page.getByText('Profile').click()
 *     })
 */
import { join } from 'node:path'
import { chromium, type Browser, type BrowserContextOptions, type Locator, type Page } from 'playwright-core'
import { afterAll, expect, inject, onTestFinished } from 'vitest'
import type { ServerOptions } from '../../server/start'
import { chromiumOptions } from '../../tools/chromium.mjs'
import type { AppServer } from './server'

export interface PhoneOptions extends BrowserContextOptions {
  /** Where the app starts, by default at its home: "/#/dev/files", "/app/inst/5". */
  path?: string
  /** Page errors and console errors that this test provokes. Every other one fails it. */
  expectErrors?: RegExp[]
  /** One that the test may stop or fill, in place of the one that all tests share. */
  server?: AppServer
}

/** The browser logs each refused request by itself; what the app makes of it is for the test to check. */
const BROWSER_NOTES = /^(Failed to load resource|WebSocket connection to)/

const origins = new WeakMap<Page, string>()

/** A new phone that has never run the app, with the app in front and ready. It is gone after the test. */
export async function openPhone({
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
    // Else the app would ask for it after each sign-in.
    permissions: ['notifications', ...permissions],
    ...options,
  })
  context.setDefaultTimeout(20_000)
  const errors: string[] = []
  const note = (text: string) => expectErrors.some(expected => expected.test(text)) || errors.push(text)
  context.on('weberror', event => note(event.error().stack || String(event.error())))
  context.on('console', message => {
    if (message.type() === 'error' && !BROWSER_NOTES.test(message.text())) note(message.text())
  })
  onTestFinished(async ({ task }) => {
    const page = context.pages().at(-1)
    if (page && task.result?.state === 'fail') await takeShot(page, `failed ${task.name}`).catch(() => {})
    await context.close()
    expect(errors, 'errors of the page').toEqual([])
  })
  const page = await context.newPage()
  origins.set(page, server?.url ?? inject('appUrl'))
  await openApp(page, path)
  return page
}

/** Ends the app and starts it anew. What it has stored stays. Goes on with the page that this gives. */
export async function restartPhone(page: Page, path = '/'): Promise<Page> {
  const next = await page.context().newPage()
  origins.set(next, origins.get(page)!)
  await page.close()
  await openApp(next, path)
  return next
}

/** The page in front; those that it covers, tabs included, stay in the document. */
export function frontPage(page: Page): Locator {
  return page.locator('.page:not([inert], [class*=leave])')
}

/** False cuts the phone's network. */
export async function setOnline(page: Page, online: boolean): Promise<void> {
  await page.context().setOffline(!online)
}

/** A picture of the screen in .cache/shots/. */
export async function takeShot(page: Page, name: string): Promise<void> {
  await page.screenshot({ path: join('.cache/shots', `${name.replace(/[^\p{L}\p{N}]+/gu, '-')}.png`) })
}

/** A server for this test alone: hand it to `openPhone`, fill it, stop it and start it again as you like. */
export async function startOwnServer(options?: Partial<ServerOptions>): Promise<AppServer> {
  // Loaded here, since few tests need it and all would wait for it.
  const { startAppServer } = await import('./server')
  const server = await startAppServer(inject('runDir'), options)
  onTestFinished(() => server.stop())
  return server
}

async function openApp(page: Page, path: string): Promise<void> {
  await page.goto(origins.get(page) + path)
  await frontPage(page).locator('.app > :not(.topbar)').first().waitFor({ state: 'attached' })
  await page.locator('#splash').waitFor({ state: 'detached' })
}

let launched: Promise<Browser> | undefined

function openBrowser(): Promise<Browser> {
  launched ??= chromiumOptions(['--use-fake-device-for-media-stream']).then(options => chromium.launch(options))
  return launched
}

afterAll(async () => (await launched)?.close())
