/**
 * Whether the microphone may be used. What is known is remembered, since a hold-to-talk button has no time to ask: the
 * phone's question would cover the finger.
 */
import { localText } from '@/locale/lookup'
import { permissionState, requestPermission } from '@/phone/device/permissions'
import { showDialog } from '@/phone/layers/feedback'
import { storage } from '@/phone/storage/storage'

const FLAG_KEY = 'tw_record_auth_ok_v1'

export function isMicPermissionKnownGranted(): boolean {
  return storage.get(FLAG_KEY) === 1
}

export function rememberMicPermission(granted: boolean): void {
  if (granted) storage.set(FLAG_KEY, 1)
  else storage.remove(FLAG_KEY)
}

/** For pages that will record: takes note of what has changed in the phone's settings, and of what it will ask anew. */
export async function refreshMicPermissionFlag(): Promise<boolean> {
  const state = await permissionState('microphone')
  if (state !== 'unknown') rememberMicPermission(state === 'granted')
  return isMicPermissionKnownGranted()
}

/** Asks where it is not known. After a refusal it tells the way to the settings, and rejects. */
export async function ensureMicPermission(): Promise<true> {
  if (isMicPermissionKnownGranted()) return true
  const granted = await requestPermission('microphone')
  rememberMicPermission(granted)
  if (granted) return true
  await showDialog({
    title: localText(['需要麦克风权限', 'Microphone needed']),
    text: localText([
      '请在系统设置中允许本应用使用麦克风，以便说语音评价\n\n浏览器：地址栏的图标 → 权限 → 麦克风',
      'Allow the microphone for this app in the phone settings, so that you can speak.\n\nIn a browser: the icon in the address bar → Permissions → Microphone',
    ]),
    confirmText: localText(['知道了', 'Got it']),
    noCancel: true,
  })
  throw new Error(localText(['未授权录音', 'The microphone is not allowed']))
}
