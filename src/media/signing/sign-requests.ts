/** Asks the server for addresses that media can be read by: one request at a time, with room between them. */
import { ApiError, isRateLimitError, readAnswerBody, transportError } from '@/api/api-error'
import { buildApiUrl } from '@/api/base-url'
import { clearMediaExpiresAt, noteMediaExpiresAt } from '@/api/media-expiry'
import { bearer, isSuccess } from '@/api/request'
import { readAccessToken } from '@/api/tokens'
import { firstText, isRecord, toList, toText, type LooseRecord } from '@/base/fields'
import { normalizeMediaKey, signableMediaKeys, type MediaRegion, type MediaVariant } from '@/base/media-ref'
import { sleepMs } from '@/base/timers'
import { localText } from '@/locale/lookup'
import { signMedia, type SignFields } from '@/model/media/calls'
import { sendRequest } from '@/phone/network/http'
import { renewExpiringToken } from '@/session/auth-request'
import { getMediaReadRegion } from './region'

const TIMEOUT_MS = 15_000
const SPACING_MS = 180
const COOL_DOWN_MS = 12_000
const TRIES = 3
const RETRY_MS = 1_800

export interface SignOptions {
  variant?: MediaVariant
  /** Renditions and posters of gallery videos are left out without it. */
  allowGalleryIntroVideo?: boolean
  /** By default the one that this phone reads from. */
  readRegion?: MediaRegion
}

export interface SignAnswer {
  items: { key: string; signed: string }[]
  /** Nothing was asked: the server wants a pause. */
  skipped?: 'cooldown'
}

let lastRequest: Promise<unknown> = Promise.resolve()
let finishedAt = 0
let coolDownEnd = 0

/** How long the server wants to be left alone. */
export function mediaSignCoolDownMs(): number {
  return Math.max(0, coolDownEnd - Date.now())
}

export function isMediaSignCoolingDown(): boolean {
  return mediaSignCoolDownMs() > 0
}

/** The keys that such a request would name. Takes texts and records with a `key`. */
export function keysToSign(values: readonly unknown[], { allowGalleryIntroVideo }: SignOptions): string[] {
  if (!allowGalleryIntroVideo) return signableMediaKeys(values)
  return [...new Set(values.map(value => normalizeMediaKey(isRecord(value) ? value.key : value)))].filter(Boolean)
}

async function requestMediaSignBatch(values: readonly unknown[], options: SignOptions = {}): Promise<SignAnswer> {
  const keys = keysToSign(values, options)
  if (keys.length === 0) return { items: [] }
  const { variant = 'full', readRegion = getMediaReadRegion() } = options
  const answer = await inTurn(() => post({ keys, readRegion, variant }, ['签名失败', 'Signing failed:']))
  const items = toList(answer.items).map(item => ({
    key: normalizeMediaKey(firstText(item, 'key', 'raw')),
    signed: firstText(item, 'signed', 'url'),
  }))
  return { items }
}

/** Faults of the server are given two more tries. */
export async function signMediaKeysWithRetry(values: readonly unknown[], options?: SignOptions): Promise<SignAnswer> {
  for (let attempt = 1; ; attempt++) {
    try {
      return await requestMediaSignBatch(values, options)
    } catch (error) {
      if (attempt === TRIES || isRateLimitError(error) || !isServerFault(error)) throw error
      await sleepMs(RETRY_MS * attempt)
    }
  }
}

/** As many as the server takes at once. */
const MOST_RENEWED = 100

/** New addresses for those that records hold as texts; `applySignedUrls` puts them into the records. */
export async function renewSignedMediaUrls(
  urls: readonly string[],
): Promise<{ items: { raw: string; signed: string }[] }> {
  const distinct = [...new Set(urls.map(toText))].filter(Boolean)
  const items: { raw: string; signed: string }[] = []
  for (let start = 0; start < distinct.length; start += MOST_RENEWED) {
    const batch = distinct.slice(start, start + MOST_RENEWED)
    const answer = await post({ urls: batch, readRegion: getMediaReadRegion() }, ['续签失败', 'Renewal failed:'])
    items.push(
      ...toList(answer.items).map(item => ({ raw: firstText(item, 'raw'), signed: firstText(item, 'signed') })),
    )
  }
  return { items }
}

function inTurn<T>(request: () => Promise<T>): Promise<T> {
  const turn = lastRequest.then(async () => {
    const waitMs = Math.max(coolDownEnd, finishedAt + SPACING_MS) - Date.now()
    // Even a timer of 0 ms would send it only after the page that wants the pictures is drawn.
    if (waitMs > 0) await sleepMs(waitMs)
    try {
      return await request()
    } catch (error) {
      if (isRateLimitError(error)) coolDownEnd = Date.now() + COOL_DOWN_MS
      throw error
    } finally {
      finishedAt = Date.now()
    }
  })
  lastRequest = turn.catch(() => {})
  return turn
}

async function post(fields: SignFields, failed: readonly [string, string]): Promise<LooseRecord> {
  // Pictures of a chat are signed for its readers alone.
  await renewExpiringToken()
  const answer = await sendRequest({
    url: buildApiUrl(signMedia.path),
    method: signMedia.method,
    data: { ...fields },
    timeout: TIMEOUT_MS,
    headers: bearer(readAccessToken()),
  }).catch(failure => {
    throw transportError(failure)
  })
  const { statusCode, headers } = answer
  if (isSuccess(statusCode)) clearMediaExpiresAt()
  noteMediaExpiresAt(headers.get('X-Media-Expires-At'))
  const body = readAnswerBody(answer.data)
  if (isSuccess(statusCode)) return body
  throw new ApiError(toText(body.message) || `${localText(failed)} HTTP ${statusCode}`, { statusCode, body })
}

function isServerFault(error: unknown): boolean {
  return error instanceof ApiError && ((error.statusCode ?? 0) >= 500 || error.message === '签名失败')
}
