/**
 * Opens each page of the page table in both languages. A page that needs a query or a certain account gets a line in
 * support/page-visits.ts. The walk is spread over four files, so that they run side by side.
 *
 *     PAGES=travel,mdac npm test -- every-page    only the paths that hold one of these words
 *     SHOTS=1 npm test -- every-page              also saves a picture of each in .cache/shots/
 */
import type { Page, Request } from 'playwright-core'
import { expect, test } from 'vitest'
import { sleepMs } from '@/base/timers'
import { followLink, frontPage, openPhone, reopenApp, startOwnServer, takeShot } from '../support/harness'
import { PAGE_VISITS, type PageVisit } from '../support/page-visits'

const HOME = 'pages/index/index'

export function walkPages(whose: 'families' | 'staff', locale: 'zh-CN' | 'en-US'): void {
  const accounts = new Set(PAGE_VISITS.map(visit => visit.as))
  for (const as of accounts) if (isFamily(as) === (whose === 'families')) walkPagesOf(as, locale)
}

const isFamily = (as: PageVisit['as']) => !as || as === 'parent'

function walkPagesOf(as: PageVisit['as'], locale: string): void {
  const own = PAGE_VISITS.filter(visit => visit.as === as)
  const timeout = 60_000 + own.length * 10_000

  test(`the pages of ${as ?? 'a guest'} open in ${locale}`, { timeout }, async () => {
    const server = await startOwnServer()
    const page = await openPhone({ as, locale, server, path: '/#/pages/mine/mine', reducedMotion: 'reduce' })
    const requests = watchRequests(page)
    const faults: string[] = []
    for (const { address, leadsTo } of own) {
      // Both ways in are tried. Only a fresh start shows a page that relies on texts or data which another one loads.
      if (locale === 'en-US') await reopenApp(page, `/#${address}`)
      else await openFromHome(page, address)
      await requests.untilQuiet()
      // Some pages show a toast first, and lead on a moment later.
      for (let tries = 50; tries > 0 && openPath(page) !== leadsTo; tries--) await sleepMs(100)
      const found = [...requests.takeFaults(), ...(await frontPage(page).evaluate(faultsOnScreen))]
      if (openPath(page) !== leadsTo) found.push(`led to ${openPath(page)}`)
      faults.push(...found.map(fault => `${address}: ${fault}`))
      if (process.env.SHOTS) await takeShot(page, `${address.split('/').pop()} ${as ?? 'guest'} ${locale}`)
    }
    expect(faults).toEqual([])
  })
}

const openPath = (page: Page) => /#\/([^?]*)/.exec(page.url())?.[1]

async function openFromHome(page: Page, address: string): Promise<void> {
  for (const link of [`/${HOME}`, address]) {
    await followLink(page, link)
    await expect.poll(() => frontPage(page).locator('.app > :not(.topbar)').count(), { interval: 20 }).not.toBe(0)
  }
}

function watchRequests(page: Page) {
  const QUIET_MS = 250
  const running = new Set<Request>()
  const faults = new Set<string>()
  let lastEndAt = 0
  const end = (request: Request) => running.delete(request) && (lastEndAt = Date.now())
  page.on('request', request => {
    // What an ended app had asked for is never reported as over.
    if (request.isNavigationRequest() && request.frame() === page.mainFrame()) running.clear()
    if (['fetch', 'xhr', 'script', 'stylesheet'].includes(request.resourceType())) running.add(request)
  })
  page.on('requestfinished', end).on('requestfailed', end)
  page.on('response', response => {
    const { pathname } = new URL(response.url())
    const status = response.status()
    if (status >= 500 || status === 404) {
      faults.add(`${response.request().method()} ${pathname} answers ${status}`)
    }
  })
  return {
    /** Gives up after some seconds: a page may go on asking for ever. */
    async untilQuiet(): Promise<void> {
      const giveUpAt = Date.now() + 6000
      do await sleepMs(QUIET_MS)
      while ((running.size > 0 || Date.now() - lastEndAt < QUIET_MS) && Date.now() < giveUpAt)
    },
    takeFaults(): string[] {
      const taken = [...faults]
      faults.clear()
      return taken
    },
  }
}

/** Runs in the browser. */
function faultsOnScreen(front: HTMLElement): string[] {
  const texts = [document.title]
  // The whole document, since toasts and dialogs stand outside the page.
  for (const element of document.body.querySelectorAll(':not(script, style, [inert] *)')) {
    for (const node of element.childNodes) if (node instanceof Text) texts.push(node.data)
    for (const name of ['placeholder', 'aria-label', 'alt']) texts.push(element.getAttribute(name) ?? '')
  }
  const keyOrGap = /(?<![\w@./-])[a-z][A-Za-z]+(\.[a-zA-Z]\w+)+(?![\w@/-])|\{\w+\}/g
  const hostOrFile = /\.(com|net|org|cn|my|app|example|jpe?g|png|svg|pdf|mp4|apk)$/
  const faults = [...new Set(texts.join('\n').match(keyOrGap))]
    .filter(word => !hostOrFile.test(word))
    .map(word => `shows "${word}"`)

  const { scrollWidth, clientWidth } = front.querySelector('.app')!
  if (scrollWidth > clientWidth + 1) faults.push(`is ${scrollWidth - clientWidth} px too wide`)
  if (front.querySelector('.not-loaded')) faults.push('could not load its code')
  return faults
}
