/** The offer of a newer app, as administrators edit it. A server may keep more fields. */
export interface AppUpdateSettings {
  enabled: boolean
  latestVersion: string
  /** Apps with a lower code are offered the update. */
  latestVersionCode: number
  minVersion: string
  /** Apps with a lower code must update. */
  minVersionCode: number
  titleZh: string
  titleEn: string
  notesZh: string
  notesEn: string
  androidApkUrlCn: string
  androidApkUrlIntl: string
  iosStoreUrl: string
  downloadPageUrl: string
}

/** The offer, as a phone is told of it. A code of 0 says nothing: then the names are compared. */
export interface AppUpdateInfo {
  enabled?: boolean
  latestVersionCode?: number
  latestVersion?: string
  minVersionCode?: number
  minVersion?: string
  /** In the language that was asked for. */
  title?: string
  notes?: string
  downloadPageUrl?: string
  /** For the region that was asked for. */
  androidApkUrl?: string
  iosStoreUrl?: string
  harmonyDownloadUrl?: string
}

export interface AppUpdateSettingsAnswer {
  settings?: Partial<AppUpdateSettings>
  revision?: number
}

/** Phones install what they find at these addresses. */
export function hasInsecurePackageUrl(
  settings: Pick<AppUpdateSettings, 'androidApkUrlCn' | 'androidApkUrlIntl'>,
): boolean {
  return [settings.androidApkUrlCn.trim(), settings.androidApkUrlIntl.trim()].some(
    url => url && !url.startsWith('https://'),
  )
}
