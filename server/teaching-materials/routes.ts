import { openToAnyone } from '../core/access'
import type { Routes } from '../core/services'
import { TeachingTemplates, TextbookPresets } from './records'

const routes: Routes = (app, { db }) => {
  app.get('/teaching-material-templates', openToAnyone, async () => ({
    list: db
      .collection(TeachingTemplates)
      .find()
      .map(template => ({ ...template, id: String(template.id), mark: undefined })),
  }))

  app.get('/textbook-presets', openToAnyone, async () => ({
    list: db
      .collection(TextbookPresets)
      .find()
      .map(({ presetId, ...preset }) => ({ ...preset, id: presetId })),
  }))
}

export default routes
