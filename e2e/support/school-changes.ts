/** What schools and staff do on their own phones while a journey is under way. */
import type { InstitutionRecord } from '@/model/institution/institution'
import { apiAs } from './sessions'
import type { AppServer } from './server'

/** The school of the demo merchant, with changes that wait for a review. */
export const OWN_SCHOOL = 102

export async function submitChanges(server: AppServer, changes: InstitutionRecord, note = ''): Promise<void> {
  const merchant = apiAs('merchant', server)
  const school = `/merchant/institutions/${OWN_SCHOOL}`
  const { draft } = await merchant.get<{ draft: InstitutionRecord }>(school)
  await merchant.put(`${school}/draft`, { content: { ...draft, ...changes } })
  await merchant.post(`${school}/submit`, { note })
}

export async function approveChanges(server: AppServer): Promise<void> {
  await apiAs('admin', server).post(`/admin/institutions/${OWN_SCHOOL}/approve`)
}
