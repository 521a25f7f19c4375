import { call, type NoFields } from '@/base/calls'
import type { MediaRegion } from '@/base/media-ref'
import type { AppUpdateInfo, AppUpdateSettings, AppUpdateSettingsAnswer } from './update-settings'

/** `ok` is false where there is no offer. */
export const findUpdate = call<{ region: MediaRegion; locale: 'zh' | 'en' }, AppUpdateInfo & { ok: boolean }>(
  'GET',
  '/app/update',
)

export const readUpdateSettings = call<NoFields, AppUpdateSettingsAnswer>('GET', '/admin/app-update')
export const saveUpdateSettings = call<
  Partial<AppUpdateSettings & { harmonyDownloadUrl: string }> & { revision?: number },
  AppUpdateSettingsAnswer
>('PUT', '/admin/app-update')
