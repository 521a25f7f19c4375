import { computed, ref } from 'vue'
import { t } from '@/locale/lookup'
import { showToast } from '@/phone/layers/feedback'
import { onPageShow, usePageTimers } from '@/phone/pages'
import { getNotificationPermissionState, turnOnNotifications } from '@/shell/push/push-permission'
import { showNotice } from '../show-notice'

/** The phone takes a moment until it tells the new state. */
const SETTLE_MS = 600

const LABELS = {
  granted: 'settings.notifyEnabled',
  denied: 'settings.notifyDisabled',
  not_determined: 'settings.notifyNotSet',
  unsupported: 'settings.notifyUnknown',
} as const

export function useNotificationSetting() {
  const { later } = usePageTimers()
  const state = ref(getNotificationPermissionState())
  const readState = () => (state.value = getNotificationPermissionState())
  onPageShow(readState)

  async function changeNotifications(): Promise<void> {
    const before = readState()
    if (before === 'granted') return showNotice(t('settings.notifications'), t('settings.notifyEnabledHint'))
    if (await turnOnNotifications()) showToast(t('settings.notifyEnabled'), { icon: 'success' })
    later(readState, SETTLE_MS)
  }

  return { notificationLabel: computed(() => t(LABELS[state.value])), changeNotifications }
}
