import { errorCodeOf } from '@/api/api-error'
import { t, type MessageKey } from '@/locale/lookup'
import { PhoneFailure } from '@/phone/failure'
import { showDialog, whileLoading } from '@/phone/layers/feedback'
import { verifyDeviceBiometricAfterKick } from '@/session/accounts/biometric-checks'
import type { LoginResponse } from '@/session/user'
import { signInByApple } from './apple-sign-in'
import { signInByWeixin } from './weixin-sign-in'

interface Provider {
  ask: () => Promise<LoginResponse | null>
  opening: MessageKey
  failed: MessageKey
}

const PROVIDERS = {
  weixin: { ask: signInByWeixin, opening: 'login.openingWeixin', failed: 'login.wechatLoginFailed' },
  apple: { ask: signInByApple, opening: 'login.loggingIn', failed: 'login.appleLoginFailed' },
} satisfies Record<string, Provider>

/** Null when the person has called it off, or was told what went wrong. */
export async function signInByProvider(name: keyof typeof PROVIDERS): Promise<LoginResponse | null> {
  const { ask, opening, failed } = PROVIDERS[name]
  const owner = await verifyDeviceBiometricAfterKick({
    reason: t('login.oauthBioReason'),
    noBioMessage: t('login.oauthNeedPasswordAfterKick'),
    failMessage: t('login.oauthBioFailed'),
  })
  if (!owner.ok) return tell('login.accountSecurityTitle', owner.message)
  try {
    const answer = await whileLoading(t(opening), ask)
    return answer && { ...answer, isByWeixin: name === 'weixin' }
  } catch (error) {
    const isNotConfigured = errorCodeOf(error) === 'WX_APP_NOT_CONFIGURED'
    return tell(failed, isNotConfigured ? t('login.wxAppNotConfigured') : wordsOf(error))
  }
}

/** What the phone says is not meant for people. */
function wordsOf(error: unknown): string {
  return error instanceof Error && !(error instanceof PhoneFailure) ? error.message : ' '
}

async function tell(title: MessageKey, text: string): Promise<null> {
  if (text) await showDialog({ title: t(title), text, confirmText: t('common.confirm'), noCancel: true })
  return null
}
