import { expect, test } from 'vitest'
import { openTestServer } from './test-server'

const { api, as } = await openTestServer()

test('a setting that somebody else has changed is not written over, and a phone that names no revision still writes', async () => {
  const url = '/admin/app-update'
  const save = async (payload: object) =>
    (await api.inject({ method: 'PUT', url, headers: as('admin'), payload })).json()
  const { revision } = (await api.inject({ url, headers: as('admin') })).json()
  expect(await save({ titleZh: '新版', revision })).toMatchObject({ revision: revision + 1 })
  expect(await save({ titleZh: '旧版', revision })).toMatchObject({ error: 'NEWER_VERSION', isOwnChange: true })
  expect(await save({ titleEn: 'New' })).toMatchObject({ settings: { titleZh: '新版', titleEn: 'New' } })
})
