/*
 * Runs sign-in, token renewal, sign-out, account switching, deletion and page guards together
 * against a scripted server and recorded navigation. A test usually signs somebody in through the
 * session store, sets the server's answers, calls one entry point and reads the outcome from the
 * store, the storage, `requests`, `navigations` and `toasts`. These outlive a single test, so the
 * first beforeEach brings them back to a signed-out start. Tokens begin with a person's name, by
 * which the fake server and the assertions tell whose token was used. Where answers have to
 * overlap, a test holds one back and lets it go by hand.
 */
import { beforeEach, describe, expect, it, vi } from 'vitest'
import { readAccessToken, readRefreshToken, storeAuthTokens } from '@/api/tokens'
import { appEventBus } from '@/base/event-bus'
import type { PageUrl } from '@/phone/pages'
import { storage } from '@/phone/storage/storage'
import { noNetwork, requests, setServer } from '@/phone/testing/http'
import { navigations, openAt, pushPage, switchTab } from '@/phone/testing/pages'
import { forgetDataOfAccountAt, forgetDataOfDueAccounts } from './accounts/account-traces'
import { authApiRequest } from './auth-request'
import { performLogout, rememberCurrentAccount, sendKeptSignOut } from './logout'
import { refreshUserProfile, restoreSession } from './refresh'
import {
  hasPatternLock,
  isBiometricLoginEnabled,
  savePatternLock,
  setBiometricLoginEnabled,
} from './accounts/quick-unlock'
import {
  decodeRememberedToken,
  findRememberedAccount,
  listRememberedAccounts,
  markAccountRememberedAfterLogout,
  rememberAccountSession,
} from './accounts/remembered-accounts'
import { setupAuthInterceptor } from './route-guards'
import {
  getCurrentUser,
  getSessionGeneration,
  getUserOwnerKey,
  isLoggedIn,
  loadStoredUser,
  setSession,
} from './session-store'
import { switchToRememberedAccount } from './accounts/switch-account'

/**
 * vi.mock factories run before the body of this module, so the array they close over has to come
 * from vi.hoisted. It is emptied by its length and not replaced, which keeps the mock and the
 * tests on the same array.
 */
const toasts = vi.hoisted((): string[] => [])
// The app gets the very module that is imported above, so setServer and `requests` act on its
// traffic.
vi.mock('@/phone/network/http', () => import('@/phone/testing/http'))
vi.mock('@/phone/pages', () => import('@/phone/testing/pages'))
vi.mock('@/phone/layers/feedback', () => ({
  showToast: (text: string) => toasts.push(text),
  // A question to the person is answered with yes at once.
  showDialog: async () => true,
}))
vi.mock('@/phone/storage/protected-key', () => import('@/phone/testing/protected-key'))
vi.mock('@/phone/device/device', () => ({ setIconBadge: () => {} }))
vi.mock('@/phone/device/system', () => import('@/phone/testing/system'))

// Installed once for the whole run; the guard tests at the end rely on it and don't call it
// themselves.
setupAuthInterceptor()

/** An access token that ends in `seconds`. */
function tokenOf(name: string, seconds = 3600): string {
  // tokenOf('old', -10) gives "old.<claims>.sig" with an `exp` ten seconds in the past. Base64 has
  // no dot, so the text before the first dot is the name.
  return `${name}.${btoa(JSON.stringify({ exp: Math.floor(Date.now() / 1000) + seconds }))}.sig`
}

/** What comes has not ended yet, unless the phone's clock is fast. */
function twoHoursAgo(work: () => void): void {
  // Setting the system time moves the clock without firing timers. `work` must be synchronous,
  // because the clock is put back as soon as it returns.
  const now = Date.now()
  vi.setSystemTime(now - 7_200_000)
  work()
  vi.setSystemTime(now)
}

function signIn(name: string, seconds?: number): void {
  // The name is uid and phone alike, so one word finds the person in the session and among the
  // remembered accounts.
  const user = { uid: name, phone: name, role: 'user' }
  // Made before the clock goes back, so `seconds` counts from the present. With -10 the store is
  // handed a token that has about 7190 seconds left at that moment and has run out once the clock
  // is restored.
  const token = tokenOf(name, seconds)
  twoHoursAgo(() => setSession({ token, refreshToken: `${name}-refresh`, user }))
}

