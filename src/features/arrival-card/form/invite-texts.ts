import { t } from '@/locale/lookup'
import { calendarDateKey } from '@/base/dates'
import { MAX_INVITED, SHARE_DAYS, type InviteAnswer } from '@/model/arrival-card/answers'

type Invite = Partial<InviteAnswer>

export function inviteBannerText({ inviterNick, filledCount: count = 0, maxTravelers }: Invite): string {
  if (!inviterNick) return t('arrivalForm.invitedByFriend')
  const max = maxTravelers || MAX_INVITED
  const base = t('arrivalForm.fillingMdac', { inviterNick })
  if (count >= max) return base + t('arrivalForm.maxReached', { max })
  return count > 0 ? base + t('arrivalForm.invitedCount', { count, max }) : base
}

export function inviteExpireLabel({ expiresAt, maxTravelers }: Invite): string {
  const max = maxTravelers || MAX_INVITED
  const end = new Date(expiresAt || NaN)
  const day = calendarDateKey(end)
  if (!day) return t('arrivalForm.inviteLimits', { days: SHARE_DAYS, max })
  const time = `${day} ${end.toTimeString().slice(0, 5)}`
  return t('arrivalForm.validUntilUp', { time, max })
}

export function inviteRefusalText({ status }: Invite): string {
  if (status === 'expired') return t('arrivalForm.inviteExpired')
  if (status === 'full') return t('arrivalForm.inviteTravelerLimitReached')
  return t('arrivalForm.inviteInvalid')
}
