/** Which state, city and postcode stand beside an address that people type, correct and replace, by the real look-up. */
import { reactive, ref } from 'vue'
import { expect, test, vi } from 'vitest'
import type { MdacPlace } from '@/model/arrival-card/address'
import { emptyMdacForm, type MdacForm } from '@/model/arrival-card/form'
import { useStay } from '@/features/arrival-card/form/use-stay'
import { setServer } from '@/phone/testing/http'
import { lookUpAddress } from '../../server/arrival-card/postcodes'

const timer = vi.hoisted(() => ({ ring: () => {} }))
vi.mock('@/phone/pages', () => ({
  onPageUnload: () => {},
  usePageTimers: () => ({ later: (ring: () => void) => ((timer.ring = ring), () => {}) }),
}))
vi.mock('@/phone/layers/feedback', () => ({ showToast: () => {} }))
vi.mock('@/phone/network/http', () => import('@/phone/testing/http'))
vi.mock('@/phone/device/system', () => import('@/phone/testing/system'))

setServer(({ url }) => {
  const query = new URL(url).searchParams
  return { data: { ok: true, data: lookUpAddress(query.get('address1')!, query.get('address2')!) } }
})

/** What is typed in the first line, and perhaps in the second, before a pause, or what is set by hand. */
type Step = string | [address1: string, address2: string] | MdacPlace

const KL = 'WP KUALA LUMPUR'
const IN_KL = { state: KL, city: 'KUALA LUMPUR' }
const IN_PENANG = { state: 'PULAU PINANG', city: 'GEORGETOWN' }
const TUN_RAZAK = { ...IN_KL, postcode: '50400', address1: '348 JALAN TUN RAZAK' }

