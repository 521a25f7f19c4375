/*
 * Follows links and shared cards from raw text to the page they open, and promoter codes into the
 * storage where they wait. The first two tables cover the two steps of a link:
 * normalizeDeepLinkPath cuts it down to a path, and readDeepLink turns that path into a target.
 * The last tests work on what is kept between calls, the pending card and the stashed code, so the
 * order of their expectations matters.
 */
import { expect, onTestFinished, test, vi } from 'vitest'
import { appEventBus } from '@/base/event-bus'
import { storage } from '@/phone/storage/storage'
import { navigations, openAt, pushPage, relaunchPage } from '@/phone/testing/pages'
import {
  applyAffiliateRefFromRaw,
  consumeAffiliateRef,
  isFormalAffiliateAgentCode,
  parseAffiliateRefFromRaw,
  peekAffiliateRef,
} from '../promotion/referral'
import { buildSharePath, buildShareWebUrl } from '../share/share-links'
import { peekMdacPrefillToken, peekShareOpenPending, resolveShareOpenTarget } from '../share/share-open'
import { handleLaunchArguments, normalizeDeepLinkPath, readDeepLink } from './deep-links'

vi.mock('@/phone/pages', () => import('@/phone/testing/pages'))
vi.mock('@/phone/layers/feedback', () => ({ showToast: () => {} }))
vi.mock('@/phone/device/system', () => ({ appOrigin: () => 'https://tarnwell.test', getCachedSystemInfo: () => ({}) }))

// Scheme and host match in either case, but the host has to match as a whole: a longer name that
// merely contains it gives "".
test.each([
  ['https://tarnwell.test/app/inst/5?from=card', '/app/inst/5?from=card'],
  ['HTTPS://WWW.Tarnwell.test/app/inst/5', '/app/inst/5'],
  ['https://tarnwell.test', '/'],
  ['https://tarnwell.test.evil.example/app/inst/5', ''],
  ['https://eviltarnwell.test/app/inst/5', ''],
  ['https://evil.example/tarnwell.test/app/inst/5', ''],
  ['TARNWELL://app/inst/5', '/app/inst/5'],
  ['/apps/x', '/apps/x'],
  ['somewhere', ''],
])('%s is the path "%s"', (link, path) => {
  expect(normalizeDeepLinkPath(link)).toBe(path)
})

// Ids are decoded and then encoded anew for the page: `5%26admin%3D1` is the id `5&admin=1`, yet
// stays a single query value in the url. A hub needs both section and id, so `/app/hub/42` gives
// null.
test.each([
  ['/app/inst/5?from=card', { url: '/subPkg/institution-detail/institution-detail?id=5', institutionId: '5' }],
  [
    '/app/inst/5%26admin%3D1',
    { url: '/subPkg/institution-detail/institution-detail?id=5%26admin%3D1', institutionId: '5&admin=1' },
  ],
  ['/app/hub/sport/42', { url: '/subPkg/hub-detail/hub-detail?id=42&sub=sport' }],
  ['/app/mdac/a%2Fb', { url: '/subPkg/mdac/mdac?new=1&inviteToken=a%2Fb' }],
  ['/app/ref/TW8K26', { code: 'TW8K26' }],
  ['/app/hub/42', null],
  ['/app/inst/%20', null],
  ['/apps/x', null],
  ['/', null],
])('%s leads to the right place', (link, target) => {
  expect(readDeepLink(link)).toEqual(target)
})

test.each([
  ['nothing', () => {}, ['switchTab /pages/affiliate-promo/affiliate-promo']],
  ['a page', () => pushPage('/subPkg/login/login'), []],
  ['a school', () => appEventBus.emit('home_institution_opened'), []],
])('a referral link starts the app, and the person opens %s meanwhile', async (_, open, expected) => {
  vi.useFakeTimers()
  onTestFinished(() => void vi.useRealTimers())
  void handleLaunchArguments('/app/ref/TW8K26', { cold: true })
  void relaunchPage('/pages/index/index')
  // Stops the clock just short of the switch to the promotion tab, which falls into the last 100
  // ms and is dropped if something was opened meanwhile.
  await vi.advanceTimersByTimeAsync(1100)
  await open()
  openAt('/pages/index/index')
  await vi.advanceTimersByTimeAsync(100)
  expect(navigations).toEqual(expected)
  // The code is kept in all three cases, and consuming it empties the storage for the next one.
  expect(consumeAffiliateRef()).toMatchObject({ code: 'TW8K26', source: 'deep-link' })
})

