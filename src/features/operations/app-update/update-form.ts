import { toNumber } from '@/base/fields'
import type { DialogOptions } from '@/phone/layers/feedback'
import { getCachedSystemInfo } from '@/phone/device/system'
import { hasInsecurePackageUrl, type AppUpdateSettings } from '@/model/update/update-settings'

/** While they are edited the two codes are the text of their inputs. Fields that the page doesn't show ride along. */
export type UpdateForm = Omit<AppUpdateSettings, 'latestVersionCode' | 'minVersionCode'> & {
  latestVersionCode: string
  minVersionCode: string
}

const INITIAL_UPDATE_FORM: Readonly<UpdateForm> = {
  enabled: true,
  latestVersion: '1.0.0',
  latestVersionCode: '111',
  minVersion: '1.0.0',
  minVersionCode: '100',
  titleZh: '发现新版本',
  titleEn: 'Update Available',
  notesZh: '',
  notesEn: '',
  androidApkUrlCn: '',
  androidApkUrlIntl: '',
  iosStoreUrl: '',
  downloadPageUrl: '',
}

export function toUpdateForm(settings: Partial<AppUpdateSettings> = {}): UpdateForm {
  return {
    ...INITIAL_UPDATE_FORM,
    ...settings,
    enabled: settings.enabled !== false,
    latestVersionCode: String(toNumber(settings.latestVersionCode) ?? 0),
    minVersionCode: String(toNumber(settings.minVersionCode) ?? 0),
  }
}

export function toUpdateSettings(form: UpdateForm) {
  return {
    ...form,
    latestVersionCode: toNumber(form.latestVersionCode) ?? 0,
    minVersionCode: toNumber(form.minVersionCode) ?? 0,
  }
}

/** A minimum above the running build shuts out everybody who can't get a newer one yet. */
export function questionOf({ minVersionCode }: UpdateForm): DialogOptions | undefined {
  const running = getCachedSystemInfo().appVersionCode
  if ((toNumber(minVersionCode) ?? 0) <= running) return undefined
  return {
    title: `最低版本 ${minVersionCode} 高于当前版本 ${running}`,
    text: `所有低于 ${minVersionCode} 的 App 都会被要求更新，包括你正在用的这一个。请确认新版本已经发布。`,
    confirmText: '仍然保存',
    isHarmful: true,
  }
}

/** "" when they may be sent. */
export function refusalOf(form: UpdateForm): string {
  const settings = toUpdateSettings(form)
  if (settings.latestVersionCode <= 0) return '请填写有效的最新 versionCode'
  // 0 lets every version in.
  if (toNumber(form.minVersionCode) === null || settings.minVersionCode < 0) return '请填写有效的最低 versionCode'
  return hasInsecurePackageUrl(settings) ? '安装包地址须以 https:// 开头' : ''
}