/**
 * "Bearer new.<claims>.sig" is cut at the space and the dots, and the second piece is "new". A
 * request without the header gives undefined.
 */
const bearerOf = (request: { headers?: Record<string, string> }) => request.headers?.Authorization?.split(/[ .]/)[1]

beforeEach(() => {
  // The fake clock isn't given back between tests, so from the second test on Date.now() reads
  // fake time and each test starts a minute after the last one stopped.
  vi.useFakeTimers({ now: Date.now() + 60_000 })
  storage.keys().forEach(key => storage.remove(key))
  // The session module is loaded once for all tests, so emptying the storage alone is not relied
  // on to sign the person out.
  setSession(null)
  toasts.length = 0
  openAt('/pages/index/index')
  // What a test leaves unscripted is answered with 404, which neither signs anybody out nor
  // delivers data.
  setServer(() => ({ status: 404 }))
  // The quiet window of the last test's sign-out.
  vi.advanceTimersByTime(21_000)
})

describe('an expired access token', () => {
  it('is renewed once for all requests that met it, and nobody notices', async () => {
    signIn('old')
    // By its own claim "old" has an hour left; it is the server's 401 that makes a renewal
    // necessary.
    setServer(({ path, headers }) => {
      if (path === '/auth/token/refresh') return { data: { token: tokenOf('new'), refreshToken: 'next' } }
      return bearerOf({ headers }) === 'new' ? { data: { ok: true } } : { status: 401 }
    })
    // The three start together with the same token and must share one renewal. If each renewed for
    // itself, the count below would be 3.
    const answers = await Promise.all([1, 2, 3].map(n => authApiRequest({ path: `/user/${n}` })))
    expect(answers).toEqual([{ ok: true }, { ok: true }, { ok: true }])
    expect(requests.filter(({ path }) => path === '/auth/token/refresh')).toHaveLength(1)
    expect([readRefreshToken(), isLoggedIn(), toasts]).toEqual(['next', true, []])
  })

  // The API answers 401 in each row and only the renewal's answer differs. A 401 there is a
  // refusal of the refresh token; an HTML page, a 503 or a broken connection says nothing about
  // it, so the person stays signed in.
  it.each([
    { answer: 'a refusal', refresh: () => ({ status: 401 }), staysSignedIn: false },
    { answer: 'a hotel’s page', refresh: () => ({ status: 403, data: '<html>Sign in</html>' }), staysSignedIn: true },
    { answer: 'a busy server', refresh: () => ({ status: 503 }), staysSignedIn: true },
    { answer: 'no network', refresh: noNetwork, staysSignedIn: true },
  ])('ends the session only by a refusal: $answer', async ({ refresh, staysSignedIn }) => {
    signIn('old')
    // Starts away from the profile tab, so that being led there shows in `navigations`.
    openAt('/subPkgTravel/travel-guide/travel-guide')
    setServer(({ path }) => (path === '/auth/token/refresh' ? refresh() : { status: 401 }))
    // The caller gets the 401 of its own request in each case, not the 503 or the network error of
    // the renewal.
    await expect(authApiRequest({ path: '/user/x' })).rejects.toMatchObject({ statusCode: 401 })
    expect(isLoggedIn()).toBe(staysSignedIn)
    expect(toasts).toEqual(staysSignedIn ? [] : ['请重新登录'])
    expect(navigations).toEqual(staysSignedIn ? [] : ['switchTab /pages/mine/mine'])
  })

  it('is not renewed again for an answer that comes after the renewal', async () => {
    signIn('old')
    // The handler puts the real resolver here once the late request has reached it; until then a
    // call does nothing.
    let answerLate = () => {}
    setServer(async ({ path, headers }) => {
      if (path === '/auth/token/refresh') return { data: { token: tokenOf('new'), refreshToken: 'next' } }
      // Stands before the waiting branch, so the repeated late request is answered at once and not
      // held a second time.
      if (bearerOf({ headers }) === 'new') return { data: { ok: true } }
      if (path === '/user/late') await new Promise<void>(resolve => (answerLate = resolve))
      return { status: 401 }
    })
    const late = authApiRequest({ path: '/user/late' })
    await authApiRequest({ path: '/user/x' })
    // The 401 now arriving belongs to "old" while "new" is already stored. The request has to be
    // repeated with "new"; renewing again would raise the count below to 2.
    answerLate()
    expect(await late).toEqual({ ok: true })
    expect(requests.filter(({ path }) => path === '/auth/token/refresh')).toHaveLength(1)
  })

  it('is no reason for the profile to end a session that can still be renewed', async () => {
    signIn('old', -10)
    setServer(({ path }) => ({ status: path === '/auth/token/refresh' ? 503 : 401 }))
    // The profile gets a 401, but the renewal's 503 leaves open whether the session can go on, so
    // the result is null and the stored person stays.
    expect(await refreshUserProfile()).toBeNull()
    expect([isLoggedIn(), getCurrentUser()?.uid]).toEqual([true, 'old'])
  })

  it('is renewed by one window for all', async () => {
    signIn('old')
    setServer(({ headers }) => (bearerOf({ headers }) === 'new' ? { data: { ok: true } } : { status: 401 }))
    // Takes the place of navigator.locks.request. Tokens are stored before `work` runs, as if
    // another window had renewed them while this one waited for the lock, so `work` has to read
    // the storage again before it asks the server.
    const afterOtherWindow = (_name: string, _options: object, work: () => Promise<unknown>) => {
      storeAuthTokens({ token: tokenOf('new'), refreshToken: 'next' })
      return work()
    }
    vi.stubGlobal('navigator', { locks: { request: afterOtherWindow } })
    expect(await authApiRequest({ path: '/user/x' })).toEqual({ ok: true })
    // The stub replaces the whole navigator, so it is removed before later tests can meet it.
    vi.unstubAllGlobals()
    expect(requests.map(({ path }) => path)).not.toContain('/auth/token/refresh')
    expect(readRefreshToken()).toBe('next')
  })

  it('is renewed by the poll too, on a phone whose clock is slow', async () => {
    // The token has an hour left by the phone's clock and is refused all the same, which is how a
    // slow clock looks from here.
    signIn('old')
    setServer(({ path, headers }) => {
      if (path === '/auth/token/refresh') return { data: { token: tokenOf('new'), refreshToken: 'next' } }
      // The name comes only with the new token, so "Ann" shows that the profile was asked for
      // again after the renewal.
      return bearerOf({ headers }) === 'new' ? { data: { user: { uid: 'old', nickName: 'Ann' } } } : { status: 401 }
    })
    expect((await refreshUserProfile())?.user?.nickName).toBe('Ann')
    expect([isLoggedIn(), readRefreshToken()]).toEqual([true, 'next'])
  })

  it('is renewed once, and not at each call, on a phone whose clock is far too fast', async () => {
    signIn('old', -10)
    // Even the renewed tokens look ended on this phone: one by ten seconds, the other by a
    // millisecond. Judging by the clock alone would renew without end.
    const renewed = { token: tokenOf('new', -10), refreshExpiresAt: Date.now() - 1, user: { uid: 'old' } }
    setServer(({ path }) => ({ data: path === '/auth/token/refresh' ? renewed : { ok: true } }))
    expect(await restoreSession()).toBe(true)
    for (const path of ['/user/x', '/user/y']) await authApiRequest({ path })
    // Three requests are the renewal at the start and the two calls. A renewal before each call
    // would make five.
    expect([isLoggedIn(), requests.length]).toEqual([true, 3])
  })

  // A 400 counts as a refusal at the start and takes the refresh token away too. Without network
  // the person stays signed in, although the access token has run out.
  it.each([
    { refresh: () => ({ status: 400 }), restored: false },
    { refresh: noNetwork, restored: true },
  ])('at the start: restored is $restored', async ({ refresh, restored }) => {
    signIn('old', -10)
    setServer(refresh)
    expect(await restoreSession()).toBe(restored)
    expect([readRefreshToken(), isLoggedIn()]).toEqual([restored ? 'old-refresh' : '', restored])
  })
})

