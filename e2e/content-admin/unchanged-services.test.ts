import { expect, test } from 'vitest'
import { buildPayload, toForm } from '@/features/content-admin/hub-editor/hub-form'
import type { HubListAnswer } from '@/model/hub/hub-answers'
import { hubItemPending } from '@/model/hub/hub-fields'
import type { HubItem } from '@/model/hub/hub-items'
import { HubItems } from '../../server/hub/records'
import { apiAs, startOwnServer } from '../support/harness'

test.each(['admin', 'supervisor', 'sportSupervisor'] as const)(
  'every demo service that the %s opens and saves unchanged stays as it is, unless that publishes what waits',
  async account => {
    const server = await startOwnServer()
    const items = server.services.db.collection(HubItems)
    const before = items.find()
    const api = apiAs(account, server)
    const { list } = await api.get<HubListAnswer>('/admin/hub/items')
    expect(list.length).toBeGreaterThan(3)
    const isAdmin = account === 'admin'
    for (const item of list) await api.put(`/admin/hub/items/${item.id}`, buildPayload(toForm(item, isAdmin), isAdmin))
    const isUntouched = (item: HubItem) => !isAdmin || !hubItemPending(item)
    const ids = before.filter(isUntouched).map(({ id }) => id)
    expect(items.find({ id: ids })).toEqual(before.filter(isUntouched))
    if (isAdmin) expect(items.find().filter(hubItemPending)).toEqual([])
  },
)
