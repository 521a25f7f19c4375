/*
 * Checks the minutes left to withdraw against a fixed time, so that the clock of the machine has
 * no influence. Each row is laid over a pending status and passes through `applyAuditState`, which
 * tests the defaults for absent fields along with the sum.
 */
import { expect, test } from 'vitest'
import { createReview, minutesLeftToWithdraw } from './audit-state'

const NOW = Date.parse('2026-07-01T10:00:00Z')
const at = (seconds: number) => new Date(NOW + seconds * 1000).toISOString()

test.each([
  [{ submittedAt: at(-60) }, 14],
  [{ submittedAt: at(-900) }, 0],
  [{ submittedAt: at(-3600), withdrawDeadlineAt: at(61) }, 2],
  [{ submittedAt: at(0), withdrawDeadlineAt: at(-1) }, 0],
  [{ submittedAt: at(0), withdrawDeadlineAt: 'soon' }, 0],
  [{ submittedAt: at(0), reviewOpenedAt: at(0) }, 0],
  [{ submittedAt: at(0), status: 'approved' }, 0],
  [{ submittedAt: at(0), status: 'approved', hasPendingUpdate: true }, 15],
  [{}, 0],
])('%o leaves %i minutes to withdraw', (item, minutes) => {
  const { review, applyAuditState } = createReview()
  applyAuditState({ status: 'pending', ...item })
  expect(minutesLeftToWithdraw(review.value, NOW)).toBe(minutes)
})
