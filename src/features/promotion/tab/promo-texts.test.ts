import { expect, test } from 'vitest'
import { earningTotals } from './promo-texts'

const dollars = [{ currency: 'USD', amount: 8 }]

test.each([
  [{}, 'RM 0.00', 'RM 0.00'],
  [{ pendingAmount: 12.5, withdrawableAmount: 3 }, 'RM 12.50', 'RM 3.00'],
  [
    { pendingAmount: 0, otherPending: dollars, availableAmount: 80, otherAvailable: dollars },
    'USD 8.00',
    'RM 80.00 + USD 8.00',
  ],
])('the sums of %j keep their currencies apart', (summary, observing, withdrawable) => {
  expect(earningTotals({ summary })).toMatchObject({ observing, withdrawable })
})
