import { expect, test } from 'vitest'
import { createBlankHubItem, type HubItem } from '@/model/hub/hub-items'
import { BLANK_STOP, buildPayload, hasMisspeltPrice, toForm } from './hub-form'
import { classTimeRefusal, toScheduleRow, withEnd } from './swim/class-edits'

const trip = createBlankHubItem('travel', 'weekend')

test('the form shows waiting changes, a request to go offline too, and reads lists that are stored as a text', () => {
  const content = { highlights: '看海，浮潜' } as unknown as HubItem['content']
  const pending_content = { title: '新', status: 'offline', content } as const
  expect(toForm({ ...trip, title: '旧', status: 'online', has_pending: true, pending_content }, true)).toMatchObject({
    title: '新',
    status: 'offline',
    content: { highlights: ['看海', '浮潜'], itinerary: [BLANK_STOP] },
  })
})

test('what was refused is shown to whoever made it, and to no administrator', () => {
  const item = { ...trip, title: '旧', status: 'online', rejected_content: { title: '新' } } as const
  expect([toForm(item, false).title, toForm(item, true).title]).toEqual(['新', '旧'])
})

test('a refused new service is mended to be published, one that was taken offline stays so', () => {
  const refused = { ...trip, status: 'offline', reject_reason: '缺少价格' } as const
  const statusFor = (item: HubItem, isAdmin = false) => toForm(item, isAdmin).status
  expect([statusFor(refused), statusFor(refused, true)]).toEqual(['online', 'offline'])
  expect(statusFor({ ...refused, rejected_content: { title: '新' } })).toBe('offline')
  expect(statusFor({ ...refused, reject_reason: undefined })).toBe('offline')
  expect(statusFor({ ...createBlankHubItem('sport', 'swim'), ...refused, sub_category: 'swim' })).toBe('offline')
})

test('what was typed is tidied for the server, and stays in the form as it is', () => {
  const content = { includes: [' 午餐 ', '', '门票'], itinerary: [BLANK_STOP, { time: ' 9:00', title: '', desc: '' }] }
  const form = { ...trip, sort_order: 'abc', is_recommended: true, content }
  const before = structuredClone(form)
  expect(buildPayload(form, false)).toMatchObject({
    sort_order: 0,
    is_recommended: false,
    content: { includes: ['午餐', '门票'], itinerary: [{ time: '9:00' }] },
  })
  expect(form).toEqual(before)
})

test.each([
  [true, 'offline', 'online'],
  [false, 'offline', 'pending'],
  [false, 'online', 'online'],
] as const)('a fitness class, by an administrator: %s, that is %s is sent as %s', (isAdmin, status, sent) => {
  expect(buildPayload({ ...createBlankHubItem('sport', 'swim'), status }, isAdmin).status).toBe(sent)
})

test('the prices of a fitness class are sent as amounts that can be charged', () => {
  const blank = createBlankHubItem('sport', 'swim')
  const priced = (priceCurrentRm: string) => ({ ...blank, content: { ...blank.content, priceCurrentRm } })
  const refused = ['1,099', 'RM 1 099', '899 起', 'USD 999', 'ＵＳＤ　９９９'].filter(price =>
    hasMisspeltPrice(priced(price)),
  )
  expect(refused).toEqual(['899 起', 'USD 999', 'ＵＳＤ　９９９'])
  expect(buildPayload(priced('RM 1 099'), true).content).toMatchObject({ priceCurrentRm: '1099', priceRm: '1099' })
})

test.each([
  [[null, null], 'min', 5, true, [5, 5]],
  [[null, null], 'min', 5, false, [5, null]],
  [[4, 10], 'min', 12, false, [12, 12]],
  [[8, 10], 'max', 5, true, [5, 5]],
  [[null, 10], 'max', 5, true, [null, 5]],
  [[4, 10], 'min', null, true, [null, 10]],
] as const)('range %j with %s %s', ([min, max], end, value, fillsMax, [newMin, newMax]) => {
  expect(withEnd({ min, max }, end, value, fillsMax)).toEqual({ min: newMin, max: newMax })
})

test('a class time needs days, a time and a text for each day, in this order', () => {
  const draft = { start: '', end: '', sharedDays: [], dayActivities: { 1: ' 体能 ' } }
  expect(classTimeRefusal(draft)).toBe('请选择上课日期')
  expect(classTimeRefusal({ ...draft, sharedDays: [1, 3] })).toBe('请选择上课时段')
  expect(classTimeRefusal({ ...draft, start: '09:00', sharedDays: [1, 3] })).toBe('请填写周三的课程内容')
  expect(toScheduleRow({ ...draft, start: '09:00', sharedDays: [1] })).toMatchObject({
    time: '09:00',
    dayActivities: { 1: '体能' },
  })
})
