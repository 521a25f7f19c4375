import { defineSetting } from '../core/documents'

/** What administrators set for the whole platform. */
export const SystemSettings = defineSetting('system-settings', {
  profileChangeLimitEnabled: true,
  profileChangeWindowDays: 30,
  profileChangeMaxCount: 5,
  profileChangeDailyMax: 30,
  /** The last day on which an account may do everything without proving its phone number: "2026-07-01", or none. */
  phoneReverifyDeadlineDate: null as string | null,
  smsRateLimitEnabled: true,
  smsCooldownSec: 60,
  smsPerHour: 3,
  smsPerDay: 10,
  smsIpPerHour: 40,
  smsCodeTtlSec: 300,
})
