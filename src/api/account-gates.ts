/** Two states of an account that the server may report on any call. Each opens the page that resolves it. */
import { t } from '@/locale/lookup'
import { showToast } from '@/phone/layers/feedback'
import { pageUrl, pushPage, topPage } from '@/phone/pages'
import { errorCodeOf } from './api-error'

const NOTICE_MS = 2200

let reverifyTimer: ReturnType<typeof setTimeout> | undefined

/** True when the error asks for a new check of the phone number. Many requests may fail so at once: one page opens. */
export function handlePhoneReverifyError(error: unknown): boolean {
  if (errorCodeOf(error) !== 'PHONE_REVERIFY_REQUIRED') return false
  if (reverifyTimer !== undefined || isOnTop('phone-verify')) return true
  showToast(messageOf(error) || t('phoneVerify.redirectToast'), { duration: NOTICE_MS })
  reverifyTimer = setTimeout(() => {
    reverifyTimer = undefined
    openPhoneVerifyPage()
  }, 450)
  return true
}

/** True when the error asks for a new password. */
export function handlePasswordChangeRequiredError(error: unknown): boolean {
  if (errorCodeOf(error) !== 'PASSWORD_CHANGE_REQUIRED') return false
  showToast(messageOf(error) || t('changePassword.requiredToast'), { duration: NOTICE_MS })
  openChangePasswordPage()
  return true
}

export function openPhoneVerifyPage(): void {
  if (!isOnTop('phone-verify')) void pushPage('/subPkg/phone-verify/phone-verify')
}

let openingPasswordPage = false

export function openChangePasswordPage(required = true): void {
  if (openingPasswordPage || isOnTop('change-password')) return
  openingPasswordPage = true
  void pushPage(pageUrl('/subPkg/change-password/change-password', { required: required ? 1 : '' })).finally(() =>
    setTimeout(() => (openingPasswordPage = false), 800),
  )
}

function isOnTop(pageName: string): boolean {
  return topPage()?.route.path.includes(pageName) ?? false
}

function messageOf(error: unknown): string {
  return error instanceof Error ? error.message : ''
}
