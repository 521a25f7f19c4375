import { expect, test } from 'vitest'
import { readHubItem } from '../hub/read-hub-item'
import { serviceOffer } from './offers'

const fitnessClass = (content: object) => readHubItem({ id: 1, module: 'sport', sub_category: 'swim', content })

test.each([
  [{ priceOriginalRm: '1099', priceCurrentRm: 'RM 899' }, 'RM 899', ''],
  [{ priceOriginalRm: '1,099', registrationFee: 'RM 50', bookFee: '20' }, 'RM 1,099', 'RM 50 + RM 20'],
  [{ priceRm: '899', registrationFee: '0', bookFee: '免费' }, 'RM 899', ''],
])('a fitness class with %j costs %s, and fees of "%s"', (content, priceText, feesText) => {
  expect(serviceOffer(fitnessClass(content))).toEqual({ ok: true, priceText, feesText })
})

test('no fitness class is sold for an amount in another currency', () => {
  expect(serviceOffer(fitnessClass({ priceCurrentRm: 'USD 45' }))).toMatchObject({ ok: false, lacksPrice: true })
})