describe('a refresh that a sign-out or another sign-in overtakes', () => {
  it.each([{ status: 200 }, { status: 401 }])('touches nothing that is stored now ($status)', async ({ status }) => {
    signIn('first', -10)
    let answer = () => {}
    setServer(async ({ path }) => {
      if (path === '/auth/token/refresh') await new Promise<void>(resolve => (answer = resolve))
      // The tokens come with the 401 as well, so that row also shows that a refused answer's
      // tokens are not used.
      return { status, data: { token: tokenOf('late'), refreshToken: 'late-refresh' } }
    })
    const restoring = restoreSession()
    // Lets the renewal reach the server, so that `answer` holds its resolver before the sign-out.
    await vi.advanceTimersByTimeAsync(0)
    performLogout({ navigateTo: '' })
    signIn('second')
    answer()
    await restoring
    expect(getCurrentUser()?.uid).toBe('second')
    expect([readAccessToken().split('.')[0], readRefreshToken()]).toEqual(['second', 'second-refresh'])
    // The late answer still serves the person it was meant for: with 200 the new token goes to the
    // card of "first", with 401 the card keeps the token it had.
    const wayBack = decodeRememberedToken(findRememberedAccount('first')!).split('.')[0]
    expect(wayBack).toBe(status === 200 ? 'late' : 'first')
  })
})

