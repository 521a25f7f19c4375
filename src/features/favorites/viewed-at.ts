/*
 * Words a time more coarsely the older it is: minutes, then the clock time, then month and day.
 */
import { calendarDateKey } from '@/base/dates'
import { t } from '@/locale/lookup'

const MINUTE_MS = 60_000

/** "刚刚", "5 分钟前", "昨天 09:30", "03-08"; "" without a time. */
export function viewedAtText(viewedAt: number, now = Date.now()): string {
  if (!viewedAt) return ''
  const minutes = Math.floor((now - viewedAt) / MINUTE_MS)
  // A time ahead of `now` gives negative minutes and ends here too.
  if (minutes < 1) return t('historyPage.timeJustNow')
  if (minutes < 60) return t('historyPage.timeMinutesAgo', { n: minutes })

  const day = calendarDateKey(viewedAt)
  const time = new Date(viewedAt).toTimeString().slice(0, 5)
  // Day 0 rolls back a month: from 1 March to the last of February.
  const yesterday = new Date(now).setDate(new Date(now).getDate() - 1)
  if (day === calendarDateKey(now)) return t('historyPage.timeToday', { time })
  if (day === calendarDateKey(yesterday)) return t('historyPage.timeYesterday', { time })
  return day.slice('2026-'.length)
}