test.each<[string, Partial<MdacForm>, Step[], MdacPlace, warns?: 'warns']>([
  [
    'a town’s name follows a street of another',
    {},
    ['325 JALAN IPOH', '325 JALAN IPOH, KUALA LUMPUR'],
    { ...IN_KL, postcode: '50000' },
  ],
  [
    'the place first, then a slip in the address',
    {},
    [{ postcode: '51200', city: 'KUALA LUMPUR' }, 'SETNUL', 'SENTUL POINT, KUALA LUMPUR'],
    { ...IN_KL, postcode: '51200' },
  ],
  [
    'the postcode first, then a street of another town',
    {},
    [{ postcode: '51200' }, '325 JALAN IPOH'],
    { ...IN_KL, postcode: '51200' },
    'warns',
  ],
  [
    'the nearest city first, the usual state passed over',
    {},
    [{ postcode: '47500', city: 'PETALING JAYA' }, 'PERSIARAN LAGOON, BANDAR SUNWAY'],
    { state: 'SELANGOR', city: 'PETALING JAYA', postcode: '47500' },
  ],
  [
    'a postcode between two halves',
    {},
    ['10 LEBUH FARQUHAR', { postcode: '10200' }, '10 LEBUH FARQUHAR, PENANG'],
    { ...IN_PENANG, postcode: '10200' },
  ],
  [
    'the postcode first, for an address that nobody can place',
    {},
    [{ postcode: '10200' }, '10 LEBUH FARQUHAR'],
    { ...IN_PENANG, postcode: '10200' },
  ],
  [
    'a corrected state, then another address',
    {},
    ['12 JALAN AMPANG', { state: 'SELANGOR', city: 'AMPANG' }, '', '5 JALAN BURMAH, GEORGETOWN'],
    { ...IN_PENANG, postcode: '10000' },
  ],
  ['a stored card, its town added', TUN_RAZAK, ['348 JALAN TUN RAZAK, KUALA LUMPUR'], { ...IN_KL, postcode: '50400' }],
  [
    'a stored card, the next trip elsewhere',
    TUN_RAZAK,
    ['5 JALAN BURMAH', '5 JALAN BURMAH, GEORGETOWN'],
    { ...IN_PENANG, postcode: '10000' },
  ],
  [
    'a stored card, the next trip’s place first',
    { ...IN_PENANG, postcode: '10200', address1: '10 LEBUH FARQUHAR' },
    [{ postcode: '50300', state: KL }, 'HOTEL STRIPES, KUALA LUMPUR'],
    { ...IN_KL, postcode: '50300' },
  ],
  [
    'a stored card, its town left standing until the next one is typed',
    { ...TUN_RAZAK, address2: 'KUALA LUMPUR' },
    ['', '12 JALAN NGEE HENG', ['12 JALAN NGEE HENG', '80000 JOHOR BAHRU']],
    { state: 'JOHOR', city: 'JOHOR BAHRU', postcode: '80000' },
  ],
  [
    'two hotels, and the place of the second one first',
    {},
    ['8 JALAN IMBI, KUALA LUMPUR', { postcode: '10200', ...IN_PENANG }, '10 LEBUH FARQUHAR, PENANG'],
    { ...IN_PENANG, postcode: '10200' },
  ],
  [
    'a stored card, then an address that nobody can place',
    TUN_RAZAK,
    ['HOTEL SERI'],
    { ...IN_KL, postcode: '50400' },
    'warns',
  ],
  [
    'the place, then one correction after another',
    {},
    ['12 JALAN IPOH', { ...IN_KL, postcode: '51200' }, '12 JALAN IPOH, TAMAN RAINBOW', '14 JALAN IPOH, TAMAN RAINBOW'],
    { ...IN_KL, postcode: '51200' },
    'warns',
  ],
  [
    'the same for an address that nobody can place, then its town',
    {},
    [
      '16 JALAN WAWASAN',
      { state: 'SELANGOR', city: 'PETALING JAYA', postcode: '47140' },
      '16 JALAN WAWASAN, TAMAN RAINBOW',
      '18 JALAN WAWASAN, TAMAN RAINBOW',
      '18 JALAN WAWASAN, TAMAN RAINBOW, PUCHONG',
    ],
    { state: 'SELANGOR', city: 'PETALING JAYA', postcode: '47140' },
  ],
  [
    'a stored card, a slip, and its town added with the correction',
    TUN_RAZAK,
    ['348 JLAAN TUN RAZAK', '348 JALAN TUN RAZAK, KUALA LUMPUR'],
    { ...IN_KL, postcode: '50400' },
  ],
  [
    'a stored card, the same address in other letters',
    { ...TUN_RAZAK, address1: '348 JALAN TUN RAZAK KUALA LUMPUR' },
    ['Level 3, 348 Jalan Tun Razak, Kuala Lumpur'],
    { ...IN_KL, postcode: '50400' },
  ],
  [
    'a stored card, the next trip in the same town',
    { ...TUN_RAZAK, postcode: '50450', address1: '9 JALAN PINANG KUALA LUMPUR' },
    ['HOTEL STRIPES, KUALA LUMPUR'],
    { ...IN_KL, postcode: '50000' },
  ],
  [
    'the same, with a pause over the half that is left',
    { ...TUN_RAZAK, postcode: '50450', address1: '9 JALAN PINANG' },
    ['9 JALAN', '9 JALAN TUN RAZAK, KUALA LUMPUR'],
    { ...IN_KL, postcode: '50000' },
  ],
  [
    'a dash for an address, then two others',
    {},
    ['-', { ...IN_KL, postcode: '50450' }, '9 JALAN PINANG, KUALA LUMPUR', '5 JALAN BURMAH, GEORGETOWN'],
    { ...IN_PENANG, postcode: '10000' },
  ],
  [
    'a guess of which only the state was put right',
    {},
    ['10 LEBUH FARQUHAR', { state: 'PULAU PINANG' }],
    { state: 'PULAU PINANG', city: 'KUALA LUMPUR', postcode: '50000' },
    'warns',
  ],
])('%s', async (_, stored, steps, expected, warns) => {
  const form = reactive({ ...emptyMdacForm(), ...stored })
  const edit = (changes: Partial<MdacForm>) => void Object.assign(form, changes)
  const stay = useStay({ form, generation: ref(0), edit } as never)
  for (const step of steps) {
    if (typeof step === 'object' && !Array.isArray(step)) {
      for (const [field, value] of Object.entries(step)) stay.setPlace(field as keyof MdacPlace, value)
      continue
    }
    const [address1, address2 = form.address2] = [step].flat()
    stay.typeAddress({ address1, address2 })
    timer.ring()
    await vi.waitUntil(() => !stay.addressResolving.value)
  }
  const { state, city, postcode } = form
  expect({ state, city, postcode }).toEqual(expected)
  expect(Boolean(stay.addressResolveNotice.value)).toBe(warns === 'warns')
})
