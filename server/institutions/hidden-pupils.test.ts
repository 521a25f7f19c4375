/*
 * Follows one child's name through the public answers while its family changes its wish, pays and
 * leaves. Each step builds on the state that the one before it left in the shared database, so
 * their order matters.
 */
import { expect, test } from 'vitest'
import { openTestServer } from '../core/test-server'
import { demoAccounts } from '../demo/accounts'
import { settleOrder } from '../enrollment/orders'
import { Orders } from '../enrollment/records'
import { followFamilyWish } from './hidden-pupils'

const { api, services, as } = await openTestServer()
const { db } = services
const uid = demoAccounts.parent.id

async function call(line: string, caller?: keyof typeof demoAccounts, payload?: object) {
  const [method = '', url = ''] = line.split(' ')
  return (await api.inject({ method: method as 'GET', url, headers: caller && as(caller), payload })).json()
}

test('a hidden child sits unseen in the classes of a school that its family has paid, also after its account', async () => {
  const ofSchool = ({ id }: { id: number }) => id === 101
  // Gives two results, the school's own page and its row in the list, by searching the whole
  // answer for the name. A leak in any field would therefore show.
  const isSeen = async () => {
    const { institution } = await call('GET /institutions/public/101')
    const row = (await call('GET /institutions/public')).list.find(ofSchool)
    return [institution, row].map(each => JSON.stringify(each).includes('Mei Lin'))
  }
  const { draft } = await call('GET /admin/institutions/101', 'admin')
  const [[key, config]] = Object.entries<object>(draft.enrollmentConfig.classes) as [[string, object]]
  const students = [{ nameZh: '林美', nameEn: 'Mei Lin', age: '7', nationality: '中国' }]
  // Only the first class is changed, and it is set to be shown, or the name would be absent for
  // another reason.
  const classes = { ...draft.enrollmentConfig.classes, [key]: { ...config, showClass: true, students } }
  const content = { ...draft, enrollmentConfig: { ...draft.enrollmentConfig, classes } }
  await call('POST /admin/institutions/101/publish', 'admin', { content })
  const wish = (childProfileVisible: boolean) =>
    call('PATCH /user/profile', 'parent', { childNameZh: '', childNameEn: 'mei lin', childProfileVisible })
  const orders = db.collection(Orders)
  // Copied before the deletion below, which might remove this very order.
  const { id: _, ...other } = orders.first({})!
  // Without a paid order the wish has no effect at this school, which the first check after it
  // shows. The wish also spells the name in lower case, so matching must not depend on case.
  orders.delete({ uid, productId: '101' })
  await wish(false)
  expect(await isSeen()).toEqual([true, true])
  const order = { uid, type: 'institution', productId: '101', status: 'pending', paidAt: null } as const
  const { id } = orders.insert({ ...other, ...order })
  // The wish was made earlier, so settling the order has to apply it.
  settleOrder(db, id, 'paid')
  expect(await isSeen()).toEqual([false, false])
  await wish(true)
  expect(await isSeen()).toEqual([true, true])
  // The last wish was to be visible, yet leaving hides the child all the same.
  followFamilyWish(db, uid, { isLeaving: true })
  expect(await isSeen()).toEqual([false, false])
})
