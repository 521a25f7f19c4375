/*
 * Drives both update checks through a fake server, phone and dialog, whose answers each test lines
 * up beforehand. The modules are loaded once, so the cool-down, the stored put-off and the open
 * dialog carry over between tests, which makes their order matter. Dialogs run on after a check
 * has returned, hence the waiting for their effects.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { noNetwork, setServer } from '@/phone/testing/http'
import { checkForAppUpdate, checkForUpdateManually } from './app-update'

/**
 * Hoisted because the `vi.mock` factories run before the imports and the rest of the file, and
 * read this object.
 */
const phone = vi.hoisted(() => ({
  code: 120,
  platform: 'ios',
  isBrowser: false,
  restarts: 0,
  opened: [] as string[],
  answers: [] as boolean[],
}))
/** Whether each dialog could be put off. */
const dialogs = vi.hoisted((): boolean[] => [])

vi.mock('@/phone/network/http', () => import('@/phone/testing/http'))
vi.mock('@/phone/storage/files', () => import('@/phone/testing/files'))
vi.mock('@/phone/device/device', () => ({ openOutside: async (url: string) => void phone.opened.push(url) }))
vi.mock('@/phone/device/app-package', () => ({
  installPackage: () => Promise.reject(new Error('no installer')),
  updatesByRestart: () => phone.isBrowser,
  restartApp: async () => void phone.restarts++,
}))
vi.mock('@/phone/layers/feedback', () => ({
  showToast: () => {},
  whileLoading: (_text: string, work: () => unknown) => work(),
  showDialog({ noCancel }: { noCancel: boolean }) {
    dialogs.push(!noCancel)
    const answer = phone.answers.shift()
    // With no answer left the dialog never settles, which stops the loop of a forced update.
    return answer === undefined ? new Promise(() => {}) : Promise.resolve(answer)
  },
}))
vi.mock('@/phone/device/system', () => ({
  appOrigin: () => 'http://app.test',
  getCachedSystemInfo: () => ({
    appVersion: '1.0.3',
    appVersionCode: phone.code,
    platform: phone.platform,
    language: 'zh-CN',
  }),
}))

const HOUR_MS = 3_600_000
const pass = (hours: number) => vi.setSystemTime(Date.now() + hours * HOUR_MS)
const offer = (data: object) => setServer(() => ({ data: { ok: true, ...data } }))

beforeEach(() => {
  // Only the date is faked, so real timers still run while `pass` moves the clock by hours.
  vi.useFakeTimers({ toFake: ['Date'] })
  dialogs.length = phone.opened.length = 0
  Object.assign(phone, { code: 120, platform: 'ios', isBrowser: false, restarts: 0 })
})

// Build numbers decide when both are above zero: 122 against 122 is no update, even with 2.0.0 on
// offer. With build 0 the names are compared part by part, so 1.0.3 is lower than 1.0.10. A
// disabled offer falls back to the local label.
test.each([
  { code: 120, offered: { latestVersionCode: 122, latestVersion: '1.0.4' }, update: true, latestLabel: 'V1.0.4 122' },
  { code: 0, offered: { latestVersionCode: 122, latestVersion: 'v1.0.10' }, update: true, latestLabel: 'V1.0.10 122' },
  { code: 0, offered: { latestVersion: '1.0.3' }, update: false, latestLabel: 'V1.0.3' },
  { code: 122, offered: { latestVersionCode: 122, latestVersion: '2.0.0' }, update: false, latestLabel: 'V2.0.0 122' },
  { code: 120, offered: { latestVersionCode: 122, enabled: false }, update: false, latestLabel: 'V1.0.3 120' },
])('for build $code, $offered is an update: $update', async ({ code, offered, ...found }) => {
  phone.code = code
  offer(offered)
  expect(await checkForUpdateManually()).toMatchObject({ checked: true, ...found })
})

test('no answer is no good news', async () => {
  // A failed check starts the cool-down too, so without `force` the second round would answer
  // "cooldown".
  for (const server of [noNetwork, () => ({ status: 502 }), () => ({ data: { ok: false } })]) {
    setServer(server)
    expect(await checkForAppUpdate({ force: true })).toMatchObject({ update: false, failed: true })
    expect(await checkForUpdateManually()).toMatchObject({ checked: false })
  }
})

test('an update that was put off comes again after a day, or when somebody asks', async () => {
  offer({ latestVersionCode: 122, minVersionCode: 120 })
  phone.answers = [false, false, false]
  pass(7)
  // The first call marks itself as checking before it awaits anything, so the second finds it
  // busy.
  const [first, second] = await Promise.all([checkForAppUpdate(), checkForAppUpdate()])
  expect([first, second]).toMatchObject([{ update: true, force: false }, { reason: 'busy' }])
  expect(await checkForAppUpdate()).toMatchObject({ reason: 'cooldown' })
  // Seven hours are past the six of the cool-down but within the 24 of the put-off, so the server
  // is asked and no dialog appears.
  pass(7)
  expect(await checkForAppUpdate()).toMatchObject({ skipped: true })
  expect(dialogs).toEqual([true])
  await checkForAppUpdate({ force: true })
  // The forced check was put off as well, which began a new day; 25 hours outlast it.
  pass(25)
  await checkForAppUpdate()
  expect(dialogs).toEqual([true, true, true])
})

test('a phone only installs what came by a safe road; else it goes to the download page', async () => {
  // The package address is plain http, so nothing is downloaded and the page opens instead.
  offer({ latestVersionCode: 122, androidApkUrl: 'http://x.test/app.apk', downloadPageUrl: 'https://x.test/get' })
  phone.platform = 'android'
  phone.answers = [true]
  await checkForAppUpdate({ force: true })
  await vi.waitFor(() => expect(phone.opened).toEqual(['https://x.test/get']))
})

test('a browser starts the app anew, and nobody is shut out when that brings no newer build', async () => {
  phone.isBrowser = true
  offer({ latestVersionCode: 124, minVersionCode: 124 })
  phone.answers = [true]
  expect(await checkForAppUpdate({ force: true })).toMatchObject({ force: true })
  await vi.waitFor(() => expect(phone.restarts).toBe(1))
  // The restart was noted for this same offer and build 120 still runs, so the offer counts as not
  // to be had and loses its force.
  pass(7)
  expect(await checkForAppUpdate()).toMatchObject({ skipped: true })
  expect(phone.opened).toEqual([])
})

test('a build below the minimum asks again and again', async () => {
  offer({ latestVersionCode: 122, minVersionCode: 121, iosStoreUrl: 'https://store.test' })
  phone.answers = [true, true]
  expect(await checkForAppUpdate({ force: true })).toMatchObject({ force: true })
  // Two answers open the store twice, and the third dialog stays unanswered. It remains open for
  // good, so a later test in this file would get no dialog.
  await vi.waitFor(() => expect(dialogs).toEqual([false, false, false]))
  expect(phone.opened).toEqual(['https://store.test', 'https://store.test'])
})
