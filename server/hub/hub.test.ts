import { expect, test } from 'vitest'
import { createBlankHubItem, type HubItem } from '@/model/hub/hub-items'
import { openTestServer } from '../core/test-server'
import { demoAccounts } from '../demo/accounts'
import { SystemMessages } from '../notices/records'
import { HubItems } from './records'

const { api, services, as } = await openTestServer()
const items = services.db.collection(HubItems)
type Account = Parameters<typeof as>[0]
type Method = 'GET' | 'POST' | 'PUT' | 'PATCH' | 'DELETE'

const call = (account: Account, method: Method, path: string, payload?: object) =>
  api.inject({ method, url: `/admin/hub/${path}`, headers: as(account), payload })
const itemAfter = async (...request: Parameters<typeof call>): Promise<HubItem> => (await call(...request)).json().item
const shown = (id?: number) => api.inject({ url: `/hub/public/${id}` })
const newItem = (module: string, sub: string) => ({
  ...createBlankHubItem(module, sub),
  title: '新课',
  cover_image: { key: 'hub/a.jpg', updatedAt: 0 },
  status: 'online',
})

test('staff reach only their own kinds, and only administrators decide', async () => {
  const kindsOf = async (account: Account) =>
    new Set((await call(account, 'GET', 'items')).json().list.map((item: HubItem) => item.sub_category))
  expect(await kindsOf('sportSupervisor')).toEqual(new Set(['swim', 'fitness']))
  expect(await kindsOf('supervisor')).toEqual(new Set(['intl-school']))
  const refused: Parameters<typeof call>[] = [
    ['merchant', 'GET', 'items'],
    ['supervisor', 'GET', 'items/531'],
    ['supervisor', 'PUT', 'items/531', newItem('english', 'intl-school')],
    ['sportSupervisor', 'POST', 'items', newItem('sport', 'weekend')],
    ['sportSupervisor', 'POST', 'items/531/approve'],
    ['sportSupervisor', 'PATCH', 'items/531/status', { status: 'offline' }],
    ['sportSupervisor', 'DELETE', 'items/531'],
    ['sportSupervisor', 'PATCH', 'app-options', { module: 'stay', action: 'addRegion', label: '云顶' }],
    ['sportSupervisor', 'PATCH', 'app-options', { module: 'sport', action: 'addHomeSloganTag', label: '新' }],
  ]
  for (const request of refused) expect((await call(...request)).statusCode, request.join(' ')).toBe(403)
})

test('what a sport supervisor saves reaches families only through a review', async () => {
  const sent = { ...newItem('sport', 'swim'), is_recommended: true, content: { rating: 1 } }
  const { id, ...created } = await itemAfter('sportSupervisor', 'POST', 'items', sent)
  expect(created).toMatchObject({ status: 'pending', is_recommended: false, content: { rating: 5 } })
  expect((await shown(id)).statusCode).toBe(404)
  expect((await itemAfter('admin', 'POST', `items/${id}/reject`)).status).toBe('offline')
  await call('sportSupervisor', 'PUT', `items/${id}`, sent)
  await call('admin', 'POST', `items/${id}/approve`)

  const submit = (title: string) => call('sportSupervisor', 'PUT', `items/${id}`, { ...sent, title })
  expect((await submit('改一')).json().item.pending_content).toEqual({ title: '改一' })
  expect((await submit('改二')).statusCode).toBe(409)
  expect((await shown(id)).body).not.toContain('改一')
  await call('admin', 'POST', `items/${id}/reject`)
  await submit('改三')
  // The card of an administrator who has loaded the list before.
  const seenSubmission = items.get(id!)!.submitted_at
  items.update(id!, item => (item.submitted_at = new Date(0).toISOString()))
  expect((await call('admin', 'POST', `items/${id}/approve`, { seenSubmission })).json().error).toBe('SUBMITTED_ANEW')
  await call('admin', 'POST', `items/${id}/approve`, { seenSubmission: items.get(id!)!.submitted_at })
  expect((await shown(id)).json().item.title).toBe('改三')
  expect((await call('admin', 'POST', `items/${id}/approve`)).statusCode).toBe(409)
})

test('an item that is sent again because the answer was lost is there once', async () => {
  const sent = { ...newItem('life', 'local-service'), tags: ['上门'], content: { serviceType: '家政' } }
  const first = await itemAfter('admin', 'POST', 'items', sent)
  expect(await itemAfter('admin', 'POST', 'items', sent)).toEqual(first)
  expect((await itemAfter('admin', 'POST', 'items', { ...sent, title: '新课二' })).id).not.toBe(first.id)
})

