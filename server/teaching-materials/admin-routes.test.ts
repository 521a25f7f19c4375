import { expect, test } from 'vitest'
import { openTestServer } from '../core/test-server'

const { api, as } = await openTestServer()
type Caller = Parameters<typeof as>[0]

const call = (account: Caller, method: 'GET' | 'POST' | 'PUT' | 'DELETE', path = '', payload?: object) =>
  api.inject({ method, url: `/admin/teaching-material-templates${path}`, headers: as(account), payload })
const series = (text: string, cover: unknown = { key: 'materials/a.jpg', updatedAt: 1 }) => ({
  text,
  levels: [{}, { name: 'Two' }],
  images: ['', cover],
})
const publicNames = async () =>
  (await api.inject({ url: '/teaching-material-templates' })).json().list.map((each: { text: string }) => each.text)
const lastWaiting = async () => (await call('admin', 'GET', '/reviews/pending')).json().list.at(-1)

test('only staff save, and only a series with a free name and a public cover', async () => {
  const tries: [Caller, object, number][] = [
    ['merchant', series('New'), 403],
    ['admin', series(' '), 400],
    ['admin', series('New', ''), 400],
    ['admin', series('New', '_doc/tmp/a.jpg'), 400],
    ['admin', series('New', { key: 'private/passport.jpg' }), 400],
    ['supervisor', series('teacup  TALK'), 409],
  ]
  for (const [account, body, status] of tries) expect((await call(account, 'POST', '', body)).statusCode).toBe(status)
})

test('a series that is sent again because the answer was lost is there once', async () => {
  const [first, second] = [
    await call('admin', 'POST', '', series('Twice')),
    await call('admin', 'POST', '', series('Twice')),
  ]
  expect([second.statusCode, second.json()]).toEqual([200, first.json()])
  const { id } = first.json().item
  await call('admin', 'DELETE', `/${id}`)
})

test("a supervisor's change counts only once an administrator has approved it", async () => {
  const { id } = (await call('admin', 'POST', '', series('First'))).json().item
  await call('supervisor', 'PUT', `/${id}`, series('Second'))
  const replaced = await lastWaiting()
  expect((await call('supervisor', 'PUT', `/${id}`, series('Third'))).json()).toEqual({ pending: true })
  const update = await lastWaiting()
  expect((await call('supervisor', 'POST', `/reviews/${update.id}/approve`)).statusCode).toBe(403)
  expect((await call('admin', 'POST', `/reviews/${replaced.id}/approve`)).statusCode).toBe(409)
  expect(await publicNames()).toContain('First')
  await call('admin', 'POST', `/reviews/${update.id}/approve`)

  await call('sportSupervisor', 'DELETE', `/${id}`)
  await call('admin', 'POST', `/reviews/${(await lastWaiting()).id}/reject`, { reason: '' })
  expect(await publicNames()).toContain('Third')

  await call('supervisor', 'PUT', `/${id}`, series('Fourth'))
  await call('admin', 'DELETE', `/${id}`)
  expect(await publicNames()).not.toContain('Third')
  expect((await lastWaiting()).templateId).not.toBe(id)
})

test('a supervisor goes on from what they have submitted, and an approval leaves alone what others have saved since', async () => {
  const listedTo = async (account: Caller, id: string) =>
    (await call(account, 'GET')).json().list.find((each: { id: string }) => each.id === id)
  const put = async (account: Caller, item: { id: string }, changes: object) =>
    (await call(account, 'PUT', `/${item.id}`, { ...item, ...changes })).json()
  const { item } = (await call('admin', 'POST', '', series('Shared'))).json()
  const { id } = item

  await put('supervisor', item, { note: 'mine' })
  const waiting = await listedTo('supervisor', id)
  expect(waiting).toMatchObject({ note: 'mine', review: { action: 'update', rejectReason: null } })
  await put('supervisor', waiting, { text: 'Shared by all' })
  const saved = await put('admin', item, { levels: [{ name: 'One', units: ['Unit 1'] }, { name: 'Two' }] })
  expect(saved.item).toMatchObject({ text: 'Shared', note: '', revision: item.revision + 1 })
  expect(await put('admin', item, { note: 'outdated' })).toMatchObject({ error: 'NEWER_VERSION' })
  expect(await put('supervisor', waiting, {})).toMatchObject({ error: 'NEWER_VERSION' })

  const { id: reviewId, payload, published, revision } = await lastWaiting()
  const merged = { text: 'Shared by all', note: 'mine', levels: [{ name: 'One', units: ['Unit 1'] }, { name: 'Two' }] }
  expect(payload).toMatchObject(merged)
  expect(published).toMatchObject({ text: 'Shared', levels: merged.levels })
  // A colleague has changed the template since this administrator has looked at the submission.
  await put('admin', saved.item, { images: saved.item.images })
  const unseen = await call('admin', 'POST', `/reviews/${reviewId}/approve`, { revision })
  expect(unseen.json()).toMatchObject({ error: 'NEWER_VERSION' })
  await call('admin', 'POST', `/reviews/${reviewId}/approve`, { revision: (await lastWaiting()).revision })
  const approved = await listedTo('supervisor', id)
  expect(approved).toMatchObject(merged)
  expect(approved.review).toBeUndefined()
  expect(await put('supervisor', waiting, {})).toMatchObject({ error: 'NEWER_VERSION' })
  await call('admin', 'DELETE', `/${id}`)
})

test('a rejected submission stays with its author, with the reason, until it is sent again or discarded', async () => {
  const own = async () =>
    (await call('supervisor', 'GET')).json().list.filter((each: { text: string }) => /^Draft/.test(each.text))
  await call('supervisor', 'POST', '', series('Draft'))
  const reject = async () =>
    call('admin', 'POST', `/reviews/${(await lastWaiting()).id}/reject`, { reason: 'Too short' })
  await reject()
  const [rejected] = await own()
  expect(rejected.review).toMatchObject({ action: 'create', rejectReason: 'Too short' })
  expect((await call('admin', 'POST', `/reviews/${rejected.review.id}/approve`)).statusCode).toBe(409)
  expect((await call('sportSupervisor', 'PUT', `/${rejected.id}`, rejected)).statusCode).toBe(404)

  await call('supervisor', 'PUT', `/${rejected.id}`, { ...rejected, text: 'Draft 2' })
  expect(await own()).toMatchObject([{ text: 'Draft 2', review: { rejectReason: null } }])
  await reject()
  await call('supervisor', 'DELETE', `/${(await own())[0].id}`)
  expect(await own()).toEqual([])
})
