import { calendarDateKey } from '@/base/dates'
import type { InviteAnswer } from '@/model/arrival-card/answers'
import { bi } from './field-texts'

type Invite = Partial<InviteAnswer>

export function inviteBannerText({ inviterNick, filledCount: count = 0, maxTravelers }: Invite): string {
  if (!inviterNick) return bi('好友邀请你填写入境卡', 'Friend invited you to fill MDAC')
  const max = maxTravelers || 10
  const base = bi(`正在为「${inviterNick}」填写入境卡`, `Filling MDAC for ${inviterNick}`)
  if (count >= max) return base + bi(`（已达上限 ${max} 人）`, ` (max ${max} reached)`)
  return count > 0
    ? base + bi(`（已保存 ${count}/${max} 人，可继续添加）`, ` (${count}/${max} saved, can add more)`)
    : base
}

export function inviteExpireLabel({ expiresAt, maxTravelers }: Invite): string {
  const max = maxTravelers || 10
  const end = new Date(expiresAt || NaN)
  const day = calendarDateKey(end)
  if (!day) return bi(`链接 7 日内有效，最多代填 ${max} 人`, `Link valid 7 days; up to ${max} travelers`)
  const time = `${day} ${end.toTimeString().slice(0, 5)}`
  return bi(`有效期至 ${time}（最多代填 ${max} 人）`, `Valid until ${time} (up to ${max})`)
}

export function inviteRefusalText({ status }: Invite): string {
  if (status === 'expired') return bi('邀请已过期，请让好友重新分享', 'Invite expired')
  if (status === 'full') return bi('该邀请已达人数上限', 'Invite traveler limit reached')
  return bi('邀请已失效，请让好友重新分享', 'Invite invalid')
}
