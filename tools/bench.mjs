/**
 * npm run bench: what the app costs a mid-range phone, measured on a build in Chromium with a 4 times slower CPU.
 * A page names a moment of its own with `performance.mark('home list')`: it then has a line here, as time since the start.
 */
import { mkdtemp, rm } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { chromium } from 'playwright-core'
import { startAppServer } from '../e2e/support/server'
import { answerWithManySchools, measureSchools } from './bench-schools.mjs'
import { measureSlide } from './bench-slide.mjs'
import { build } from './build.mjs'
import { chromiumOptions } from './chromium.mjs'

const SLOWED = 4
const STARTS = 15
const SCROLLS = 5
const LISTS = { 'the home list': '/', 'a long list': '/#/dev/long-list', '300 pictures': '/#/dev/pictures' }
const CONTENT = '.page:not([inert]) .app > :not(.topbar)'

const runDir = await mkdtemp(join(tmpdir(), 'tarnwell-bench-'))
await build(join(runDir, 'app'))
const server = await startAppServer(runDir)
const phone = await chromium.launchPersistentContext(join(runDir, 'browser'), {
  ...(await chromiumOptions()),
  viewport: { width: 390, height: 844 },
  deviceScaleFactor: 2,
  isMobile: true,
  hasTouch: true,
  locale: 'zh-CN',
})
await phone.route('**/institutions/public', answerWithManySchools)
try {
  const { schools, loop } = await measureSchools(server.url)
  print('Cards of 500 schools in their order', `${schools} ms (a fixed loop: ${loop} ms)`)
  print('Code of the first start', `${Math.round((await measureCode()) / 1024)} KB compressed`)
  // From the second start on, the browser has compiled code and the app a list of schools.
  const first = await openSlowed('/')
  await first.waitForTimeout(4000)
  await first.close()
  /** @type {Record<string, number>[]} */
  const starts = []
  for (let i = 0; i < STARTS; i++) starts.push(await measureStart())
  for (const name of Object.keys(starts[0] ?? {})) {
    print(`Warm start to ${name}`, `${median(starts.map(start => start[name] ?? NaN))} ms`)
  }
  /** @type {number[]} */
  const searches = []
  for (let i = 0; i < SCROLLS; i++) searches.push(...(await measureSearch()))
  print('From a key to what it finds on the home list', `${median(searches)} ms, at most ${Math.max(...searches)} ms`)
  const openings = await measureSlide(await openSlowed('/'))
  print('From a tap on a school until its page moves', `${median(openings.map(({ start }) => start))} ms`)
  print('Longest task while it slides in', `${median(openings.map(({ task }) => task))} ms`)
  for (const [name, path] of Object.entries(LISTS)) {
    /** @type {number[]} */
    const tasks = []
    for (let i = 0; i < SCROLLS; i++) tasks.push(await measureScroll(path))
    print(`Longest task while scrolling ${name}`, `${median(tasks)} ms`)
  }
} finally {
  await phone.close()
  await server.stop()
  await rm(runDir, { recursive: true, force: true })
}

/** The bytes of scripts and styles that travel until the home tab stands. */
async function measureCode() {
  const page = await phone.newPage()
  const network = await phone.newCDPSession(page)
  const code = new Set()
  let bytes = 0
  network.on('Network.responseReceived', ({ type, requestId }) => {
    if (type === 'Script' || type === 'Stylesheet') code.add(requestId)
  })
  network.on('Network.loadingFinished', ({ requestId, encodedDataLength }) => {
    if (code.has(requestId)) bytes += encodedDataLength
  })
  await network.send('Network.enable')
  await page.goto(server.url)
  await page.waitForFunction(() => performance.getEntriesByName('home list').length > 0)
  await page.close()
  return bytes
}

/** @returns {Promise<Record<string, number>>} milliseconds by moment */
async function measureStart() {
  const page = await openSlowed('/')
  const moments = await page.evaluate(() =>
    [...performance.getEntriesByName('first-contentful-paint'), ...performance.getEntriesByType('mark')].map(
      ({ name, startTime }) => [name.replaceAll('-', ' '), startTime],
    ),
  )
  await page.close()
  return Object.fromEntries(moments)
}

/** Types a word, and takes it away again. */
async function measureSearch() {
  const page = await openSlowed('/')
  const times = []
  for (const text of ['e', 'en', 'eng', 'en', 'e', '']) {
    const time = await page.locator('.page input').evaluate(async (field, value) => {
      const start = performance.now()
      Object.assign(field, { value }).dispatchEvent(new Event('input', { bubbles: true }))
      await new Promise(drawn => requestAnimationFrame(() => setTimeout(drawn)))
      return performance.now() - start
    }, text)
    times.push(Math.round(time))
    await page.waitForTimeout(300)
  }
  await page.close()
  return times
}

/** @param {string} path */
async function measureScroll(path) {
  const page = await openSlowed(path)
  // Until then the app is busy with its start.
  await page.waitForTimeout(3000)
  const browser = await phone.newCDPSession(page)
  await phone.browser()?.startTracing(page, { categories: ['toplevel'] })
  await browser.send('Input.synthesizeScrollGesture', { x: 195, y: 600, yDistance: -12_000, speed: 6000 })
  const trace = await phone.browser()?.stopTracing()
  await page.close()
  return longestTask(JSON.parse(String(trace)))
}

/**
 * On the threads that answer taps and draw pages.
 * @param {{ traceEvents: { name: string, pid: number, tid: number, dur?: number, args: { name?: string } }[] }} trace
 */
function longestTask({ traceEvents }) {
  const threads = traceEvents.filter(({ name, args }) => name === 'thread_name' && args.name === 'CrRendererMain')
  const tasks = traceEvents.filter(({ pid, tid }) => threads.some(thread => thread.pid === pid && thread.tid === tid))
  return Math.max(...tasks.map(({ dur = 0 }) => dur)) / 1000
}

/**
 * Opens the app on a slow phone and lets it come to rest.
 * @param {string} path
 */
async function openSlowed(path) {
  const page = await phone.newPage()
  const cpu = await phone.newCDPSession(page)
  await cpu.send('Emulation.setCPUThrottlingRate', { rate: SLOWED })
  await page.goto(server.url + path)
  await page.waitForSelector(CONTENT)
  await page.waitForTimeout(700)
  return page
}

/** @param {readonly number[]} values */
function median(values) {
  return Math.round([...values].sort((a, b) => a - b)[Math.floor(values.length / 2)] ?? NaN)
}

/**
 * @param {string} name
 * @param {string} value
 */
function print(name, value) {
  console.log(`${name.padEnd(44)} ${value}`)
}
