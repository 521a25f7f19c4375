/** From which side of the world this phone reads its media: out of mainland China ("cn") or from overseas ("intl"). */
import { readPublicRecord } from '@/api/request'
import { appEventBus } from '@/base/event-bus'
import { toNumber, toRecord, toText } from '@/base/fields'
import { isSignedUrl, type MediaRegion } from '@/base/media-ref'
import { MEDIA_HOST_SETTINGS } from '@/base/settings'
import type { MessageKey } from '@/locale/lookup'
import { readRegionHint } from '@/model/media/calls'
import { getCachedSystemInfo } from '@/phone/device/system'
import { storage } from '@/phone/storage/storage'

type MediaRegionMode = MediaRegion | 'auto'

/** What the server makes of the phone's address. */
interface MediaRegionHint {
  readRegion: MediaRegion
  countryCode: unknown
  source: unknown
}

const SETTING_KEY = 'media_region_setting'
const HINT_KEY = 'media_region_hint'
const HINT_LIFE_MS = 7 * 24 * 60 * 60 * 1000
const HINT_TIMEOUT_MS = 8_000

/** Languages such as en-US are set on phones everywhere, so their countries tell nothing and are left out. */
const COUNTRIES: Record<MediaRegion, string> = {
  intl: 'MY SG TH ID PH VN KH LA BN MM TL JP KR IN AU NZ',
  cn: 'CN HK MO TW',
}
const TIME_ZONES: Record<MediaRegion, RegExp> = {
  intl: /Kuala_Lumpur|Singapore|Bangkok|Jakarta|Manila|Ho_Chi_Minh|Phnom_Penh|Brunei|Yangon/i,
  cn: /Shanghai|Chongqing|Urumqi|Hong_Kong|Macau|Taipei|Beijing|Harbin|Hongkong/i,
}

function toRegion(value: unknown): MediaRegion | null {
  const text = toText(value).toLowerCase()
  return text === 'cn' || text === 'intl' ? text : null
}

/** Never rejects. Asked at every start, since people travel. */
export async function fetchMediaRegionHint(): Promise<MediaRegionHint | null> {
  const answer = await readPublicRecord(readRegionHint.path, { timeout: HINT_TIMEOUT_MS })
  const { readRegion: given, countryCode, source } = toRecord(answer)
  if (!toText(given)) return null
  const readRegion = toRegion(given) ?? 'cn'
  storage.set(HINT_KEY, {
    readRegion,
    countryCode: toText(countryCode).toUpperCase(),
    source: toText(source) || 'ip',
    at: Date.now(),
  })
  appEventBus.emit('media_region_changed', readRegion)
  return { readRegion, countryCode, source }
}

/** The region without a person's choice. Browsers don't tell the phone's country, so its language speaks for it. */
function detectMediaReadRegion(): MediaRegion {
  const hinted = hintedRegion()
  if (hinted) return hinted
  const system = getCachedSystemInfo()
  const country = /[-_]([a-z]{2})(?![a-z])/i.exec(system.language)?.[1]?.toUpperCase() ?? ''
  const regions: MediaRegion[] = ['intl', 'cn']
  return (
    regions.find(region => country && COUNTRIES[region].includes(country)) ??
    // Read only when needed: it takes a slow phone 100 ms to tell.
    regions.find(region => TIME_ZONES[region].test(system.timeZone)) ??
    'cn'
  )
}

function hintedRegion(): MediaRegion | null {
  const { readRegion, at } = toRecord(storage.get(HINT_KEY))
  return Date.now() - (toNumber(at) ?? 0) <= HINT_LIFE_MS ? toRegion(readRegion) : null
}

export function getMediaRegionSetting(): MediaRegionMode {
  return toRegion(storage.get(SETTING_KEY)) ?? 'auto'
}

/** Holds for the next signing and upload at once. Settles when the server's hint, which "auto" asks for, is there. */
export async function changeMediaRegionSetting(mode: MediaRegionMode): Promise<void> {
  if (mode === 'auto') storage.remove(SETTING_KEY)
  else storage.set(SETTING_KEY, mode)
  const hint = mode === 'auto' ? fetchMediaRegionHint() : null
  appEventBus.emit('media_region_changed', getMediaReadRegion())
  await hint
}

export function getMediaReadRegion(): MediaRegion {
  const setting = getMediaRegionSetting()
  return setting === 'auto' ? detectMediaReadRegion() : setting
}

/** The name of a mode, by default of the chosen one; without `translate` its message key. */
export function mediaRegionSettingLabel(
  mode: MediaRegionMode = getMediaRegionSetting(),
  translate: (key: MessageKey) => string = key => key,
): string {
  if (mode === 'cn') return translate('settings.mediaRegionCn')
  return translate(mode === 'intl' ? 'settings.mediaRegionIntl' : 'settings.mediaRegionAuto')
}

/** Moves an address of an overseas bucket to the bucket that this phone reads. A signature holds for its host only. */
export function rewriteBucketHostForRegion(url: string): string {
  const address = url.trim()
  const { malaysia, singapore, mainland } = MEDIA_HOST_SETTINGS
  const host = [malaysia, singapore].find(name => name && address.startsWith(`${name}/`))
  if (!host || isSignedUrl(address)) return address
  const nearer = getMediaReadRegion() === 'intl' ? singapore : mainland
  return (nearer || host) + address.slice(host.length)
}
