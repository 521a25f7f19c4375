import { call, type NoFields } from '@/base/calls'
import type { AppUpdateSettings, AppUpdateSettingsAnswer } from './update-settings'

export const readUpdateSettings = call<NoFields, AppUpdateSettingsAnswer>('GET', '/admin/app-update')
export const saveUpdateSettings = call<
  Partial<AppUpdateSettings & { harmonyDownloadUrl: string }> & { revision?: number },
  AppUpdateSettingsAnswer
>('PUT', '/admin/app-update')
