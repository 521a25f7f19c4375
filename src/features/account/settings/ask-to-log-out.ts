import { translateMessage } from '@/locale/lookup'
import { showDialog } from '@/phone/layers/feedback'
import { performLogout } from '@/session/logout'

export async function askToLogOut(): Promise<void> {
  const confirmed = await showDialog({
    title: translateMessage('settings.logoutTitle'),
    text: translateMessage('settings.logoutConfirm'),
    confirmText: translateMessage('common.confirm'),
    cancelText: translateMessage('common.cancel'),
  })
  if (confirmed) performLogout()
}
