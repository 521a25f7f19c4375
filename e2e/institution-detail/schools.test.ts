/*
 * Submits a changed phone number with a note on its own server, then finds that note's card as an
 * admin and polls until the old 2102 stands before the new 2199.
 */
import { expect, test } from 'vitest'
import { openPhone, startOwnServer } from '../support/harness'
import { submitChanges } from '../support/school-changes'

const path = '/#/dev/school'

test('whoever reviews a school reads what has changed', async () => {
  const server = await startOwnServer()
  await submitChanges(server, { phone: '+60 3-0155 2199' }, '换了电话')

  const staff = await openPhone({ as: 'admin', server, path: `${path}?view=changes` })
  const school = staff.locator('.card', { hasText: '换了电话' })
  const change = school.locator('.change', { hasText: '机构电话' })
  await expect.poll(() => change.textContent()).toMatch(/2102.+2199/s)
})
