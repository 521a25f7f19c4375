import { hasInsecurePackageUrl, type AppUpdateSettingsAnswer } from '@/model/update/update-settings'
import { flag, number, oneOf, readChanges, readInput, text } from '../core/input'
import { ApiProblem } from '../core/problem'
import type { Routes } from '../core/services'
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
  app.get('/app/config', async () => db.read(AppConfig))

  app.get('/app/update', async ({ query }) => {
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

  app.get('/admin/app-update', async () => ({ settings: db.read(AppUpdate) }) satisfies AppUpdateSettingsAnswer)

  app.put('/admin/app-update', async ({ body }) => {
    const settings = { ...db.read(AppUpdate), ...readChanges(body, updateInput) }
    if (hasInsecurePackageUrl(settings)) {
      throw new ApiProblem(400, 'INSECURE_PACKAGE_URL', [
        '安装包地址须以 https:// 开头',
        'The address of a package must begin with https://',
      ])
    }
    db.write(AppUpdate, settings)
    return { settings } satisfies AppUpdateSettingsAnswer
  })
}

export default routes
