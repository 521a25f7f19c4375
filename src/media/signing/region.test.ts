/*
 * Checks which region media are read from and how that moves unsigned bucket addresses. The region
 * comes from the phone's language and time zone, from a hint of the server, or from the person's
 * own setting. Phone, server and clock are faked, and storage is emptied before each case, so no
 * hint or setting carries over.
 */
import { beforeEach, describe, expect, it, vi } from 'vitest'
import { appEventBus } from '@/base/event-bus'
import { storage } from '@/phone/storage/storage'
import { noNetwork, setServer } from '@/phone/testing/http'
import {
  changeMediaRegionSetting,
  fetchMediaRegionHint,
  getMediaReadRegion,
  getMediaRegionSetting,
  mediaRegionSettingLabel,
  rewriteBucketHostForRegion,
} from './region'

/**
 * `vi.mock` is moved above the imports, so what its factories use has to be hoisted too. Cases
 * change this one object in place.
 */
const phone = vi.hoisted(() => ({ language: '', timeZone: '' }))
vi.mock('@/phone/network/http', () => import('@/phone/testing/http'))
vi.mock('@/phone/device/system', () => ({ getCachedSystemInfo: () => phone }))
vi.mock('@/base/settings', () => ({
  API_BASE_SETTING: 'http://api.test',
  FORMER_API_HOST_SETTING: '',
  MEDIA_HOST_SETTINGS: { singapore: 'https://sg.test', malaysia: 'https://my.test', mainland: 'https://cn.test' },
  MEDIA_STORE_DOMAIN_SETTING: '',
}))

const announced: string[] = []
// Subscribed once for the whole file; the array is therefore emptied before each case and not
// replaced.
appEventBus.on('media_region_changed', region => announced.push(region))
const hint = (readRegion: string) => setServer(() => ({ data: { readRegion, countryCode: 'my' } }))

beforeEach(() => {
  vi.useFakeTimers({ now: 1_800_000_000_000 })
  storage.keys().forEach(key => storage.remove(key))
  // With these values the region is "cn" as long as neither hint nor setting says otherwise.
  Object.assign(phone, { language: 'zh-CN', timeZone: 'Asia/Shanghai' })
  announced.length = 0
})

describe('the read region', () => {
  // A country in the language outweighs the time zone, as the first two rows show. "zh-Hans" names
  // none, so there the time zone decides, and "en-US" in Paris ends at "cn".
  it.each([
    ['zh_CN', 'Asia/Kuala_Lumpur', 'cn'],
    ['en-MY', 'Asia/Shanghai', 'intl'],
    ['zh-Hans', 'Asia/Kuala_Lumpur', 'intl'],
    ['en-US', 'Asia/Shanghai', 'cn'],
    ['en-US', 'Europe/Paris', 'cn'],
  ])('of a phone in %s at %s is %s', (language, timeZone, region) => {
    Object.assign(phone, { language, timeZone })
    expect(getMediaReadRegion()).toBe(region)
  })

  it('follows the hint of the server for a week', async () => {
    // Spaces and capitals in the hint must not matter.
    hint(' INTL ')
    expect(await fetchMediaRegionHint()).toMatchObject({ readRegion: 'intl', countryCode: 'my' })
    expect([getMediaReadRegion(), announced]).toEqual(['intl', ['intl']])
    // A failed request gives null and leaves the earlier hint in force.
    setServer(noNetwork)
    expect(await fetchMediaRegionHint()).toBeNull()
    expect(getMediaReadRegion()).toBe('intl')
    // Eight days are past the week, so the phone's own values count again.
    vi.advanceTimersByTime(8 * 24 * 3600 * 1000)
    expect(getMediaReadRegion()).toBe('cn')
  })

  it('is what the person chose, until that is taken back', async () => {
    await changeMediaRegionSetting('intl')
    // Not one of the two regions, and the person's choice has to stand in any case.
    hint('eu')
    await fetchMediaRegionHint()
    expect([getMediaReadRegion(), mediaRegionSettingLabel()]).toEqual(['intl', 'settings.mediaRegionIntl'])
    await changeMediaRegionSetting('auto')
    expect([getMediaRegionSetting(), getMediaReadRegion()]).toEqual(['auto', 'cn'])
    expect(announced).toEqual(['intl', 'cn', 'cn', 'cn'])
  })

  it('moves unsigned addresses of overseas buckets', async () => {
    const urls = [
      'https://my.test/a.jpg',
      'https://sg.test/a.jpg',
      'https://my.test/a.jpg?Signature=1',
      'https://cn.test/a.jpg',
    ]
    // Rewrites the same four addresses on each call, so the two results differ only by the region
    // in force.
    const hosts = () => urls.map(url => new URL(rewriteBucketHostForRegion(url)).host)
    // The signed address keeps its host in both regions, and so does the mainland one, even under
    // "intl".
    expect(hosts()).toEqual(['cn.test', 'cn.test', 'my.test', 'cn.test'])
    await changeMediaRegionSetting('intl')
    expect(hosts()).toEqual(['sg.test', 'sg.test', 'my.test', 'cn.test'])
  })
})