test('a deleted item takes no change until it is restored to what it was', async () => {
  const { id } = await itemAfter('admin', 'POST', 'items', newItem('travel', 'weekend'))
  await call('admin', 'PATCH', `items/${id}/status`, { status: 'offline' })
  await call('admin', 'DELETE', `items/${id}`)
  await call('admin', 'DELETE', `items/${id}`)
  expect((await call('admin', 'PUT', `items/${id}`, newItem('travel', 'weekend'))).statusCode).toBe(409)
  expect((await call('admin', 'PATCH', `items/${id}/status`, { status: 'online' })).statusCode).toBe(409)
  expect((await itemAfter('admin', 'PATCH', `items/${id}/restore`)).status).toBe('offline')
})

test('an administrator who edits an item publishes the changes that waited in it', async () => {
  const stored = items.get(522)!
  await call('admin', 'PUT', 'items/522', { ...stored, ...stored.pending_content, title: '改名' })
  expect(items.get(522)).toMatchObject({ title: '改名', price_text: 'RM 3,950/月' })
  expect(items.get(522)).not.toHaveProperty('pending_content')
})

test('nobody writes over what they have not seen, and families read only what was approved', async () => {
  const read = (account: Account) => itemAfter(account, 'GET', 'items/502')
  const save = (account: Account, seen: HubItem, fields: object) =>
    call(account, 'PUT', 'items/502', { ...seen, ...seen.pending_content, ...seen.rejected_content, ...fields })
  const families = async () => (await shown(502)).json().item
  const before = await read('admin')
  await save('supervisor', before, { price_text: 'RM 1/年' })
  expect((await save('admin', before, { title_en: 'Late' })).json()).toMatchObject({ error: 'NEWER_VERSION' })
  expect(await families()).toMatchObject({ title_en: before.title_en, price_text: before.price_text })
  await save('admin', await read('admin'), { title_en: 'Seen' })
  expect(await families()).toMatchObject({ title_en: 'Seen', price_text: 'RM 1/年' })
  expect(await families()).not.toHaveProperty('version')

  await save('supervisor', await read('supervisor'), { content: { ...before.content, intro: '新介绍' } })
  const { revision } = await read('admin')
  await save('supervisor', await read('supervisor'), { subtitle: '再交' })
  expect((await call('admin', 'POST', 'items/502/approve', { revision })).statusCode).toBe(409)
  await call('admin', 'POST', 'items/502/reject', { reason: '价格不对' })
  expect((await read('supervisor')).reject_reason).toBe('价格不对')
  const [told] = services.db.collection(SystemMessages).find({ uid: demoAccounts.supervisor.id }, { order: '-id' })
  expect(told!.body[0]).toContain('价格不对')

  const phone = { ...before.content, phone: '+60 3' }
  await save('admin', { ...(await read('admin')), rejected_content: undefined }, { content: phone })
  await save('supervisor', await read('supervisor'), { status: 'offline' })
  expect(await families()).toMatchObject({ subtitle: before.subtitle, content: phone })
  expect(await itemAfter('admin', 'POST', 'items/502/approve', await read('admin'))).toMatchObject({
    status: 'offline',
    subtitle: '再交',
    content: { intro: '新介绍', phone: '+60 3' },
  })
  // What was refused doesn't go online by itself, and can be dropped.
  await save('supervisor', await read('supervisor'), { title: '不行', status: 'online' })
  await call('admin', 'POST', 'items/502/reject')
  expect((await itemAfter('admin', 'PATCH', 'items/502/status', { status: 'online' })).title).toBe(before.title)
  await call('supervisor', 'DELETE', 'items/502/rejected')
  expect(await read('supervisor')).not.toHaveProperty('rejected_content')
})

test('the items of a section follow a renamed region or tag', async () => {
  const rename = (fields: object) => call('admin', 'PATCH', 'app-options', { module: 'sport', ...fields })
  await rename({ action: 'renameRegion', oldLabel: '吉隆坡KLCC双子塔', label: '双子塔', labelEn: 'KLCC' })
  await rename({ action: 'renameHomeSloganTag', oldLabel: '全英文', newLabel: '英文授课', newLabelEn: '' })
  expect(items.get(531)).toMatchObject({
    region: '双子塔',
    content: { homeSloganTags: expect.arrayContaining(['英文授课']) },
  })
  expect(items.count({ module: 'stay' })).toBeGreaterThan(0)
  expect(items.count({ module: 'stay', region: '双子塔' })).toBe(0)
})
