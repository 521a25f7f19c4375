/*
 * Shows the phone's notification state as a label and lets the person turn notifications on. The
 * state is read at the start, at each page show, and before and after a change, since it can also
 * change outside the app.
 */
import { computed, ref } from 'vue'
import { t } from '@/locale/lookup'
import { notificationState } from '@/phone/device/notifications'
import { showToast } from '@/phone/layers/feedback'
import { onPageShow, usePageTimers } from '@/phone/pages'
import { turnOnNotifications } from '@/shell/push/push-permission'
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
  const state = ref(notificationState())
  const readState = () => (state.value = notificationState())
  onPageShow(readState)

  async function changeNotifications(): Promise<void> {
    const before = readState()
    // Already granted, so there is nothing to ask for and a hint is shown instead.
    if (before === 'granted') return showNotice(t('settings.notifications'), t('settings.notifyEnabledHint'))
    if (await turnOnNotifications()) showToast(t('settings.notifyEnabled'), { icon: 'success' })
    // Read again whatever the outcome, as a refusal may change the state too.
    later(readState, SETTLE_MS)
  }

  return { notificationLabel: computed(() => t(LABELS[state.value])), changeNotifications }
}
