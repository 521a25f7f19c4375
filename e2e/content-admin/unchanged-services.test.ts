import { storedServices } from '../support/arrange'
import { expect, test } from 'vitest'
import { buildPayload, toForm } from '@/features/content-admin/hub-editor/hub-form'
import type { HubListAnswer } from '@/model/hub/hub-answers'
import { hubItemPending } from '@/model/hub/hub-fields'
import type { HubItem } from '@/model/hub/hub-items'
import { apiAs, startOwnServer } from '../support/harness'

test.each(['admin', 'supervisor', 'sportSupervisor'] as const)(
  'every demo service that the %s opens and saves unchanged stays as it is, unless that publishes what waits',
  async account => {
    const server = await startOwnServer()
    const before = storedServices(server)
    const api = apiAs(account, server)
    const { list } = await api.get<HubListAnswer>('/admin/hub/items')
    expect(list.length).toBeGreaterThan(3)
    const isAdmin = account === 'admin'
    for (const item of list) await api.put(`/admin/hub/items/${item.id}`, buildPayload(toForm(item, isAdmin), isAdmin))
    const isUntouched = (item: HubItem) => !isAdmin || !hubItemPending(item)
    const untouched = before.filter(isUntouched)
    const after = storedServices(server)
    expect(after.filter(({ id }) => untouched.some(item => item.id === id))).toEqual(untouched)
    if (isAdmin) expect(after.filter(hubItemPending)).toEqual([])
  },
)
