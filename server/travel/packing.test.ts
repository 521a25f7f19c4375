import { expect, test } from 'vitest'
import { toPackingState } from '@/model/travel/packing-state'
import { openTestServer } from '../core/test-server'

const { api, as } = await openTestServer()
type Caller = Parameters<typeof as>[0]

const put = (url: string, account: Caller, payload: object) =>
  api.inject({ method: 'PUT', url, headers: as(account), payload })
const stateOf = async (account: Caller) =>
  (await api.inject({ url: '/user/travel-packing', headers: as(account) })).json().state

test('an account keeps its own state, within bounds', async () => {
  const own = (n: number) => ({ id: `custom_${n}`, name: '泳镜', categoryId: 'cat_daily' })
  const state = toPackingState({ presetRev: 3, checked: { i_visa: true }, customItems: [own(0)] })
  await put('/user/travel-packing', 'agent', { state })

  for (const wrong of [
    { customItems: Array.from({ length: 21 }, (_, n) => own(n)) },
    { customItems: [{ ...own(1), name: ' ' }] },
    { checked: { ['x'.repeat(100_000)]: true } },
  ]) {
    expect((await put('/user/travel-packing', 'agent', { state: { ...state, ...wrong } })).statusCode).toBe(400)
  }
  expect(await stateOf('agent')).toEqual(state)
  expect(await stateOf('merchant')).toEqual(toPackingState())
})

test('only an administrator publishes a preset, and only a sound one', async () => {
  const publish = async (account: Caller, categories: object[]) =>
    (await put('/admin/travel-packing/preset', account, { categories })).statusCode
  const hat = { id: 'hat', name: '帽子', level: 'optional' }
  const category = (id: string, sortOrder: number, items: object[] = []) => ({ id, name: id, sortOrder, items })

  expect(await publish('parent', [category('a', 0)])).toBe(403)
  expect(await publish('admin', [])).toBe(400)
  expect(await publish('admin', [category('a', 0, [hat]), category('b', 1, [hat])])).toBe(400)
  expect(await publish('admin', [category('a', 7, [hat]), category('b', 2)])).toBe(200)
  expect((await api.inject({ url: '/travel-packing/preset' })).json().categories).toMatchObject([
    { id: 'b', sortOrder: 0 },
    { id: 'a', sortOrder: 1, items: [hat] },
  ])
})

test('two phones of a family pack at the same time, and neither undoes what the other has done', async () => {
  const bag = (id: string) => ({ id, name: id, categoryId: 'cat_daily' })
  const before = toPackingState({ checked: { hat: true, pen: true }, customItems: [bag('kite')] })
  await put('/user/travel-packing', 'promoter', { state: before })
  const save = (state: object) => put('/user/travel-packing', 'promoter', { state: { ...before, ...state }, before })
  await save({ checked: { hat: true, pen: true, passport: true }, hiddenOptional: ['umbrella'] })
  await save({ checked: { pen: true, visa: true }, customItems: [bag('kite'), bag('ball')] })
  const packed = { checked: { pen: true, passport: true, visa: true }, hiddenOptional: ['umbrella'] }
  expect(await stateOf('promoter')).toMatchObject({ ...packed, customItems: [{ id: 'kite' }, { id: 'ball' }] })
  const full = Array.from({ length: 20 }, (_, n) => bag(`own ${n}`))
  await save({ customItems: full })
  const { customItems } = await stateOf('promoter')
  expect(customItems).toHaveLength(21)
  expect((await save({ customItems: customItems.slice(1) })).statusCode).toBe(200)
  expect((await save({ customItems: [...customItems, bag('one more')] })).statusCode).toBe(400)
})
