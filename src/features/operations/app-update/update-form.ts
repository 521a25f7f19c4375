import { toNumber } from '@/base/fields'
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

/** "" when they may be sent. */
export function refusalOf(form: UpdateForm): string {
  const settings = toUpdateSettings(form)
  if (settings.latestVersionCode <= 0) return '请填写有效的最新 versionCode'
  if (settings.minVersionCode <= 0) return '请填写有效的最低 versionCode'
  return hasInsecurePackageUrl(settings) ? '安装包地址须以 https:// 开头' : ''
}
