import { firstText, toRecord, toText } from '@/base/fields'
import { writeLogLine } from '@/base/log'
import { withTimeout } from '@/base/timers'
import { t, type MessageKey } from '@/locale/lookup'
import { signInWithWeixinCode } from '@/model/sign-in/calls'
import { PhoneFailure } from '@/phone/failure'
import { signInWithWeixin } from '@/phone/identity/sign-in'
import type { LoginResponse } from '@/session/user'
import { sendForSignIn } from '../../auth-calls'

const OPENING_MS = 20_000

/** Null when the person has called it off. */
export async function signInByWeixin(): Promise<LoginResponse | null> {
  const code = await askForCode()
  if (!code) return null
  return sendForSignIn(signInWithWeixinCode, { code, client: 'app' })
}

/** Older versions of the chat app only know the longer way, which also asks for the profile. */
async function askForCode(): Promise<string> {
  try {
    return await authorize(true)
  } catch (error) {
    if (isCancel(error)) return ''
    writeLogLine('warn', 'wx-login', 'authorising alone failed', toText(toRecord(error).errMsg))
  }
  try {
    return await authorize(false)
  } catch (error) {
    if (isCancel(error)) return ''
    throw new Error(explainWeixinFailure(error), { cause: error })
  }
}

async function authorize(onlyAuthorize: boolean): Promise<string> {
  const timeout = () => new Error(t('login.wechatTimedOut'))
  const answer = await withTimeout(signInWithWeixin({ onlyAuthorize }), OPENING_MS, timeout)
  const code = toText(answer.code) || toText(answer.authResult?.access_token)
  if (!code) throw new Error(t('login.wechatGaveNoCode'))
  return code
}

function isCancel(error: unknown): boolean {
  return error instanceof PhoneFailure && /cancel|取消/i.test(error.errMsg)
}

const FAILURES: readonly (readonly [code: number, text: RegExp, MessageKey])[] = [
  [-8, /未安装|没有安装|未检测到微信|not ?install/i, 'login.wechatNotInstalled'],
  [-100, /not ?support|no ?provider|服务未注册|没有找到|未配置微信/i, 'login.wechatNotSupported'],
  [NaN, /签名|sign|包名|不匹配|不正确|appid/i, 'login.wechatUnknownApp'],
]

function explainWeixinFailure(error: unknown): string {
  const text = firstText(error, 'errMsg', 'message')
  const code = Number(toRecord(error).code)
  const known = FAILURES.find(([knownCode, pattern]) => code === knownCode || pattern.test(text))
  if (known) return t(known[2])
  return text.slice(0, 120) || t('login.wechatFailed')
}
