import { expect, test, vi } from 'vitest'
import { Users } from '../account/records'
import { DAY_MS } from '../core/limits'
import { openTestServer } from '../core/test-server'
import { demoAccounts, unsettledAccounts } from '../demo/accounts'
import { demoAgentCode } from '../demo/affiliates'
import { AffiliateAgents } from './records'

const { api, services, as } = await openTestServer()
const { db, sessions } = services
const agents = db.collection(AffiliateAgents)
agents.insert({ ...agents.get(1)!, id: 100, userUid: demoAccounts.merchant.id, agentCode: 'SECOND2' })

type Headers = Record<string, string>

async function bind(agentCode: string, headers: Headers = as('parent')) {
  const payload = { agentCode, source: 'deep-link' }
  const answer = await api.inject({ method: 'POST', url: '/user/affiliate/bind', headers, payload })
  const { result, error, attribution } = answer.json()
  return [result ?? error, attribution?.agentCode, attribution?.status]
}

test('the first code keeps a customer until its window closes', async () => {
  expect(await bind('nothing')).toEqual(['INVALID_CODE', undefined, undefined])
  expect(await bind('NOBODY7')).toEqual(['AGENT_NOT_FOUND', undefined, undefined])
  expect(await bind(demoAgentCode, as('promoter'))).toEqual(['SELF_BIND', undefined, undefined])
  expect(await bind(demoAgentCode)).toEqual(['bound', demoAgentCode, 'active'])
  expect(await bind(demoAgentCode)).toEqual(['already', demoAgentCode, 'active'])
  expect(await bind('SECOND2')).toEqual(['locked', demoAgentCode, 'active'])
  vi.useFakeTimers({ now: Date.now() + 91 * DAY_MS, toFake: ['Date'] })
  expect(await bind('SECOND2')).toEqual(['bound', 'SECOND2', 'active'])
  vi.useRealTimers()
})

test('a customer whose phone number is not proven counts once it is', async () => {
  const { id } = unsettledAccounts.unprovenPhone
  const headers = { authorization: `Bearer ${sessions.begin(id, { id: '', label: '' }).token}` }
  expect(await bind(demoAgentCode, headers)).toEqual(['need_phone', demoAgentCode, 'candidate'])
  db.collection(Users).update(id, user => Object.assign(user, { phoneVerifySource: 'sms', needsPhoneReverify: false }))
  const answer = await api.inject({ method: 'POST', url: '/user/affiliate/bind/confirm', headers, payload: {} })
  expect(answer.json()).toMatchObject({ result: 'bound', attribution: { effective: true } })
})
