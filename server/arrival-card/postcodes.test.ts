import { expect, test } from 'vitest'
import { lookUpAddress } from './postcodes'

test.each([
  ['18 Jalan Kiara 3', '50480 Kuala Lumpur', { postcode: '50480', city: 'KUALA LUMPUR', source: 'extracted' }],
  ['Jalan Kuala Lumpur, 47500', '', { state: 'SELANGOR', city: 'SUBANG JAYA', source: 'extracted_postcode' }],
  ['Pantai Cenang 07000', '', { postcode: '07000', state: 'KEDAH' }],
  ['Mont Kiara, Kuala Lumpur', '', { postcode: '50480', source: 'pos_match', matchedLocation: 'MONT KIARA' }],
  ['Kampang Lane', '', { postcode: '50000', unrecognized: true }],
  ['Ipoh 29000', '', { postcode: '29000', unrecognized: true }],
])('%s %s', (address1, address2, found) => {
  expect(lookUpAddress(address1, address2)).toMatchObject(found)
})
