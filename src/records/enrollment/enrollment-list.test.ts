/*
 * Takes lines through the wish list and into orders, with the phone's storage, a fake server and a
 * clock that stands still, then checks the sums and texts made from lines. Storage, clock and
 * server answer are set anew before each test, while the two listeners are registered once for the
 * whole run and only have their calls cleared. Tests that need other answers or times change them
 * midway, so the order of steps within a test matters.
 */
import { beforeEach, describe, expect, it, vi } from 'vitest'
import { appEventBus } from '@/base/event-bus'
import { applyLocale } from '@/locale/lookup'
import { normalizeEnrollmentConfig } from '@/model/classes/classes'
import { storage } from '@/phone/storage/storage'
import { noNetwork, setServer } from '@/phone/testing/http'
import { cacheHomeInstitutionList } from '../institutions/home-list'
import {
  enrollmentCategoryForSub,
  enrollmentItemToCompareRecord,
  institutionToEnrollmentItem,
  normalizeEnrollmentItem,
  withChanges,
} from './enrollment-item'
import {
  addToEnrollmentCart,
  countEnrollmentByStatus,
  deleteEnrollmentItems,
  findCartItemForProduct,
  loadEnrollmentItems,
  readEnrollmentItemsRaw,
  saveEnrollmentItems,
  setEnrollmentOrderSync,
  submitCartItems,
  updateEnrollmentItem,
} from './enrollment-list'
import {
  buildPayConfirmText,
  describeCheckout,
  enrollmentSelectionClassName,
  filterEnrollmentItems,
  sumEnrollmentPrices,
  totalPriceText,
} from './enrollment-texts'

vi.mock('@/phone/network/http', () => import('@/phone/testing/http'))
vi.mock('@/phone/pages', () => import('@/phone/testing/pages'))
vi.mock('@/phone/storage/protected-key', () => import('@/phone/testing/protected-key'))
vi.mock('@/phone/device/system', () => import('@/phone/testing/system'))

const changed = vi.fn()
const synced = vi.fn()
appEventBus.on('enrollment_list_changed', changed)
setEnrollmentOrderSync(synced)

const school = { id: 4, nameZh: '双棕', name: 'Palms', region: '槟城' }
const choice = { classKey: 'a', classLabel: '听说班', tuitionPeriod: '二周', priceText: 'RM:1600', classMaxCount: 8 }
const addSchool = () => addToEnrollmentCart(institutionToEnrollmentItem(school, choice))
/**
 * A line without a `type` counts as a school. The product id is what keeps the result from being
 * null.
 */
const line = (fields: object) => normalizeEnrollmentItem({ productId: 1, ...fields })!

beforeEach(() => {
  // The time of adding is part of a line's id, so a fixed clock makes ids such as
  // "institution:4:cart:1000000" predictable.
  vi.useFakeTimers({ now: 1_000_000 })
  // A line left by the test before would make the next `addSchool` a duplicate.
  for (const key of storage.keys()) storage.remove(key)
  setServer(() => ({ data: { enrollmentOrderEnabled: true } }))
  changed.mockClear()
  synced.mockClear()
})

