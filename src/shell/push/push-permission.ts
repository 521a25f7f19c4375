/** Whether the phone may show notices, and how often a person is asked for that. */
import { requestOf } from '@/api/calls'
import { getDeviceId } from '@/api/device'
import { apiRequest } from '@/api/request'
import { toNumber } from '@/base/fields'
import { t } from '@/locale/lookup'
import { registerPushPhone } from '@/model/notices/calls'
import { openPhoneSettings } from '@/phone/device/device'
import { notificationState, pushClientId, requestNotifications } from '@/phone/device/notifications'
import { getCachedSystemInfo } from '@/phone/device/system'
import { showDialog, showToast } from '@/phone/layers/feedback'
import { storage } from '@/phone/storage/storage'

const LAST_PROMPT_KEY = 'push_perm_last_prompt_at_v1'
const REFUSED_KEY = 'push_perm_user_dismissed_at_v1'
const PROMPTS_KEY = 'push_perm_prompt_count_v1'

const DAY_MS = 86_400_000
const TOAST_MS = 2500

export function isPushPermissionGranted(): boolean {
  return notificationState() === 'granted'
}

export async function requestNotificationPermission(): Promise<boolean> {
  return (await requestNotifications()) === 'granted'
}

/** Where the phone has no way there, a person is told where to look. */
async function openNotificationSettings(): Promise<void> {
  await openPhoneSettings('notifications').catch(() => showToast(t('push.deniedBody'), { duration: TOAST_MS }))
}

/** What "turn on" does. After a clear no, only the phone's own settings can change it. */
export async function turnOnNotifications(): Promise<boolean> {
  const isOn = await requestNotificationPermission()
  if (isOn) void registerPushClient()
  else await explainRefusal()
  return isOn
}

/** The phone's settings know the app only once it was refused there. True when that is where the person is sent. */
async function explainRefusal(): Promise<boolean> {
  const state = notificationState()
  if (state === 'denied') await openNotificationSettings()
  else
    showToast(t(state === 'unsupported' ? 'push.unsupported' : 'push.permissionNotGrantedToast'), {
      duration: TOAST_MS,
    })
  return state === 'denied'
}

/** Pushes for the signed-in person come to this phone from now on. */
export async function registerPushClient(): Promise<void> {
  const { platform, model: deviceModel } = getCachedSystemInfo()
  const data = { clientId: pushClientId(), platform: platform || 'app', deviceModel, deviceId: getDeviceId() }
  await apiRequest(requestOf(registerPushPhone, data)).catch(() => {})
}

type PermissionAnswer =
  | { granted: true }
  | { granted: false; skipped: true; reason: 'unsupported' | 'cooldown' | 'busy' }
  | { granted: false; dismissed: true }
  | { granted: false; denied: true; openedSettings: boolean }

let isAsking = false

/**
 * Has the pushes of the signed-in person come to this phone, and asks for the permission to show them while the app is
 * in the back, unless the person has lately said no.
 */
export async function ensurePushPermission({ force = false } = {}): Promise<PermissionAnswer> {
  const skip = (reason: 'unsupported' | 'cooldown' | 'busy') => ({ granted: false, skipped: true, reason }) as const
  void registerPushClient()
  if (notificationState() === 'unsupported') return skip('unsupported')
  if (isPushPermissionGranted()) return { granted: true }
  if (!force && !shouldPromptPushPermission()) return skip('cooldown')
  if (isAsking) return skip('busy')
  isAsking = true
  try {
    return await showPushPermissionPrompt()
  } finally {
    isAsking = false
  }
}

/** After the first no three days pass, after each later one a week. */
function shouldPromptPushPermission(): boolean {
  const prompts = readNumber(PROMPTS_KEY)
  if (prompts === 0) return true
  const since = readNumber(prompts === 1 ? REFUSED_KEY : LAST_PROMPT_KEY)
  return readNumber(REFUSED_KEY) > 0 && since > 0 && Date.now() - since >= (prompts === 1 ? 3 : 7) * DAY_MS
}

async function showPushPermissionPrompt(): Promise<PermissionAnswer> {
  storage.set(LAST_PROMPT_KEY, Date.now())
  storage.set(PROMPTS_KEY, readNumber(PROMPTS_KEY) + 1)
  const agreed = await showDialog({
    title: t('push.permissionTitle'),
    text: t('push.permissionBody'),
    confirmText: t('push.permissionConfirm'),
    cancelText: t('push.permissionLater'),
  })
  if (agreed && (await requestNotificationPermission())) {
    for (const key of [LAST_PROMPT_KEY, REFUSED_KEY, PROMPTS_KEY]) storage.remove(key)
    return { granted: true }
  }
  storage.set(REFUSED_KEY, Date.now())
  if (!agreed) return { granted: false, dismissed: true }
  return { granted: false, denied: true, openedSettings: await explainRefusal() }
}

const readNumber = (key: string) => toNumber(storage.get(key)) ?? 0
