import { readFileSync } from 'node:fs'
import { join } from 'node:path'
import { defineSetting } from '../core/documents'
import { projectDir } from '../core/project'

export const AppConfig = defineSetting('app-config', { enrollmentOrderEnabled: true, levelTestOpen: true })

const { version } = JSON.parse(readFileSync(join(projectDir, 'package.json'), 'utf8')) as { version: string }

/** The offer of a newer app. A version code of 0 says nothing: then the names are compared. */
export const AppUpdate = defineSetting('app-update', {
  enabled: true,
  latestVersion: version,
  latestVersionCode: 0,
  minVersion: '',
  minVersionCode: 0,
  titleZh: '发现新版本',
  titleEn: 'Update Available',
  notesZh: '',
  notesEn: '',
  androidApkUrlCn: '',
  androidApkUrlIntl: '',
  iosStoreUrl: '',
  harmonyDownloadUrl: '',
  downloadPageUrl: '',
})
