/*
 * Turns the login devices that the server lists into rows of plain text. The hardware name and the
 * channel both come from the device label, and missing values end as a dash or an empty string.
 */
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
  return devices.map(({ deviceId, deviceLabel, isCurrent, lastUsedAt }) => {
    const label = toText(deviceLabel)
    // The phone in hand never counts as the mini-program, whatever its label says, and so keeps
    // its label uncut.
    const isMiniProgram = !isCurrent && isMarked(label)
    const hardware = isMiniProgram ? withoutMark(hardwareOf(label)) : hardwareOf(label)
    return { deviceId, isCurrent, hardware: hardware || '—', isMiniProgram, lastActive: formatTime(lastUsedAt) }
  })
}

const hardwareOf = (label: string) => parseDeviceLabel(label).hardware || label
/**
 * "Pixel 8 MP-Weixin" becomes "Pixel 8".
 */
const withoutMark = (text: string) => text.replace(MINI_PROGRAM_MARK, '').replace(/\s+/g, ' ').trim()
/**
 * `search` ignores the `lastIndex` of a global pattern; `test` would carry it over from one label
 * to the next.
 */
const isMarked = (label: string) => parseDeviceLabel(label).channel === 'wxMp' || label.search(MINI_PROGRAM_MARK) >= 0

function formatTime(time: LoginDevice['lastUsedAt']): string {
  // Without the NaN, a null time would become a day in 1970.
  const moment = new Date(time || NaN)
  const day = calendarDateKey(moment)
  return day && `${day} ${moment.toTimeString().slice(0, 5)}`
}