describe('an answer to somebody who has left', () => {
  it('is no matter of whoever is signed in now', async () => {
    signIn('first')
    let answer = () => {}
    setServer(async () => {
      await new Promise<void>(resolve => (answer = resolve))
      return { status: 401, data: { error: 'ACCOUNT_DELETED' } }
    })
    const asked = authApiRequest({ path: '/user/x' })
    setSession(null)
    signIn('second')
    // Gives "second" a card that could be lost, if the deletion of "first" were applied to whoever
    // is signed in.
    rememberAccountSession({ account: 'second', token: tokenOf('second') })
    answer()
    // The caller still learns of the deletion; session, card, toasts and navigation stay
    // untouched.
    await expect(asked).rejects.toMatchObject({ code: 'ACCOUNT_DELETED' })
    expect([getCurrentUser()?.uid, findRememberedAccount('second')?.account]).toEqual(['second', 'second'])
    expect([toasts, navigations]).toEqual([[], []])
  })

  it('leads nobody to the login page who has signed out during the start', async () => {
    signIn('first', -10)
    let answer = () => {}
    setServer(async ({ path }) => {
      if (path === '/auth/token/refresh') await new Promise<void>(resolve => (answer = resolve))
      return { status: 401 }
    })
    const restoring = restoreSession()
    await vi.advanceTimersByTimeAsync(0)
    setSession(null)
    answer()
    await restoring
    // Runs timers that could still open the login page shortly after restoreSession has settled.
    await vi.advanceTimersByTimeAsync(10)
    expect(navigations).toEqual([])
  })
})

it('is another session for whoever signs in over one that has run out', () => {
  // Nobody signs out in between, so the second sign-in itself has to move the generation on.
  signIn('first', -10)
  const generation = getSessionGeneration()
  signIn('second')
  expect(getSessionGeneration()).toBeGreaterThan(generation)
  expect(readRefreshToken()).toBe('second-refresh')
})

describe('the user record', () => {
  it('announces what pages show of an account, and nothing else', () => {
    const changes: unknown[] = []
    appEventBus.on('account-changed', ({ user }) => changes.push(user?.nickName ?? null))
    signIn('a')
    // Signing in announces a person without a nickname, which is noted as null just like a
    // sign-out, so the list starts afresh here.
    changes.length = 0
    const user = getCurrentUser()!
    // The email is none of the fields that sessionSnapshot compares, while the nickname below is
    // one.
    setSession({ user: { ...user, email: 'a@b.c' } })
    expect(changes).toEqual([])
    setSession({ user: { ...user, nickName: 'Mei' } })
    setSession(null)
    // Nobody is left to sign out, so the second call adds no further null.
    setSession(null)
    expect(changes).toEqual(['Mei', null])
    expect(getUserOwnerKey()).toBe('anonymous')
  })

  it('is dropped when it arrives after a sign-out', async () => {
    signIn('a')
    setServer(() => ({ data: { user: { uid: 'a', role: 'admin' } } }))
    // Not awaited, so that the sign-out comes while the answer is under way. Storing it then would
    // bring the person back.
    const fetching = refreshUserProfile()
    setSession(null)
    expect(await fetching).toBeNull()
    expect([getCurrentUser(), storage.get('user_info')]).toEqual([null, undefined])
  })

  it('tells a person once of a new role', async () => {
    signIn('a')
    setServer(() => ({ data: { user: { uid: 'a', role: 'merchant' } } }))
    // Two forced refreshes overlap and both report "merchant"; however they interleave, the change
    // is told once.
    await Promise.all([refreshUserProfile({ force: true }), refreshUserProfile({ force: true })])
    expect(toasts).toEqual(['您已成为语言机构账号，可在「我的」管理所属机构'])
  })

  it('is not taken from a former kind of login', () => {
    signIn('a')
    setSession({ user: null })
    // A record without a uid makes toSessionUser return null. Loading it must leave neither the
    // record nor an access token behind.
    storage.set('user_info', { openid: 'x' })
    loadStoredUser()
    expect([readAccessToken(), storage.get('user_info')]).toEqual(['', undefined])
  })
})

