/** How this installation names itself to the server. */
import { getCachedSystemInfo } from '@/phone/device/system'
import { storage } from '@/phone/storage/storage'

const DEVICE_ID_KEY = 'auth_device_id_v1'
const ALPHABET = 'abcdefghijklmnopqrstuvwxyz0123456789'

/** Made once for an installation, then always the same. */
export function getDeviceId(): string {
  const stored = String(storage.get(DEVICE_ID_KEY) ?? '').trim()
  if (stored) return stored.slice(0, 64)
  const id =
    getCachedSystemInfo()
      .deviceId.replace(/[^\w-]/g, '')
      .slice(0, 64) || randomDeviceId()
  storage.set(DEVICE_ID_KEY, id)
  return id
}

function randomDeviceId(): string {
  const bytes = crypto.getRandomValues(new Uint8Array(32))
  return 'd_' + Array.from(bytes, byte => ALPHABET[byte % ALPHABET.length]).join('')
}

/** What a person reads in the list of their devices: "Xiaomi 2201123C android". */
export function getDeviceLabel(): string {
  const { brand, model, platform } = getCachedSystemInfo()
  return [brand, model, platform].filter(Boolean).join(' ').slice(0, 100) || 'device'
}

/** Labels of other clients name their channel: "[ch:wxMp] iPhone 13", or hold the words of the mini-program. */
export function parseDeviceLabel(label: string): { channel: string; hardware: string } {
  const text = label.trim()
  const marked = /^\[ch:(\w+)\]\s*(.*)$/s.exec(text)
  if (marked) return { channel: marked[1]!, hardware: marked[2]!.trim() }
  if (!/微信小程序|mp-weixin/i.test(text)) return { channel: '', hardware: text }
  const hardware = text
    .replace(/\s*微信小程序\s*/g, ' ')
    .replace(/\s+/g, ' ')
    .trim()
  return { channel: 'wxMp', hardware: hardware || text }
}

export function deviceHeaders(): Record<string, string> {
  return { 'X-Device-Id': getDeviceId(), 'X-Device-Label': encodeURIComponent(getDeviceLabel()) }
}
