import { expect, test } from 'vitest'
import { captionOfSetting } from './setting-captions'
import { buildPayload, toSettingsForm, type SettingsForm } from './settings-form'

test.each<[Partial<SettingsForm>, object]>([
  [
    { imgUserDaily: '15', smsPerDay: '1.5', smsPerHour: '' },
    { imgUserDaily: 15, smsPerDay: '1.5', smsPerHour: '' },
  ],
  [{ baiduOcrAppId: '0071' }, { baiduOcrAppId: '0071' }],
  [{ baiduOcrApiKey: '12345678901234567890' }, { baiduOcrApiKey: '12345678901234567890' }],
  [{ phoneReverifyDeadlineDate: '' }, { phoneReverifyDeadlineDate: null }],
])('%j is sent as %j', (typed, sent) => {
  expect(buildPayload({ ...toSettingsForm(), ...typed })).toMatchObject(sent)
})

test.each([
  ['videoMerchantDaily', '视频 · 语言机构 · 每日上限（0=不限）'],
  ['smsPerHour', '每号每小时上限'],
  ['other', ''],
])('the page calls %s "%s"', (field, caption) => {
  expect(captionOfSetting(field)).toBe(caption)
})

test('unknown fields go back, and a key that a server gives away does not', () => {
  const record: object = { later: 1, passportOcrProviderOrder: ' tencent , baidu ', baiduOcrApiKey: 'leaked' }
  const payload = buildPayload(toSettingsForm(record))
  expect(payload).toMatchObject({ later: 1, passportOcrProviderOrder: 'tencent,baidu' })
  expect(payload).not.toHaveProperty('baiduOcrApiKey')
})