describe('a sign-out without network', () => {
  // Lists whose token each sign-out request carried, read anew at every call.
  const sent = () => requests.filter(({ path }) => path === '/auth/logout').map(bearerOf)

  // The kept request goes out with the token of the person who left, so "first" is expected even
  // while "second" is signed in. When "first" signs in again, the kept sign-out is dropped.
  it.each([
    ['is sent again', () => {}, ['first']],
    ['also when somebody else has signed in', () => signIn('second'), ['first']],
    ['but not once the person has come back', () => signIn('first'), []],
  ])('%s', async (_, meanwhile, expected) => {
    signIn('first')
    setServer(noNetwork)
    performLogout({ navigateTo: '' })
    // Lets the sign-out fail and be kept before the next step.
    await vi.advanceTimersByTimeAsync(0)
    meanwhile()
    setServer(() => ({}))
    await sendKeptSignOut()
    // The second call finds nothing left to send, hence one entry and not two.
    await sendKeptSignOut()
    expect(sent()).toEqual(expected)
  })
})

describe('an account that gets another number', () => {
  const [old, present] = ['13800010001', '13900000009']
  // The uid stays 7 while the number changes. Locks and cards are looked up by number, so the uid
  // is what links the old ones to the new number.
  const userAt = (phone: string) => ({ uid: 7, phone, role: 'user' })
  const signInAt = (phone: string) => setSession({ token: tokenOf(phone), refreshToken: phone, user: userAt(phone) })

  it.each([
    ['while it is signed in', () => setSession({ user: userAt(present) })],
    [
      'and is opened by one tap',
      async () => {
        // The card still bears the old number; the server's answer to the switch is what brings
        // the new one.
        performLogout({ navigateTo: '' })
        setServer(() => ({ data: { user: userAt(present) } }))
        await switchToRememberedAccount(old)
      },
    ],
    [
      'and signs in afresh',
      () => {
        performLogout({ navigateTo: '' })
        signInAt(present)
      },
    ],
  ])('keeps its locks and its one card: %s', async (_, change) => {
    signInAt(old)
    savePatternLock(old, [0, 1, 2, 5])
    setBiometricLoginEnabled(old, true)
    // Makes a card under the old number before the change, so that there is one to carry over.
    rememberCurrentAccount()
    await change()
    // Signing out remembers the account once more, which would leave two cards if the old one had
    // not been carried over.
    performLogout({ navigateTo: '' })
    expect(listRememberedAccounts().map(({ account }) => account)).toEqual([present])
    // Each pair is pattern lock and biometric login: the old number has lost both, the present one
    // has both.
    expect([old, present].map(number => [hasPatternLock(number), isBiometricLoginEnabled(number)])).toEqual([
      [false, false],
      [true, true],
    ])
  })
})

