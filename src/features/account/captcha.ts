/**
 * The check that a person asks for a text message, not a program. The server hosts it as a web page; what that hands
 * over is good for one request and for a short time.
 */
import { buildApiUrl } from '@/api/base-url'
import { isRecord, scalarTextOrEmpty, toNumber, toRecord } from '@/base/fields'
import { getAppLocale, t } from '@/locale/lookup'
import { openSecurityCheck } from '@/model/sign-in/calls'
import { closeOverlayPage, openOverlayPage, sharedStorage } from '@/phone/device/web-view'

const OVERLAY_ID = 'aliyun_captcha_overlay'
const RESULT_KEY = 'aliyun_captcha_result_v1'
const RESULT_LIFE_MS = 90_000

export class CaptchaError extends Error {
  constructor(
    readonly code: 'CAPTCHA_CANCELLED' | 'CAPTCHA_LOAD_FAIL',
    message: string,
  ) {
    super(message)
    this.name = 'CaptchaError'
  }
}

export function buildCaptchaUrl(query = ''): string {
  return buildApiUrl(`${openSecurityCheck.path}?t=${Date.now()}&locale=${getAppLocale()}${query && `&${query}`}`)
}

/** Lays the check over the page. Gives what the server wants to see; rejects with a `CaptchaError`. */
export async function openCaptchaOverlay(): Promise<string> {
  consumeCaptchaResult()
  try {
    await openOverlayPage(OVERLAY_ID, buildCaptchaUrl('auto=1'))
  } catch {
    throw new CaptchaError('CAPTCHA_LOAD_FAIL', t('settings.securityCheckDidNotLoad'))
  }
  const result = consumeCaptchaResult()
  if (result) return result
  throw new CaptchaError('CAPTCHA_CANCELLED', t('settings.securityCheckWasCancelled'))
}

export function closeCaptchaOverlay(): void {
  closeOverlayPage(OVERLAY_ID)
}

/** What a web page has posted, or stored, as a text: "" when it holds nothing. */
export function captchaParamText(value: unknown): string {
  return isRecord(value) ? JSON.stringify(value) : scalarTextOrEmpty(value)
}

/** Can be read once; "" when there is none or it is too old. */
export function consumeCaptchaResult(maxAgeMs = RESULT_LIFE_MS): string {
  const stored = sharedStorage.get(RESULT_KEY) ?? ''
  sharedStorage.delete(RESULT_KEY)
  const { captchaVerifyParam, at } = toRecord(parse(stored))
  const age = Date.now() - (toNumber(at) || Date.now())
  return age <= maxAgeMs ? captchaParamText(captchaVerifyParam) : ''
}

function parse(text: string): unknown {
  try {
    return JSON.parse(text)
  } catch {
    return undefined
  }
}
