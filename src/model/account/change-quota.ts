import { toRecord } from '@/base/fields'

export type ProfileItem = 'nickname' | 'avatar' | 'email'

/** The limit that keeps this item from being changed now, as the server reports it with the user; null when none does. */
export function reachedChangeLimit(user: unknown, item: ProfileItem): { days: number; max: number } | null {
  const { enabled, allowed, windowDays, maxCount } = toRecord(toRecord(toRecord(user).profileChangeQuota)[item])
  return enabled !== false && allowed === false ? { days: Number(windowDays) || 30, max: Number(maxCount) || 5 } : null
}