describe('switching to a remembered account', () => {
  // With 200 the server names the person after the token it was sent, so the uid afterwards proves
  // which account's token was used.
  const serverFor = (status: number, data: unknown = {}) =>
    setServer(({ headers }) => (status === 200 ? { data: { user: { uid: bearerOf({ headers }) } } } : { status, data }))

  beforeEach(() => {
    rememberAccountSession({ account: 'other', token: tokenOf('other'), refreshToken: 'other-refresh' })
    signIn('me')
  })

  it('changes the person and keeps the way back', async () => {
    serverFor(200)
    expect(await switchToRememberedAccount('other')).toEqual({ switched: true, alreadyCurrent: false })
    expect([getCurrentUser()?.uid, readRefreshToken()]).toEqual(['other', 'other-refresh'])
    // Works without a card made by the test, since the first switch has remembered "me" on
    // leaving.
    await switchToRememberedAccount('me')
    expect(getCurrentUser()?.uid).toBe('me')
  })

  it('remembers renewed tokens and the name when the network goes in between', async () => {
    // The access token has run out, so the switch must renew first. 4e12 milliseconds lie in the
    // year 2096, so the refresh token is still good.
    rememberAccountSession({ account: 'other', nickName: 'Mei', token: tokenOf('other', -10), refreshExpiresAt: 4e12 })
    setServer(({ path }) => {
      // The renewal succeeds and the next request fails. The switch is rejected, yet the card must
      // already hold the new token and still have its name.
      if (path !== '/auth/token/refresh') return noNetwork()
      return { data: { token: tokenOf('new'), refreshToken: 'new-refresh' } }
    })
    await expect(switchToRememberedAccount('other')).rejects.toThrow('网络错误')
    const entry = findRememberedAccount('other')!
    expect([entry.nickName, decodeRememberedToken(entry).split('.')[0]]).toEqual(['Mei', 'new'])
  })

  it('opens the same account anew when its session has run out', async () => {
    rememberAccountSession({ account: 'me', token: tokenOf('fresh') })
    const ended = { token: tokenOf('me', -10), refreshToken: 'gone', refreshExpiresAt: Date.now() - 1 }
    // Stored while both tokens were still valid. Back in the present both have ended, so "me" is
    // the current person without a usable session, and the switch may not answer alreadyCurrent.
    twoHoursAgo(() => storeAuthTokens(ended))
    serverFor(200)
    expect(await switchToRememberedAccount('me')).toEqual({ switched: true, alreadyCurrent: false })
    expect(isLoggedIn()).toBe(true)
  })

  // `kept` has three values: true for a card as it was, false for one that is now marked as
  // remembered after a sign-out, undefined for one that is gone.
  it.each([
    { what: 'without network', server: noNetwork, failure: { message: '网络错误' }, kept: true },
    { what: 'refused', server: () => ({ status: 401 }), failure: { code: 'NEED_REAUTH' }, kept: false },
    {
      what: 'deleted',
      server: () => ({ status: 403, data: { error: 'ACCOUNT_DELETED', message: 'gone' } }),
      failure: { code: 'ACCOUNT_DELETED' },
      kept: undefined,
    },
  ])('leaves the current session as it was when it fails: $what', async ({ server, failure, kept }) => {
    setServer(server)
    await expect(switchToRememberedAccount('other')).rejects.toMatchObject(failure)
    expect([getCurrentUser()?.uid, readRefreshToken()]).toEqual(['me', 'me-refresh'])
    const entry = findRememberedAccount('other')
    // A missing entry passes through `&&` as undefined, which tells a deleted card from a marked
    // one.
    expect(entry && !entry.rememberedAfterLogout).toBe(kept)
  })
})

