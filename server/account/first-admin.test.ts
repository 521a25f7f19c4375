import { mkdtempSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { expect, test } from 'vitest'
import { createApi, fillWithDemoContent } from '../core/api'
import { openServices } from '../core/services'
import { Institutions } from '../institutions/records'
import { makeFirstAdmin } from './first-admin'
import { Users } from './records'

test('a site for families begins with its administrator alone, also when it is started for trying later', async () => {
  const dataDir = mkdtempSync(join(tmpdir(), 'tarnwell-'))
  const services = openServices({ dataDir, development: false, log: false })
  await fillWithDemoContent(services, { isForFamilies: true })
  await fillWithDemoContent(services)
  const phone = '13900000001'
  const password = makeFirstAdmin(services, phone)
  expect([services.db.collection(Users).count({}), services.db.collection(Institutions).count({})]).toEqual([1, 0])

  const api = await createApi(services)
  const payload = { countryCode: 'CN', phone, password }
  const answer = await api.inject({ method: 'POST', url: '/auth/password/login', payload })
  expect(answer.json()).toMatchObject({ user: { role: 'admin', mustChangePassword: true } })
  services.db.collection(Users).delete({ phone })
  expect(makeFirstAdmin(services, phone), 'who was removed stays away').toBeNull()
  await api.close()
  await services.db.close()
  rmSync(dataDir, { recursive: true })
})
