import { expect, test } from 'vitest'
import { buildPayload, toForm } from '@/features/content-admin/hub-editor/hub-form'
import type { HubListAnswer } from '@/model/hub/hub-answers'
import { HubItems } from '../../server/hub/records'
import { apiAs, startOwnServer } from '../support/harness'

test.each(['admin', 'supervisor', 'sportSupervisor'] as const)(
  'every demo service that the %s opens and saves unchanged stays as it is',
  async account => {
    const server = await startOwnServer()
    const items = server.services.db.collection(HubItems)
    const before = items.find()
    const api = apiAs(account, server)
    const { list } = await api.get<HubListAnswer>('/admin/hub/items')
    expect(list.length).toBeGreaterThan(3)
    for (const item of list)
      await api.put(`/admin/hub/items/${item.id}`, buildPayload(toForm(item), account === 'admin'))
    expect(items.find()).toEqual(before)
  },
)
