import { expect, test } from 'vitest'
import { createBlankLearnerProfile } from '@/model/learners/profiles'
import { openTestServer } from '../core/test-server'
import { demoAccounts, demoPassword } from '../demo/accounts'
import { demoAgentCode } from '../demo/affiliates'
import { newCaptchaPass } from './captcha'

const { api, services } = await openTestServer()
const { db, outbox } = services

/** A phone, at an address of its own unless it says another one. */
function phoneAt(device: string, remoteAddress = '203.0.113.7') {
  let token = ''
  const call = async (method: 'GET' | 'POST', url: string, payload?: object) => {
    const headers = { 'x-device-id': device, ...(token && { authorization: `Bearer ${token}` }) }
    const answer = await api.inject({ method, url, payload, headers, remoteAddress })
    const body = answer.json()
    if (body.refreshToken) token = body.token
    return { status: answer.statusCode, ...body }
  }
  const post = (url: string, payload: object) => call('POST', url, payload)
  return {
    call,
    post,
    register: (phone: string) => post('/auth/register', { phone, password: 'abcd1234', confirmPassword: 'abcd1234' }),
    signIn: (phone: string, password: string) => post('/auth/password/login', { phone, password }),
    askCode: async (phone: string, purpose = 'login'): Promise<string> => {
      const sent = await post('/auth/sms/send', { phone, purpose, captchaVerifyParam: newCaptchaPass(db) })
      const [newest] = outbox.sent
      return sent.status === 200 && newest?.kind === 'code' ? newest.code : ''
    },
    useCode: (phone: string, code: string) => post('/auth/sms/login', { phone, code }),
  }
}

const person = { nameZh: '张三', birthDate: '1990-04-12', gender: '女', nationality: '中国' }
const adult = (gender: string) => ({ ...createBlankLearnerProfile('adult'), ...person, gender })

test('whoever registers a stranger’s number learns nothing of what its owner keeps there later', async () => {
  const victim = '13912340001'
  const [trap, spy] = [phoneAt('trap'), phoneAt('spy')]
  const { user } = await trap.register(victim)
  await spy.useCode('13912340002', await spy.askCode('13912340002'))
  await trap.post('/cefr/profiles', adult('女'))
  await spy.post('/cefr/profiles', adult('男'))
  await trap.post('/user/spouse/redeem', { code: (await spy.post('/user/spouse/invite', {})).code })
  const { token: link } = await trap.post('/user/mdac/invite', {})
  const promoter = { agentCode: demoAgentCode, source: 'link' }
  expect(await trap.post('/user/affiliate/bind', promoter)).toMatchObject({ result: 'need_phone' })
  expect((await spy.call('GET', '/user/spouse/status')).bound).toBe(true)

  const owner = phoneAt('own-phone', '198.51.100.1')
  expect((await owner.useCode(victim, await owner.askCode(victim))).user.uid).toBe(user.uid)
  await owner.post('/cefr/profiles', { ...createBlankLearnerProfile('child'), ...person, relation: '母亲' })
  expect((await spy.call('GET', '/cefr/profiles')).list).toHaveLength(1)
  expect(await owner.call('GET', '/user/spouse/status')).toMatchObject({ bound: false, activeInvite: null })
  expect(await owner.post('/user/affiliate/bind/confirm', {})).toMatchObject({ result: 'none' })
  expect((await spy.call('GET', `/user/mdac/invite/${link}`)).status).toBe(404)
  expect((await trap.call('GET', '/cefr/profiles')).status).toBe(401)
})

test('whoever proves the number on the phone that registered it keeps everything', async () => {
  const own = phoneAt('own-2')
  await own.register('13912340003')
  await own.post('/cefr/profiles', adult('女'))
  const { token: link } = await own.post('/user/mdac/invite', {})
  await own.useCode('13912340003', await own.askCode('13912340003'))
  expect((await own.call('GET', `/user/mdac/invite/${link}`)).status).toBe('open')
  expect((await own.signIn('13912340003', 'abcd1234')).status).toBe(200)
})

test('a stranger who knows a number can’t lock its owner out', async () => {
  const { phone } = demoAccounts.admin
  const [owner, stranger, colleague] = [phoneAt('owner', '198.51.100.2'), phoneAt('x'), phoneAt('y', '198.51.100.3')]
  await owner.signIn(phone, demoPassword)
  for (let tries = 0; tries < 10; tries++) await stranger.signIn(phone, 'wrong')
  expect((await stranger.signIn(phone, demoPassword)).error).toBe('TOO_MANY_WRONG_PASSWORDS')
  expect((await colleague.signIn(phone, demoPassword)).status).toBe(200)

  for (const purpose of ['login', 'reset', 'security']) expect(await stranger.askCode(phone, purpose)).not.toBe('')
  expect(await stranger.askCode(phone)).toBe('')
  const crowd = Array.from({ length: 20 }, (_, index) => phoneAt('z', `203.0.113.${100 + index}`))
  const codes = await Promise.all(crowd.map(each => each.askCode(phone)))
  expect(codes.filter(Boolean), 'at other addresses').toHaveLength(12)
  const code = await owner.askCode(phone)
  for (let tries = 0; tries < 6; tries++) await stranger.useCode(phone, code)
  expect((await owner.useCode(phone, code)).status).toBe(200)
})

test('an account that signs in without end is refused', async () => {
  const own = phoneAt('eager')
  await own.register('13912340004')
  const answers = await Promise.all(Array.from({ length: 100 }, () => own.signIn('13912340004', 'abcd1234')))
  expect(answers.filter(({ status }) => status === 200).length).toBeLessThan(21)
  while ((await own.signIn('13912340004', 'abcd1234')).status === 200);
  expect((await own.signIn('13912340004', 'abcd1234')).error).toBe('TOO_MANY_TRIES')
})

test('sixty parents of a school register on one morning, by a password or by a code', { timeout: 90_000 }, async () => {
  const parents = Array.from({ length: 60 }, (_, index) => phoneAt(`parent-${index}`, '192.0.2.1'))
  const numberOf = (index: number) => String(13_800_100_000 + index)
  const registered = await Promise.all(
    parents.map(async (parent, index) => {
      await parent.post('/auth/account-lookup', { phone: numberOf(index) })
      return parent.register(numberOf(index))
    }),
  )
  expect(registered.every(({ status }) => status === 200)).toBe(true)
  for (const [index, parent] of parents.entries()) {
    const number = numberOf(100 + index)
    expect((await parent.useCode(number, await parent.askCode(number))).status).toBe(200)
  }
})
