/*
 * Gives the stored templates and textbook presets in the shape that apps read, each list whole and
 * unfiltered.
 */
import { listTemplates, listTextbookPresets } from '@/model/faculty/calls'
import { openToAnyone } from '../core/access'
import { on } from '../core/calls'
import type { Routes } from '../core/services'
import { TeachingTemplates, TextbookPresets } from './records'

const routes: Routes = (app, { db }) => {
  // An undefined `mark` drops out of the JSON, and with it who changed the template last.
  on(app, listTemplates, openToAnyone, async () => ({
    list: db
      .collection(TeachingTemplates)
      .find()
      .map(template => ({ ...template, id: String(template.id), mark: undefined })),
  }))

  // The presetId takes the place of the document's own id.
  on(app, listTextbookPresets, openToAnyone, async () => ({
    list: db
      .collection(TextbookPresets)
      .find()
      .map(({ presetId, ...preset }) => ({ ...preset, id: presetId })),
  }))
}

export default routes
