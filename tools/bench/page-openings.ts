/**
 * Opens each page of the page table from the home tab. A page stands with the first picture in which it has content, or
 * the bones of what the server has yet to send, as soon as the app is free to answer the next tap. It may still be
 * sliding in. One app opens all pages of an account, so it already has what a page shares with those before it.
 *
 * PAGES=travel,mdac opens only the paths that hold one of these words.
 */
import { PAGE_VISITS } from '../../e2e/support/page-visits'
import type { AppServer } from '../../e2e/support/server'
import { storeSession } from '../../e2e/support/sessions'
import { report, START_UP_MS, type Bench } from '../bench-kit'

const HOME = '/pages/index/index'
/** It may take longer, and has a measurement of its own. */
const SCHOOL_EDITOR = '/subPkgAdmin/institution-edit/'
const TARGET = 200
const SLOWEST = 15
/** For what the last page still does. */
const REST_MS = 600

export default async function ({ phone, open }: Bench, server: AppServer) {
  // From its second start on, a phone has the app's code.
  await (await open('/', 3 * START_UP_MS)).close()
  // Without pages that only forward, and without an account whose app starts on the page that it would open.
  const visits = PAGE_VISITS.filter(
    ({ as, address, leadsTo }) =>
      address !== HOME && !address.startsWith(SCHOOL_EDITOR) && address.startsWith(`/${leadsTo}`) && as !== 'leaving',
  )
  const openings: { name: string; ms: number }[] = []
  for (const as of new Set(visits.map(visit => visit.as))) {
    const arranging = await phone.newPage()
    await storeSession(arranging, as, server)
    await arranging.close()
    const page = await open('/', 2 * START_UP_MS)
    for (const { address } of visits.filter(visit => visit.as === as)) {
      const ms = await page.evaluate(openPage, address)
      openings.push({ name: `${address.split('/').pop()} ${as ?? 'guest'}`, ms })
      await page.waitForTimeout(REST_MS)
      await page.evaluate(home => void (location.hash = home), HOME)
      await page.waitForTimeout(REST_MS)
    }
    await page.close()
  }
  openings.sort((a, b) => b.ms - a.ms)
  for (const { name, ms } of openings.slice(0, SLOWEST)) report(name, ms, { target: TARGET })
  const late = openings.filter(({ ms }) => ms > TARGET)
  report(`Later than ${TARGET} ms, of ${openings.length} openings`, late.length, { target: 0, unit: 'pages' })
}

/** Runs in the browser. Gives the milliseconds until the page stands. */
async function openPage(address: string): Promise<number> {
  const frontPage = () => document.querySelector('.page:not([class*=covered], [class*=leave])')
  const home = frontPage()
  const hasContent = (part: Element) => part.textContent !== '' || part.querySelector('[aria-busy], img, iframe')
  const stands = () => {
    const page = frontPage()
    const parts = page?.querySelectorAll('.app > :not(.topbar, .tabbar)') ?? []
    return page !== home && [...parts].some(hasContent)
  }
  const tappedAt = performance.now()
  location.hash = address
  do await new Promise(drawn => requestAnimationFrame(() => setTimeout(drawn)))
  while (!stands() && performance.now() - tappedAt < 10_000)
  return performance.now() - tappedAt
}
