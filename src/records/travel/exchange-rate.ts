/** What a ringgit is worth in yuan. */
import { readAnswerBody, transportError, ApiError } from '@/api/api-error'
import { buildApiUrl } from '@/api/base-url'
import { isSuccess } from '@/api/request'
import { calendarDateKey } from '@/base/dates'
import { toNumber, toText } from '@/base/fields'
import { t } from '@/locale/lookup'
import { isEnglishLocale } from '@/model/text/bilingual'
import { readRinggitRate } from '@/model/travel/calls'
import { sendRequest } from '@/phone/network/http'
import { storage } from '@/phone/storage/storage'
import { readStoredRecord } from '../stored-record'

export interface MyrCnyRate {
  /** "1.7254" */
  rate: string
  /** The day that it is of, "2026-07-01" perhaps with a time; "" when unknown. */
  date: string
  /** Milliseconds, 0 when unknown. */
  fetchedAt: number
}

const KEY = 'home_myr_cny_rate_v1'

export async function fetchMyrCnyRate(): Promise<MyrCnyRate> {
  const request = { url: buildApiUrl(readRinggitRate.path), timeout: 15_000 }
  const { statusCode, data } = await sendRequest(request).catch(failure => {
    throw transportError(failure)
  })
  const { rate, date, message } = readAnswerBody(data)
  if (isSuccess(statusCode) && toText(rate)) return { rate: toText(rate), date: toText(date), fetchedAt: Date.now() }
  throw new ApiError(toText(message) || t('common.rateLoadFailed'), { statusCode })
}

/** For the next start. A rate is shown however old it is. */
export function cacheMyrCnyRate(rate: MyrCnyRate): void {
  storage.set(KEY, rate)
}

export function readCachedMyrCnyRate(): MyrCnyRate | null {
  const { rate, date, fetchedAt, updatedAt } = readStoredRecord(KEY)
  if (!toText(rate)) return null
  return { rate: toText(rate), date: toText(date), fetchedAt: toNumber(fetchedAt ?? updatedAt) ?? 0 }
}

/** Whether the rate of this day waits for a newer one. */
export function isDateBeforeToday(date: unknown, now: Date | number = new Date()): boolean {
  const day = /^\d{4}-\d{2}-\d{2}/.exec(toText(date))?.[0]
  return day !== undefined && day < calendarDateKey(now)
}

/** "3月5日", "Mar 5" */
export function formatMonthDayLabel(date: unknown, locale: unknown = 'zh-Hans'): string {
  const text = toText(date)
  const [, year, month, day] = (/^(\d{4})-(\d{2})-(\d{2})/.exec(text) ?? []).map(Number)
  if (!year || !month || !day) return text
  if (!isEnglishLocale(locale)) return `${month}月${day}日`
  return new Date(year, month - 1, day).toLocaleDateString('en-US', { month: 'short', day: 'numeric' })
}
