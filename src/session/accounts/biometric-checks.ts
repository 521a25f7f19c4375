/** Asks the phone's owner for face or fingerprint. Apart from the locks themselves, which each start needs. */
import { isRecord, toRecord, toText } from '@/base/fields'
import { biometricSupport, checkBiometric, type BiometricSupport } from '@/phone/identity/biometrics'
import { storage } from '@/phone/storage/storage'
import { AFTER_KICK_KEY } from './quick-unlock'

export const getBiometricSupport = async (): Promise<BiometricSupport> => biometricSupport()

/** Resolves when the phone's owner has passed; rejects with the code UNSUPPORTED, CANCELLED, FAILED or LOCKOUT. */
export function authenticateBiometric({ reason = '' } = {}): Promise<void> {
  return checkBiometric(reason.trim() || '验证身份以登录')
}

type AfterKickCheck = { ok: true } | { ok: false; code: 'NEED_PASSWORD' | 'CANCELLED' | 'BIO_FAILED'; message: string }

/** The check that a sign-in through an outside account owes after the server has thrown this phone out. */
export async function verifyDeviceBiometricAfterKick({
  reason = '',
  noBioMessage = '',
  failMessage = '',
} = {}): Promise<AfterKickCheck> {
  if (!isCheckOwed(storage.get(AFTER_KICK_KEY))) return { ok: true }
  const { supported, enrolled, kind } = await getBiometricSupport()
  if (!supported || !enrolled) {
    const message =
      noBioMessage || '该设备登录已失效。请使用密码登录；或在系统设置中录入面容/指纹后再用微信/Apple 登录。'
    return { ok: false, code: 'NEED_PASSWORD', message }
  }
  try {
    const what = kind === 'face' ? '面容' : '指纹'
    await authenticateBiometric({ reason: reason || `验证${what}以确认是本人操作` })
    return { ok: true }
  } catch (error) {
    const { code, message } = toRecord(error)
    if (code === 'CANCELLED' || /cancel|取消/i.test(toText(message)))
      return { ok: false, code: 'CANCELLED', message: '' }
    return { ok: false, code: 'BIO_FAILED', message: failMessage || '生物识别未通过，请改用密码登录' }
  }
}

function isCheckOwed(mark: unknown): boolean {
  return isRecord(mark) ? !!(mark.need || mark.at) : mark === 1 || mark === '1' || mark === true
}
