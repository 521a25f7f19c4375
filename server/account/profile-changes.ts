/** A name, a picture or an address that changes all the time is nobody's: each may change so often only. */
import type { Documents } from '../core/documents'
import { countEvent, DAY_MS, waitFor } from '../core/limits'
import { ApiProblem, type Texts } from '../core/problem'
import { SystemSettings } from '../system-settings/records'

const items = { nickname: ['昵称', 'nickname'], avatar: ['头像', 'avatar'], email: ['邮箱', 'email'] } satisfies Record<
  string,
  Texts
>
type ProfileItem = keyof typeof items

export function profileChangeQuotaOf(db: Documents, uid: number) {
  return {
    nickname: quotaOf(db, uid, 'nickname'),
    avatar: quotaOf(db, uid, 'avatar'),
    email: quotaOf(db, uid, 'email'),
  }
}

export function countProfileChange(db: Documents, uid: number, item: ProfileItem): void {
  const { allowed, windowDays, maxCount } = quotaOf(db, uid, item)
  const [zh, en] = items[item]
  if (!allowed) {
    throw new ApiProblem(429, 'PROFILE_CHANGE_LIMIT', [
      `${windowDays} 天内最多修改 ${maxCount} 次${zh}，已达上限`,
      `You can change your ${en} ${maxCount} times in ${windowDays} days, and you have`,
    ])
  }
  countEvent(db, eventOf(uid, item), windowDays * DAY_MS)
}

function quotaOf(db: Documents, uid: number, item: ProfileItem) {
  const {
    profileChangeLimitEnabled: enabled,
    profileChangeWindowDays: windowDays,
    profileChangeMaxCount: maxCount,
    profileChangeDailyMax,
  } = db.read(SystemSettings)
  const isFree = (max: number, days: number) => waitFor(db, eventOf(uid, item), max, days * DAY_MS) === 0
  const allowed = !enabled || (isFree(maxCount, windowDays) && isFree(profileChangeDailyMax, 1))
  return { enabled, allowed, windowDays, maxCount }
}

function eventOf(uid: number, item: ProfileItem): string {
  return `changed-${item} ${uid}`
}
