/** The limits of the settings page, and what it calls them. */
import { t, type MessageKey } from '@/locale/lookup'
import { LIMIT_ROLE_KEYS, limitFieldNames, type LimitKind, type LimitRole } from '@/model/system-settings/settings'

export const PROFILE_LIMITS = [
  ['profileChangeWindowDays', 'sysSettings.profileWindowDays'],
  ['profileChangeMaxCount', 'sysSettings.profileMaxCount'],
  ['profileChangeDailyMax', 'sysSettings.profileDailyMax'],
] as const
export const REVIEW_LIMITS = [
  ['reviewMaxPerUserPerDay', 'sysSettings.reviewMaxPerDay'],
  ['reviewMaxInstitutionsPerUserPerDay', 'sysSettings.reviewMaxInstitutionsPerDay'],
] as const
export const SMS_LIMITS = [
  ['smsCooldownSec', 'sysSettings.smsCooldownSec'],
  ['smsPerHour', 'sysSettings.smsPerHour'],
  ['smsPerDay', 'sysSettings.smsPerDay'],
  ['smsIpPerHour', 'sysSettings.smsIpPerHour'],
] as const

export const ROLE_LABELS: Readonly<Record<LimitRole, MessageKey>> = {
  user: 'sysSettings.roleUser',
  agent: 'sysSettings.roleAgent',
  admin: 'sysSettings.roleAdmin',
  supervisor: 'sysSettings.roleSupervisor',
  merchant: 'sysSettings.roleMerchant',
}

const LIMITS_BY_ROLE: Readonly<Record<LimitKind, readonly [kind: MessageKey, daily: MessageKey, minute: MessageKey]>> =
  {
    img: ['sysSettings.mediaTypeImage', 'sysSettings.dailyMax', 'sysSettings.perMinuteMax'],
    audio: ['sysSettings.mediaTypeAudio', 'sysSettings.dailyMax', 'sysSettings.perMinuteMax'],
    video: ['sysSettings.mediaTypeVideo', 'sysSettings.dailyMax', 'sysSettings.perMinuteMax'],
    passport: ['sysSettings.baiduTitle', 'sysSettings.passportDailyMax', 'sysSettings.passportPerMinuteMax'],
    idcard: ['sysSettings.idcardTitle', 'sysSettings.idcardDailyMax', 'sysSettings.idcardPerMinuteMax'],
  }

/** "视频 · 语言机构 · 每日上限": where to look for a field that may stand under another tab. "" for one without a caption. */
export function captionOfSetting(name: string): string {
  const simple = [...PROFILE_LIMITS, ...REVIEW_LIMITS, ...SMS_LIMITS].find(([field]) => field === name)
  if (simple) return t(simple[1])
  if (name === 'smsCodeTtlSec') return t('sysSettings.smsCodeTtlSec')
  for (const [kind, [title, daily, minute]] of Object.entries(LIMITS_BY_ROLE))
    for (const role of LIMIT_ROLE_KEYS) {
      const fields = limitFieldNames(kind as LimitKind, role)
      const limit = fields.daily === name ? daily : fields.minute === name && minute
      if (limit) return [title, ROLE_LABELS[role], limit].map(key => t(key)).join(' · ')
    }
  return ''
}
