/*
 * Checks two views of the schools: the home list, which must look the same after a restart without
 * network, and the changes that staff see when a school has edited its data.
 */
import { expect, test } from 'vitest'
import { demoAccounts } from '../server/demo/accounts'
import { signIn } from './accounts'
import { openPhone, restartPhone, startOwnServer } from './harness'
import { picturesAreShown, restartOffline } from './kept-pictures'
import { submitChanges } from './school-changes'

const path = '/#/dev/school'

test('without network the home list is there at once, with its covers and ratings', async () => {
  const online = await openPhone({ path: `${path}?view=home`, expectErrors: [/ERR_INTERNET_DISCONNECTED/] })
  await picturesAreShown(online)
  // Taken while online as the measure for the offline list, which must have the same texts in the
  // same order.
  const words = await online.locator('.item').allTextContents()
  expect(words).toHaveLength(24)
  expect(words[0]).toMatch(/Twin Palms.+4\.8.+13条评论.+RM/)

  const page = await restartOffline(online, `${path}?view=home`)
  expect(await page.locator('.item').allTextContents()).toEqual(words)
  await picturesAreShown(page)
})

test('whoever reviews a school reads what has changed', async () => {
  const server = await startOwnServer()
  await submitChanges(server, { phone: '+60 3-0155 2199' }, '换了电话')

  const page = await openPhone({ path: '/#/subPkg/login/login', server })
  await signIn(page, demoAccounts.admin.phone)
  // The restart gives a new page object; the signed-in `page` isn't used after it.
  const staff = await restartPhone(page, `${path}?view=changes`)
  const school = staff.locator('.card', { hasText: '换了电话' })
  const change = school.locator('.change', { hasText: '机构电话' })
  // The old number's ending must come before the new one's. The s flag lets the dot cross line
  // breaks between them.
  await expect.poll(() => change.textContent()).toMatch(/2102.+2199/s)
})
