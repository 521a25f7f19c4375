/*
 * Asks before logging out, with a text that depends on whether the user has a phone number, and
 * logs out only when the person confirms.
 */
import { t } from '@/locale/lookup'
import { showDialog } from '@/phone/layers/feedback'
import { performLogout } from '@/session/logout'
import { getCurrentUser } from '@/session/session-store'

export async function askToLogOut(): Promise<void> {
  const confirmed = await showDialog({
    title: t('settings.logoutTitle'),
    text: t(getCurrentUser()?.phone ? 'settings.logoutConfirmRemembered' : 'settings.logoutConfirm'),
    confirmText: t('common.confirm'),
    cancelText: t('common.cancel'),
  })
  if (confirmed) performLogout()
}
