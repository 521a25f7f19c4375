import { parseDeviceLabel } from '@/api/device'
import { calendarDateKey } from '@/base/dates'
import { toText } from '@/base/fields'
import type { LoginDevice } from '@/model/account/account-answers'

interface DeviceRow {
  deviceId: string
  isCurrent: boolean
  hardware: string
  isMiniProgram: boolean
  /** "2026-03-05 09:07", or "". */
  lastActive: string
}

const MINI_PROGRAM_MARK = /微信小程序|mp-weixin/gi

export function toDeviceRows(devices: readonly LoginDevice[]): DeviceRow[] {
  const current = devices.find(device => device.isCurrent)
  return devices.map(({ deviceId, deviceLabel, isCurrent, lastUsedAt }) => {
    const label = toText(deviceLabel)
    const isMiniProgram = !isCurrent && (isMarked(label) || isTwinOf(toText(current?.deviceLabel), label))
    const hardware = isMiniProgram ? withoutMark(hardwareOf(label)) : hardwareOf(label)
    return { deviceId, isCurrent, hardware: hardware || '—', isMiniProgram, lastActive: formatTime(lastUsedAt) }
  })
}

const hardwareOf = (label: string) => parseDeviceLabel(label).hardware || label
const withoutMark = (text: string) => text.replace(MINI_PROGRAM_MARK, '').replace(/\s+/g, ' ').trim()
const isMarked = (label: string) => parseDeviceLabel(label).channel === 'wxMp' || label.search(MINI_PROGRAM_MARK) >= 0

/** A second session on this very hardware is taken for the mini-program on this phone. */
function isTwinOf(currentLabel: string, label: string): boolean {
  const [own, other] = [currentLabel, label].map(text =>
    withoutMark(hardwareOf(text))
      .toLowerCase()
      .replace(/[^a-z0-9\u4e00-\u9fff]/g, ''),
  )
  return parseDeviceLabel(currentLabel).channel !== 'wxMp' && own !== '' && own === other
}

function formatTime(time: LoginDevice['lastUsedAt']): string {
  const moment = new Date(time || NaN)
  const day = calendarDateKey(moment)
  return day && `${day} ${moment.toTimeString().slice(0, 5)}`
}
