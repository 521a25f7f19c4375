/*
 * Runs the real captcha code over a plain Map as shared storage and a replaceable function as the
 * overlay page. `page.open` plays the web page: it may store a result, do nothing or fail.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { consumeCaptchaResult, openCaptchaOverlay } from './captcha'

/**
 * Hoisted, since `vi.mock` is moved above the imports and its factories use this object.
 */
const page = vi.hoisted(() => ({ stored: new Map<string, string>(), open: async () => {} }))
vi.mock('@/phone/device/web-view', () => ({ sharedStorage: page.stored, openOverlayPage: () => page.open() }))
vi.mock('@/phone/device/system', () => ({ appOrigin: () => 'http://app.test' }))

const store = (result: object) => page.stored.set('aliyun_captcha_result_v1', JSON.stringify(result))

beforeEach(() => page.stored.clear())

test('a result is good once, for a while, and only for the check that brought it', async () => {
  store({ captchaVerifyParam: { scene: 1 }, at: Date.now() })
  expect([consumeCaptchaResult(), consumeCaptchaResult()]).toEqual(['{"scene":1}', ''])
  // One second past the limit of 90,000 ms.
  store({ captchaVerifyParam: 'pass', at: Date.now() - 91_000 })
  expect(consumeCaptchaResult()).toBe('')
  // Without `at` a result counts as new, so age can't be what rejects it here:
  // `openCaptchaOverlay` empties the storage before it opens the page.
  store({ captchaVerifyParam: 'left over' })
  await expect(openCaptchaOverlay()).rejects.toMatchObject({ code: 'CAPTCHA_CANCELLED' })
})

test('what the page has stored arrives, and a page that did not load is told', async () => {
  page.open = async () => void store({ captchaVerifyParam: 'pass' })
  expect(await openCaptchaOverlay()).toBe('pass')
  page.open = () => Promise.reject(new Error())
  await expect(openCaptchaOverlay()).rejects.toMatchObject({ code: 'CAPTCHA_LOAD_FAIL' })
})