test('cards carry their query in one order, and links only what is complete', () => {
  expect(buildSharePath({})).toBe('/pages/index/index')
  // An id of 0 counts as given and isn't dropped as empty.
  expect(buildSharePath({ type: 'inst', id: 0 })).toBe('/pages/index/index?t=inst&id=0')
  expect(buildSharePath({ inviteFrom: 7, new: true, inviteToken: 'a b', t: 'mdac' })).toBe(
    '/pages/index/index?t=mdac&inviteToken=a%20b&new=1&inviteFrom=7',
  )
  // A hub without its section has no link of its own, so the start of the app is linked instead.
  expect(buildShareWebUrl({ kind: 'hub', id: 5 })).toBe('https://tarnwell.test/app/')
  expect(buildShareWebUrl({ kind: 'hub', id: 5, sub: 'sport' })).toBe('https://tarnwell.test/app/hub/sport/5')
})

test('a shared card waits until the home tab has opened it, unless it leads nowhere', () => {
  const open = resolveShareOpenTarget({ t: 'mdacPrefill', prefillToken: ' secret ' })
  expect(open?.target).toMatchObject({
    kind: 'mdacPrefill',
    url: '/subPkg/mdac-profiles/mdac-profiles?prefillToken=secret',
  })
  expect(peekMdacPrefillToken()).toBe('secret')
  // Without a query the waiting card is given again; a new query, as in the next call, goes before
  // it.
  expect(resolveShareOpenTarget()?.target).toEqual(open?.target)
  expect(resolveShareOpenTarget({ code: 'abc123' })?.target).toMatchObject({
    kind: 'ref',
    code: 'ABC123',
    switchTab: true,
  })
  // A hub without an id leads nowhere, and no card is left waiting afterwards.
  expect(resolveShareOpenTarget({ t: 'hub' })).toBeNull()
  expect(peekShareOpenPending()).toBeNull()
})

test('codes of promoters are found in texts and addresses, and only formal ones are kept', () => {
  // `ab12` is shorter than 6 and `P123456` is only "P" and digits. The last has 18 characters and
  // passes because it is cut to 16 before the check.
  expect(['P123456', 'ab12', 'P12AB34', 'A1'.repeat(9)].map(isFormalAffiliateAgentCode)).toEqual([
    false,
    false,
    true,
    true,
  ])
  const texts = [
    'qvra_ref:ab-cd-12',
    'https://x.test/app/ref/tw8k26?a=1',
    'https://x.test/?ref=abcdef1',
    ' TW8K26 ',
    'P123456',
    'https://www.klcc.cafe',
    'WIFI:T:WPA;S:CAFE',
    'MENU 2027',
    'A1'.repeat(9),
  ]
  const found = ['ABCD12', 'TW8K26', 'ABCDEF1', 'TW8K26']
  // A bare text must be 6 to 16 letters and digits as it stands, so here the same 18 characters
  // give "".
  expect(texts.map(parseAffiliateRefFromRaw)).toEqual([...found, '', '', '', '', ''])
  // Parsing an address gives `P123456` as found; it is the stash that refuses it, hence "".
  expect(applyAffiliateRefFromRaw('/app/ref/P123456', { source: 'scan' })).toBe('')
  expect(peekAffiliateRef()).toBeNull()
  expect(applyAffiliateRefFromRaw('/app/ref/tw8k26', { source: 'scan' })).toBe('TW8K26')
  expect(peekAffiliateRef()).toMatchObject({ code: 'TW8K26', source: 'scan' })
  storage.set('affiliate_ref_pending', 'broken {')
  expect(peekAffiliateRef()).toBeNull()
})