describe('the wish list', () => {
  it('takes each product once, a school for each class', () => {
    expect(addSchool()).toMatchObject({
      ok: true,
      item: { id: 'institution:4:cart:1000000', title: '双棕', ...choice },
    })
    expect([changed.mock.calls.length, synced.mock.calls]).toEqual([1, [['anonymous']]])
    // The sum is read from `priceText` whenever a line is loaded, so storage holds only the text.
    expect(readEnrollmentItemsRaw()[0]).not.toHaveProperty('price')
    expect(addSchool()).toEqual({ ok: false, duplicate: true, message: '已在报名清单中' })
    expect(addToEnrollmentCart({ type: 'hub', productId: '' })).toEqual({ ok: false, message: '无效项目' })
    // Still the one call from the first adding: neither the duplicate nor the item without a
    // product announced a change.
    expect(changed).toHaveBeenCalledTimes(1)
    // The same number as the school, but a service, so it is another product.
    expect(addToEnrollmentCart({ type: 'hub', productId: 4 })).toMatchObject({ ok: true })
    const forSibling = { ...choice, classKey: 'b' }
    expect(addToEnrollmentCart(institutionToEnrollmentItem(school, forSibling))).toMatchObject({ ok: true })
  })

  it('changes and loses lines', () => {
    addSchool()
    const { id } = findCartItemForProduct('institution', '4')!
    vi.setSystemTime(1_000_005)
    // `id` and `status` are passed along to show that they are ignored: the line below keeps its
    // id and stays in the cart.
    expect(updateEnrollmentItem(id, { tuitionPeriod: '三周', id: 'x', status: 'paid' })).toEqual({ ok: true })
    expect(loadEnrollmentItems()).toMatchObject([{ id, status: 'cart', tuitionPeriod: '三周', updatedAt: 1_000_005 }])
    expect(updateEnrollmentItem('x', {})).toMatchObject({ message: '项目不存在' })
    expect(deleteEnrollmentItems([])).toMatchObject({ ok: false, message: '请选择要删除的项目' })
    // An id given twice counts as one deleted line.
    expect([deleteEnrollmentItems([id, id]), loadEnrollmentItems()]).toEqual([{ ok: true, count: 1 }, []])
  })

  it('says so when the phone keeps nothing', () => {
    // Only the next write fails. Listeners and sync must hear nothing of a line that was not
    // stored.
    vi.spyOn(storage, 'set').mockReturnValueOnce(false)
    expect(addSchool()).toEqual({ ok: false, message: '保存失败' })
    expect([changed, synced].map(({ mock }) => mock.calls.length)).toEqual([0, 0])
  })
})

describe('an order', () => {
  it('waits a day for its payment', async () => {
    // It names no product, so it can't be read as a line. Loading leaves it out, yet it must
    // survive every write up to the last check of the raw list.
    const unreadable = { title: '?' }
    saveEnrollmentItems([unreadable])
    addSchool()
    const { id } = findCartItemForProduct('institution', 4)!
    const expiresAt = 1_000_000 + 86_400_000
    expect(await submitCartItems([id, 'x'])).toMatchObject({ ok: true, count: 1, expiresAt })
    // The order has an id of its own, with "pending" in place of "cart". The school can then be
    // added once more, since its line is no longer in the cart.
    expect(loadEnrollmentItems()).toMatchObject([{ id: 'institution:4:pending:1000000', status: 'pending', expiresAt }])
    expect(addSchool()).toMatchObject({ ok: true })
    // One millisecond before the end the order still counts. At `expiresAt` itself it is over,
    // though it stays in storage.
    vi.setSystemTime(expiresAt - 1)
    expect(countEnrollmentByStatus()).toEqual({ cart: 1, pending: 1, paid: 0, refund: 0, total: 2 })
    vi.setSystemTime(expiresAt)
    synced.mockClear()
    // Only the server knows whether it was paid, so a sync is to ask.
    expect(countEnrollmentByStatus()).toMatchObject({ cart: 1, pending: 0 })
    expect(synced).toHaveBeenCalled()
    expect(readEnrollmentItemsRaw()).toMatchObject([{ status: 'cart' }, { status: 'pending' }, unreadable])
  })

  it('is refused while the platform takes none, as far as the phone knows', async () => {
    addSchool()
    const { id } = findCartItemForProduct('institution', 4)!
    setServer(() => ({ data: { enrollmentOrderEnabled: false } }))
    const refusal = { ok: false, message: '订单功能暂未开放，请稍后再试' }
    expect(await submitCartItems([id])).toEqual(refusal)
    // Without network the last answer decides, and that was a refusal.
    setServer(noNetwork)
    expect(await submitCartItems([id])).toEqual(refusal)
    // Once the kept answer is gone the phone knows nothing either way, and the last call below
    // goes through although there is still no network.
    storage.remove('enrollment_order_enabled_v1')
    expect(await submitCartItems([])).toMatchObject({ message: '请选择要提交的项目' })
    expect(await submitCartItems(['x'])).toMatchObject({ message: '没有可提交的项目' })
    expect(await submitCartItems([id])).toMatchObject({ ok: true })
  })
})

// Prices in words and empty ones add nothing: 12 + 3.5 is 15.5. The sum of 0.1 and 0.2 has to be
// exactly 0.3, which plain floating-point addition would miss. A number without a currency counts
// as RM, and the one beside the currency is taken, so "2 persons" is not the price. Two currencies
// have no common sum, and a total of zero gives null too.
it.each([
  [['RM 12', 'RM:3.5', '面议', ''], { currency: 'RM', amount: '15.5' }],
  [['0.1', '每人 0.2'], { currency: 'RM', amount: '0.3' }],
  [['2 persons usd 1,200 / day'], { currency: 'USD', amount: '1200' }],
  [['120 USD / day', '2 days USD 50'], { currency: 'USD', amount: '170' }],
  [['USD 10', 'RM 20'], null],
  [['RM 0', '面议'], null],
])('adds up %j', (prices, sum) => {
  expect(sumEnrollmentPrices(prices.map(priceText => line({ priceText })))).toEqual(sum)
})

