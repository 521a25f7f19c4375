/*
 * Runs each call of the table and compares what reached the server side with one expected entry.
 * Both request modules are mocked and push into one shared list: a public read leaves its path
 * there, an authenticated call its body, or its path when it has no body. That is why some rows
 * expect an address and others an object.
 */
import { expect, it, vi } from 'vitest'
import { authApiRequest } from '@/session/auth-request'
import { fetchAdminInstitutions, fetchPublicInstitution, setAdminInstitutionMerchant } from './institution-calls'

/**
 * Hoisted together with `vi.mock`, whose factory below refers to this list.
 */
const asked = vi.hoisted((): unknown[] => [])
vi.mock('@/api/request', () => ({ publicApiGet: async (path: string) => asked.push(path) }))
vi.mock('@/session/auth-request', () => import('@/session/testing/auth-request'))
vi.mocked(authApiRequest).mockImplementation(async ({ path, data }) => asked.push(data ?? path))

it.each([
  [() => fetchPublicInstitution(7), '/institutions/public/7'],
  [() => fetchPublicInstitution(7, { scope: ' Core ' }), '/institutions/public/7?scope=core'],
  [() => fetchPublicInstitution(7, { scope: 'basic', cacheBust: false }), '/institutions/public/7'],
  [
    () => fetchPublicInstitution(7, { skipStats: true, reviewStats: { count: 0 } }),
    '/institutions/public/7?skipStats=1&reviewCount=0',
  ],
  [() => fetchAdminInstitutions(), '/admin/institutions'],
  [() => fetchAdminInstitutions({ lite: true, purpose: 'bind' }), '/admin/institutions?lite=1&purpose=bind'],
  [() => setAdminInstitutionMerchant(7, ''), { merchantUid: null }],
  [() => setAdminInstitutionMerchant(7, '17', null), { merchantUid: 17 }],
])('asks for what is wanted: %s', async (call, request) => {
  // Emptied in place, because the mocks go on pushing into this same array.
  asked.length = 0
  await call()
  expect(asked).toEqual([request])
})
