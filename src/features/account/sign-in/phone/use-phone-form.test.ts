import { expect, test, vi } from 'vitest'
import { nextTick } from 'vue'
import { PHONE_DIAL_COUNTRIES, phoneCountryIndex } from '@/model/countries/phone-numbers'
import { requests, setServer } from '@/phone/testing/http'
import { usePhoneForm } from './use-phone-form'
import { keepPhoneDigits, useCountry } from './use-phone-number'

vi.mock('vue', async original => ({ ...(await original<object>()), onUnmounted: () => {} }))
vi.mock('@/phone/network/http', () => import('@/phone/testing/http'))
vi.mock('@/phone/pages', () => import('@/phone/testing/pages'))
vi.mock('@/phone/layers/feedback', () => ({ showToast: () => {} }))
vi.mock('@/phone/storage/protected-key', () => import('@/phone/testing/protected-key'))
vi.mock('@/phone/device/web-view', () => ({}))
vi.mock('@/phone/device/system', () => import('@/phone/testing/system'))

test('what is sent fits the number that stands there, however fast the person was', async () => {
  const known = '1012345678'
  setServer(({ data }) => ({ data: { exists: (data as { phone: string }).phone === known, hasPassword: true } }))
  const country = useCountry()
  country.code.value = 'KR'
  const signIn = async (ask: () => Promise<unknown>) => void (await ask())
  const form = usePhoneForm({ country, showRemembered: () => false, signIn })
  form.digits.value = known.slice(0, 9)
  await nextTick()
  await form.lookup.look()
  form.digits.value = known
  await nextTick()
  form.password.value = 'Abcdefgh1'
  void form.lookup.look()
  await Promise.all([form.submit(), form.submit()])
  const [first, second, ...others] = requests.map(({ path }) => path)
  expect([first, second, others]).toEqual(['/auth/account-lookup', '/auth/account-lookup', ['/auth/password/login']])
})

test.each([
  ['CN', '+86 138-0001-0001', '13800010001'],
  ['CN', '\u202d+86 138 0001 0001\u202c', '13800010001'],
  ['CN', '138000100012', '13800010001'],
  ['MY', '012 345 6789', '123456789'],
])('in %s "%s" is the number %s', (code, typed, digits) =>
  expect(keepPhoneDigits(PHONE_DIAL_COUNTRIES[phoneCountryIndex(code)]!, typed)).toBe(digits),
)
