import type { InjectOptions } from 'fastify'
import { expect, test } from 'vitest'
import { demoAccounts, demoPassword } from '../../demo/accounts'
import { openTestServer } from '../test-server'

const { api, as } = await openTestServer({ development: 'local' })

test.each<[string, InjectOptions, boolean]>([
  ['this machine', {}, true],
  ['its address', { headers: { host: '[::1]:5173' }, remoteAddress: '::1' }, true],
  ['a proxy', { headers: { 'x-forwarded-for': '203.0.113.9' } }, false],
  ['a foreign name', { headers: { host: 'localhost.evil.example' } }, false],
  ['another machine', { remoteAddress: '192.168.1.7' }, false],
])('codes and the demo password, asked for by %s', async (_name, caller, isOpen) => {
  const codes = await api.inject({ ...caller, url: '/dev/outbox/sent' })
  const payload = { countryCode: 'CN', phone: demoAccounts.admin.phone, password: demoPassword }
  const signIn = await api.inject({ ...caller, method: 'POST', url: '/auth/password/login', payload })
  expect([codes.statusCode, signIn.statusCode]).toEqual(isOpen ? [200, 200] : [404, 401])
  // Also for a phone that has been signed in before the site was closed.
  const me = await api.inject({ ...caller, url: '/user/me', headers: { ...caller.headers, ...as('admin') } })
  expect(me.statusCode).toBe(isOpen ? 200 : 401)
})

test('nobody can sign in on a site whose proxy does not say who calls, or read codes there', async () => {
  const signIn = async (headers: Record<string, string>) => {
    const payload = { countryCode: 'CN', phone: demoAccounts.admin.phone, password: 'wrong' }
    return (await api.inject({ method: 'POST', url: '/auth/password/login', headers, payload })).statusCode
  }
  const origin = 'https://tarnwell.example'
  expect(await signIn({ origin })).toBe(403)
  expect(await signIn({ origin, 'x-forwarded-for': '203.0.113.9' })).toBe(401)
  expect(await signIn({ origin: 'http://localhost:8080' })).toBe(401)
  // Through that proxy, anybody on the net looks like this machine.
  expect((await api.inject({ url: '/dev/outbox/sent' })).statusCode).toBe(404)
})

test('no family gets an invented passport for a photo of its own, or an invented level for its child', async () => {
  const headers = { 'x-forwarded-for': '203.0.113.9' }
  const answer = await api.inject({ method: 'POST', url: '/mdac/passport-ocr', headers, payload: {} })
  expect(answer.json().error).toBe('OCR_DISABLED')
  const { ticket } = (await api.inject({ method: 'POST', url: '/cefr/guest-ticket', headers })).json()
  const guest = { ...headers, 'x-cefr-guest-ticket': ticket }
  const url = '/cefr/speech/evaluate-word'
  const word = await api.inject({ method: 'POST', url, headers: guest, payload: {} })
  // The app knows this status, and says that nobody judges spoken words.
  expect(word.statusCode).toBe(503)
})
