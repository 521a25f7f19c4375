/** What schools and staff do on their own phones while a journey is under way. */
import type { InstitutionRecord } from '@/model/institution/institution'
import { demoAccounts, demoPassword } from '../../server/demo/accounts'
import type { AppServer } from './server'

type Call = (method: string, path: string, body?: object) => Promise<{ token: string; draft: InstitutionRecord }>

/** Of the demo merchant. The changes wait for a review. */
export const OWN_SCHOOL = 102

export async function submitChanges(server: AppServer, changes: InstitutionRecord, note = ''): Promise<void> {
  const call = await signedIn(server, 'merchant')
  const school = `/merchant/institutions/${OWN_SCHOOL}`
  const { draft } = await call('GET', school)
  await call('PUT', `${school}/draft`, { content: { ...draft, ...changes } })
  await call('POST', `${school}/submit`, { note })
}

export async function approveChanges(server: AppServer): Promise<void> {
  const call = await signedIn(server, 'admin')
  await call('POST', `/admin/institutions/${OWN_SCHOOL}/approve`)
}

async function signedIn(server: AppServer, role: 'merchant' | 'admin'): Promise<Call> {
  const callWith =
    (token: string): Call =>
    async (method, path, body) => {
      const headers = { authorization: `Bearer ${token}`, ...(body && { 'content-type': 'application/json' }) }
      const answer = await fetch(server.url + path, { method, headers, body: body && JSON.stringify(body) })
      if (!answer.ok) throw new Error(`${method} ${path}: ${await answer.text()}`)
      return answer.json()
    }
  const account = { phone: demoAccounts[role].phone, password: demoPassword }
  return callWith((await callWith('')('POST', '/auth/password/login', account)).token)
}
