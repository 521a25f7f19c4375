import { expect, test } from 'vitest'
import { newUser, Users, type User } from '../account/records'
import { openTestServer } from '../core/test-server'
import { demoAccounts } from '../demo/accounts'
import { Institutions } from '../institutions/records'
import { Commissions } from '../promotion/records'

const { api, as, services } = await openTestServer()
const { admin, merchant, parent, promoter } = demoAccounts

async function call(route: string, payload?: object, headers = as('admin')) {
  const [method, url] = route.split(' ') as ['GET', string]
  const answer = await api.inject({ method, url, payload, headers })
  return { status: answer.statusCode, ...answer.json() }
}

test.each([
  '林晓雯',
  '138-0001-0001',
  '１３８０００１０００１',
  '86 13800010001',
  '8613800010001',
  '+86 138 0001 0001',
])('the search "%s" finds the account', async q => {
  expect(await call(`GET /admin/users?q=${encodeURIComponent(q)}`)).toMatchObject({
    total: 1,
    users: [{ uid: parent.id }],
  })
})

test('a role is searched for among all accounts, and counted', async () => {
  const { total, users, roleCounts } = await call('GET /admin/users?role=supervisor&limit=1')
  expect([total, users[0].role, roleCounts.supervisor]).toEqual([roleCounts.supervisor, 'supervisor', total])
  expect((await call('GET /admin/users')).total).toBeGreaterThan(total)
})

test('an account without a number can be renamed, and none loses its name', async () => {
  const { id } = services.db.collection(Users).insert(newUser({ phone: '', nickName: 'Mei' }))
  const rename = (nickName: string) => call(`PATCH /admin/users/${id}/account`, { nickName })
  expect(await rename('美')).toMatchObject({ user: { nickName: '美', phone: '' } })
  expect(await rename(' ')).toMatchObject({ status: 400, error: 'INVALID_NICKNAME' })
})

test('what staff left as they saw it keeps what its owner has changed since', async () => {
  const { id } = services.db.collection(Users).insert(newUser({ phone: '13912345678', nickName: 'New' }))
  const seen = { seenPhone: '+60111111111', seenNickName: 'Old' }
  const form = { countryCode: 'MY', phone: '0111111111', nickName: 'Old' }
  const save = (fields: object) => call(`PATCH /admin/users/${id}/account`, { ...form, ...seen, ...fields })
  expect(await save({})).toMatchObject({ user: { phone: '13912345678', nickName: 'New' } })
  expect(await save({ nickName: 'Staff' })).toMatchObject({ user: { phone: '13912345678', nickName: 'Staff' } })
  expect(await save({ phone: '0122222222' })).toMatchObject({ user: { phone: '+60122222222', nickName: 'Staff' } })
})

test('a replaced number signs out whom it has let in; one that nobody has proven has let nobody in', async () => {
  const users = services.db.collection(Users)
  const stateAfter = async (phoneVerifySource: User['phoneVerifySource'], phone: string) => {
    const { id } = users.insert({ ...newUser({ phone, nickName: 'Ann' }), phoneVerifySource })
    const headers = { authorization: `Bearer ${services.sessions.begin(id, { id: '', label: '' }).token}` }
    await call(`PATCH /admin/users/${id}/account`, { phone: `${Number(phone) + 1}`, nickName: 'Ann' })
    return (await call('GET /user/me', undefined, headers)).status
  }
  expect([await stateAfter('sms', '13912340001'), await stateAfter('', '13912340003')]).toEqual([401, 200])
})

test('only administrators see accounts, and the last of them stays', async () => {
  expect(await call('GET /admin/users', undefined, as('supervisor'))).toMatchObject({ status: 403 })
  expect(await call(`PATCH /admin/users/${admin.id}/role`, { role: 'user' })).toMatchObject({ error: 'LAST_ADMIN' })
  expect(await call(`DELETE /admin/users/${admin.id}`)).toMatchObject({ error: 'LAST_ADMIN' })
})

test('a promoter who is owed money stays, also for an administrator; a role is no obstacle', async () => {
  expect(await call(`DELETE /admin/users/${promoter.id}`)).toMatchObject({
    status: 409,
    message: expect.stringContaining('还有佣金未提现或未打款'),
  })
  expect(services.db.collection(Commissions).count({ voidReason: '代理账号已注销' })).toBe(0)
  expect(await call(`DELETE /admin/users/${demoAccounts.sportSupervisor.id}`)).toMatchObject({ status: 200 })
})

test('a merchant who loses the role loses the schools, with the token that is in use', async () => {
  const headers = as('merchant')
  await call(`PATCH /admin/users/${merchant.id}/role`, { role: 'supervisor' })
  expect(services.db.collection(Institutions).count({ merchantUid: merchant.id })).toBe(0)
  await call(`PATCH /admin/users/${merchant.id}/role`, { role: 'user' })
  expect(await call('GET /merchant/institutions', undefined, headers)).toMatchObject({ status: 403 })
})

test('a refused change of an account changes nothing; a new password signs its phones out', async () => {
  const headers = as('promoter')
  const change = (fields: object) =>
    call(`PATCH /admin/users/${promoter.id}/account`, {
      countryCode: 'MY',
      phone: '0123456789',
      nickName: '悠',
      ...fields,
    })
  const password = { password: 'Another2027', confirmPassword: 'Another2027' }
  expect(await change({ ...password, countryCode: 'CN', phone: parent.phone })).toMatchObject({ error: 'PHONE_IN_USE' })
  expect(await change({ password: 'short', confirmPassword: 'short' })).toMatchObject({ error: 'WEAK_PASSWORD' })
  expect(await call('GET /user/me', undefined, headers)).toMatchObject({ user: { nickName: promoter.nickName } })

  expect(await change(password)).toMatchObject({ user: { nickName: '悠', phone: '+60123456789' } })
  expect(await call('GET /user/me', undefined, headers)).toMatchObject({ error: 'SESSION_REVOKED' })
})
