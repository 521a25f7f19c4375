/** Links into the app: "https://<the app's web site>/app/inst/5" and "tarnwell://app/inst/5". */
import { appEventBus } from '@/base/event-bus'
import { writeLogLine } from '@/base/log'
import { sleepMs } from '@/base/timers'
import { closeLayers } from '@/phone/layers/open-layers'
import { addNavigationGuard, pushPage, type PageUrl } from '@/phone/pages'
import { openReferral, stashAffiliateRef } from '../promotion/referral'
import { productSite } from '../share/share-links'
import { hubDetailUrl, institutionDetailUrl, mdacInviteUrl } from '../share/share-open'
import { fillInstitutionDetail } from './institution-pages'

const DEEP_LINK_SCHEME = 'tarnwell://'
/** A link that has started the app waits this long, so that the first page comes up before it. */
const COLD_DELAY_MS = 1200
const MAX_ATTEMPTS = 7

/** "/app/inst/5" for every form of a link; "" for what leads elsewhere. */
export function normalizeDeepLinkPath(raw: string): string {
  const link = raw.trim()
  if (/^https?:/i.test(link)) return productPathOf(link)
  if (link.toLowerCase().startsWith(DEEP_LINK_SCHEME)) {
    return `/${link.slice(DEEP_LINK_SCHEME.length).replace(/^\/+/, '')}`
  }
  return link.startsWith('/app') ? link : ''
}

function productPathOf(link: string): string {
  try {
    const { hostname, pathname, search } = new URL(link)
    const domain = new URL(productSite()).hostname
    return hostname === domain || hostname.endsWith(`.${domain}`) ? pathname + search : ''
  } catch {
    return ''
  }
}

type DeepLink = { code: string } | { url: PageUrl; institutionId?: string }

/** Where a link leads: to a promoter's code or to a page. */
export function readDeepLink(raw: string): DeepLink | null {
  const [, root, kind, first = '', second = ''] = normalizeDeepLinkPath(raw).split(/[?#]/, 1)[0]!.split('/').map(decode)
  if (root !== 'app' || !first) return null
  if (kind === 'ref') return { code: first }
  if (kind === 'inst') return { url: institutionDetailUrl(first), institutionId: first }
  if (kind === 'hub' && second) return { url: hubDetailUrl(second, first) }
  return kind === 'mdac' ? { url: mdacInviteUrl(first) } : null
}

function decode(segment: string): string {
  try {
    return decodeURIComponent(segment).trim()
  } catch {
    return segment
  }
}

/** Acts on a link that has started the app (`cold`) or reached it while it runs. */
export async function handleLaunchArguments(raw: string, { cold = false } = {}): Promise<void> {
  const link = readDeepLink(raw)
  if (!link) return
  if (!cold) closeLayers()
  const firstPage = cold ? sleepMs(COLD_DELAY_MS) : undefined
  if ('code' in link) {
    // A switch of tabs would close what the person has opened in the meantime.
    if (firstPage && (await movesOnDuring(firstPage))) stashAffiliateRef(link.code, { source: 'deep-link' })
    else await openReferral(link.code, 'deep-link')
  } else {
    await Promise.all([firstPage, link.institutionId && fillInstitutionDetail(link.institutionId)])
    await openPage(link.url)
  }
}

/** Whether another page or a school is opened before `delay` ends. */
async function movesOnDuring(delay: Promise<unknown>): Promise<boolean> {
  // The first page is opened right after the launch, in the same task, and doesn't count.
  await Promise.resolve()
  let hasMovedOn = false
  const note = () => void (hasMovedOn = true)
  addNavigationGuard(note)
  const stopListening = appEventBus.on('home_institution_opened', note)
  await delay
  stopListening()
  return hasMovedOn
}

/** A page that a guard turns away is not tried again: the guard has led to the login, and that leads back. */
async function openPage(url: PageUrl): Promise<void> {
  for (let attempt = 0; attempt < MAX_ATTEMPTS; attempt++) {
    if (attempt > 0) await sleepMs(100 + 300 * attempt)
    try {
      await pushPage(url)
      return
    } catch (error) {
      writeLogLine('warn', 'app-deep-link', `${url} did not open`, error)
    }
  }
}
