import { readAppConfig } from '@/model/system-settings/calls'
import { findUpdate, readUpdateSettings, saveUpdateSettings } from '@/model/update/calls'
import { hasInsecurePackageUrl } from '@/model/update/update-settings'
import { on } from '../core/calls'
import { openToAnyone, requireUser } from '../core/access'
import { flag, number, oneOf, readChanges, readInput, text } from '../core/input'
import { ApiProblem } from '../core/problem'
import type { Routes } from '../core/services'
import { seenRevision, settingRevision, writeSeenSetting } from '../core/versions'
import { AppConfig, AppUpdate } from './records'

const url = text({ max: 1000 })

const updateInput = {
  enabled: flag(),
  latestVersion: text({ max: 40 }),
  latestVersionCode: number({ min: 0 }),
  minVersion: text({ max: 40 }),
  minVersionCode: number({ min: 0 }),
  titleZh: text({ max: 100 }),
  titleEn: text({ max: 100 }),
  notesZh: text({ max: 4000 }),
  notesEn: text({ max: 4000 }),
  androidApkUrlCn: url,
  androidApkUrlIntl: url,
  iosStoreUrl: url,
  harmonyDownloadUrl: url,
  downloadPageUrl: url,
}

const routes: Routes = (app, { db }) => {
  on(app, readAppConfig, openToAnyone, async () => db.read(AppConfig))

  on(app, findUpdate, openToAnyone, async ({ query }) => {
    const { region, locale } = readInput(query, { region: oneOf(['cn', 'intl']), locale: oneOf(['zh', 'en']) })
    const { titleZh, titleEn, notesZh, notesEn, androidApkUrlCn, androidApkUrlIntl, ...offer } = db.read(AppUpdate)
    return {
      ok: true,
      ...offer,
      title: locale === 'en' ? titleEn : titleZh,
      notes: locale === 'en' ? notesEn : notesZh,
      androidApkUrl: region === 'intl' ? androidApkUrlIntl : androidApkUrlCn,
    }
  })

  const answer = () => ({ settings: db.read(AppUpdate), revision: settingRevision(db, AppUpdate) })
  on(app, readUpdateSettings, async () => answer())

  on(app, saveUpdateSettings, async request => {
    const { body } = request
    const settings = { ...db.read(AppUpdate), ...readChanges(body, updateInput) }
    if (hasInsecurePackageUrl(settings)) {
      throw new ApiProblem(400, 'INSECURE_PACKAGE_URL', [
        '安装包地址须以 https:// 开头',
        'The address of a package must begin with https://',
      ])
    }
    const { revision } = readInput(body, { revision: seenRevision })
    writeSeenSetting(db, requireUser(request), revision, AppUpdate, settings)
    return answer()
  })
}

export default routes
