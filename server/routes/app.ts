/*
 * Serves the app's settings and its update offer, both read from the database at each request.
 */
import { oneOf, readInput } from '../input'
import { AppConfig, AppUpdate } from '../records/app-settings'
import type { Routes } from '../services'

const routes: Routes = (app, { db }) => {
  app.get('/app/config', async () => db.read(AppConfig))

  app.get('/app/update', async ({ query }) => {
    const { region, locale } = readInput(query, { region: oneOf(['cn', 'intl']), locale: oneOf(['zh', 'en']) })
    // Takes out the variants by language and region, so that `offer` can be spread without them
    // and only the chosen ones are added.
    const { titleZh, titleEn, notesZh, notesEn, androidApkUrlCn, androidApkUrlIntl, ...offer } = db.read(AppUpdate)
    return {
      ok: true,
      ...offer,
      title: locale === 'en' ? titleEn : titleZh,
      notes: locale === 'en' ? notesEn : notesZh,
      androidApkUrl: region === 'intl' ? androidApkUrlIntl : androidApkUrlCn,
    }
  })
}

export default routes