describe('what a deleted account has stored', () => {
  // The uid stands at the end of a key, between underscores and between colons, so each form has
  // to be recognised.
  const keysOf = (uid: string) => [
    `mdac_profiles_v1_u${uid}`,
    `cefr_profiles_cache_v1_${uid}`,
    `cs_agent_inbox_v1_${uid}_7_all`,
    `review-write-draft:institution:${uid}:7:new`,
  ]
  const left = (uid: string) => keysOf(uid).filter(key => storage.get(key)).length
  // "7" is also a part of "77", so a search for the bare digit would take the other person's keys
  // along.
  beforeEach(() => ['7', '77'].flatMap(keysOf).forEach(key => storage.set(key, 1)))

  it.each([
    ['a request', () => authApiRequest({ path: '/user/x' })],
    ['the poll', () => refreshUserProfile()],
  ])('goes when %s learns of it, and that of others stays', async (_, ask) => {
    signIn('7')
    setServer(() => ({ status: 401, data: { error: 'ACCOUNT_DELETED' } }))
    // Whether the call fails is not the point here; what it leaves in the storage is.
    await ask().catch(() => {})
    await vi.advanceTimersByTimeAsync(0)
    expect([left('7'), left('77')]).toEqual([0, 4])
  })

  it('goes after the cooling-off period, unless its owner has come back, here or on another phone', async () => {
    // Both accounts fall due in one second, each with a card: 13800010007 for "7" and 138000100077
    // for "77".
    for (const uid of ['7', '77']) {
      forgetDataOfAccountAt(uid, Date.now() + 1000, `1380001000${uid}`)
      markAccountRememberedAfterLogout({ account: `1380001000${uid}`, uid })
    }
    // As an earlier version of the app has kept it.
    storage.set('account_deletion_due_v1_8', Date.now() + 1000)
    storage.set('x_u8', 1)
    // A second too early, so nothing may go yet.
    await forgetDataOfDueAccounts()
    expect([left('7'), storage.get('x_u8')]).toEqual([4, 1])
    // The owner of "77" comes back on this phone, which cancels the removal whatever the server
    // says.
    signIn('77')
    // Brings the clock exactly to the due time, which already counts as due.
    vi.advanceTimersByTime(1000)
    const answers = [
      noNetwork,
      // Another server can't tell of an account without a number.
      () => ({ status: 400 }),
      () => ({ data: { exists: true } }),
      ({ data }: { data?: unknown }) => ({ data: { exists: (data as { uid: string }).uid !== '7' } }),
    ]
    // One account is asked about four times. Only a clear "does not exist" removes its data, hence
    // 4, 4, 4, 0; the earlier answers, even `exists: true`, leave it due for the next run. Account
    // 8 is reported as existing in the last run and keeps its key.
    const kept = []
    for (const answer of answers) {
      setServer(answer)
      await forgetDataOfDueAccounts()
      kept.push(left('7'))
    }
    expect([kept, storage.get('x_u8'), left('77')]).toEqual([[4, 4, 4, 0], 1, 4])
    expect(listRememberedAccounts().map(({ uid }) => uid)).toEqual(['77'])
  })
})

describe('guards', () => {
  // A row has either `goes`, the one navigation expected, or `word`, the toast for somebody who is
  // turned away and stays where they are. In the first row the redirect is encoded, so its own
  // query survives inside the login page's query.
  it.each([
    {
      role: '',
      url: '/subPkg/my-reviews/my-reviews?filter=all',
      goes: `push /subPkg/login/login?redirect=${encodeURIComponent('/subPkg/my-reviews/my-reviews?filter=all')}`,
    },
    { role: 'user', url: '/subPkg/my-reviews/my-reviews', goes: 'push /subPkg/my-reviews/my-reviews' },
    { role: 'merchant', url: '/subPkgAdmin/admin/admin', word: '无权限访问' },
    { role: 'supervisor', url: '/subPkgAdminExtra/user-manage/user-manage', word: '仅管理员可访问' },
    { role: 'sport_supervisor', url: '/subPkgAdmin/merchant/merchant', word: '仅语言机构可访问' },
    { role: 'merchant', url: '/subPkgAdmin/admin-hub/admin-hub', word: '需要管理员权限' },
    { role: 'supervisor', url: '/subPkgCefr/cefr-bank-manage/cefr-bank-manage', word: '仅管理员可访问' },
  ])('$role opens $url', async ({ role, url, goes, word }) => {
    // An empty role means that nobody is signed in.
    if (role) {
      signIn('a')
      // signIn gives the role "user", so the role of the row is set over it.
      setSession({ user: { uid: 'a', role } })
    }
    await pushPage(url as PageUrl)
    expect(navigations).toEqual(goes ? [goes] : [])
    expect(toasts).toEqual(word ? [word] : [])
  })

  it('lead from a docked staff page to the login panel and remember its section', async () => {
    // Nobody is signed in here. The section is left in the storage, as the profile tab is opened
    // without a query that could carry it.
    await switchTab('/subPkgAdmin/admin-workbench/admin-workbench')
    expect(navigations).toEqual(['switchTab /pages/mine/mine'])
    expect(storage.get('msg_hub_section')).toBe('workbench')
  })
})
