import { expect, test, vi } from 'vitest'
import { PhoneFailure } from '@/phone/failure'
import { noNetwork, requests, setServer } from '@/phone/testing/http'
import { recognizePassportImage } from './recognition'

vi.mock('@/phone/network/http', () => import('@/phone/testing/http'))
vi.mock('@/phone/pages', () => import('@/phone/testing/pages'))
vi.mock('@/phone/storage/protected-key', () => import('@/phone/testing/protected-key'))
vi.mock('@/phone/device/system', () => import('@/phone/testing/system'))
vi.mock('@/phone/storage/files', () => ({ readFileBase64: async () => 'AAAA' }))
vi.mock('@/media/upload/pick', () => ({}))

function timeOut(): never {
  throw new PhoneFailure('uploadFile:fail timeout')
}

test.each([
  ['a record inside other text', () => ({ data: 'log {"result":{"name":"ANN"}}' }), 'ANN', 1],
  ["a proxy's page", () => ({ status: 502, data: '<html>' }), 'BY JSON', 2],
  ['no network', noNetwork, 'BY JSON', 2],
  ['a time-out', timeOut, '识别超时，请检查网络或稍后重试', 1],
  ['a refusal', () => ({ status: 500, data: { message: '照片模糊' } }), '照片模糊', 1],
  ['no result', () => ({ data: { data: null } }), '识别失败 HTTP 200', 1],
])('an upload that meets %s', async (_, upload, outcome, tries) => {
  setServer(({ path }) => (path.endsWith('-json') ? { data: { data: { name: 'BY JSON' } } } : upload()))
  const { name } = await recognizePassportImage('_doc/a.jpg').catch(error => ({ name: error.message }))
  expect([name, requests.length]).toEqual([outcome, tries])
})