it('names a total for each currency', () => {
  const lines = ['RM:7840', 'USD:915.5', '', 'RM:160'].map(priceText => line({ priceText }))
  // 7840 and 160 are added up as RM, while the dollars stand apart.
  expect(totalPriceText(lines)).toBe('RM 8,000 + USD 915.5')
  // `withChanges` has to read the price anew, or the total would still be that of RM:7840.
  expect(totalPriceText([withChanges(lines[0]!, { priceText: 'RM:90' })])).toBe('RM 90')
})

// One currency gives a sum, here 100 + 50, and leaves out the price in words. Without a sum the
// words themselves are shown. Two currencies, or no price text at all, leave only the number of
// lines.
it.each([
  [[], '提交付款'],
  [['RM:100', '面议', 'RM:50'], '提交付款 RM 150'],
  [['', '面议'], '提交付款 面议'],
  [['USD:10', 'RM:20'], '提交付款(2)'],
  [['', ''], '提交付款(2)'],
])('offers %j as "%s"', (prices, label) => {
  expect(describeCheckout(prices.map(priceText => line({ priceText })))).toBe(label)
})

it('offers a price without a sum in English as the line above has it', () => {
  applyLocale('en')
  expect(describeCheckout([line({ priceText: 'RM 1280-1500/月' })])).toBe('Checkout RM 1280-1500/month')
  // The language holds for the whole module, and the tests below expect Chinese texts.
  applyLocale('zh-Hans')
})

it('tells what was chosen', () => {
  const chosen = line({ title: '双棕', ...choice, classTerm: '2027-01', feesText: 'RM 240' })
  const swimming = line({ title: '泳课', type: 'hub', priceText: 'RM 899', feesText: 'RM 50' })
  // The fees of a school are part of its price, those of a service come on top, hence the two
  // wordings. A service has no class or period to name, and a line without a price text gets no
  // line for the amount.
  expect(buildPayConfirmText([chosen, swimming, line({ title: '豆蔻巷' })])).toBe(
    '1. 双棕\n   班级：听说班\n   学费：二周\n   开课：2027年1月\n   应付：RM 1,600（含附加费用 RM 240）\n\n2. 泳课\n   应付：RM 899（不含附加费用 RM 50）\n\n3. 豆蔻巷\n   班级：未选择\n   学费：未选择',
  )
})

it('names a class in the language of the phone, until the school has renamed it', async () => {
  const classDefs = [{ key: 'a', label: '听说班', labelEn: 'Speaking' }]
  await cacheHomeInstitutionList([{ id: 4, enrollmentConfig: normalizeEnrollmentConfig({ classDefs }) }])
  const nameOf = (classLabel: string) => enrollmentSelectionClassName(line({ productId: 4, classKey: 'a', classLabel }))
  // The first two labels are names that the school's class has now, so the phone's language
  // decides. "Talking" matches neither and is shown as it was stored.
  expect([nameOf('Speaking'), nameOf('听说班'), nameOf('Talking')]).toEqual(['听说班', '听说班', 'Talking'])
})

it('sorts lines into sections and comparisons', () => {
  const room = line({ type: 'hub', sub: 'share-room', category: enrollmentCategoryForSub('share-room') })
  const items = [line({ sub: 'institution' }), room]
  expect(filterEnrollmentItems(items, 'stay')).toEqual([room])
  expect(filterEnrollmentItems(items, 'english', 'english-inst')).toEqual([items[0]])
  expect(filterEnrollmentItems(items, 'stay', 'whole-rent')).toEqual([])
  // `id` is that of the product, not of the line, and `priceLine` is filled from `priceText`
  // because the line has none of its own.
  expect(enrollmentItemToCompareRecord(line({ ...room, priceText: 'RM 900' }))).toMatchObject({
    id: 1,
    module: 'stay',
    sub_category: 'share-room',
    priceLine: 'RM 900',
  })
})
