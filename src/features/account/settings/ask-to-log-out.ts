import { t } from '@/locale/lookup'
import { showDialog } from '@/phone/layers/feedback'
import { performLogout } from '@/session/logout'

export async function askToLogOut(): Promise<void> {
  const confirmed = await showDialog({
    title: t('settings.logoutTitle'),
    text: t('settings.logoutConfirm'),
    confirmText: t('common.confirm'),
    cancelText: t('common.cancel'),
  })
  if (confirmed) performLogout()
}
