/** A phone that stays the same: `vi.mock('@/phone/device/system', () => import('@/phone/testing/system'))`. */
export const appOrigin = () => 'http://app.test'

export const getCachedSystemInfo = () => ({
  deviceId: 'phone-1',
  model: 'Test',
  platform: 'android',
  language: 'zh-CN',
  timeZone: 'Asia/Shanghai',
})
