/*
 * Inserts one submission from the demo supervisor, dated a day back, that asks for a new template.
 * As nothing exists yet to change, templateId is null.
 */
import { DAY_MS } from '../core/limits'
import type { DemoContent } from '../core/services'
import { TemplateSubmissions } from '../teaching-materials/records'
import { demoAccounts } from './accounts'
import { series, templateOf } from './schools/textbooks'

const fill: DemoContent = ({ db }) => {
  // The slice must agree with the note, which promises the first two levels.
  const payload = templateOf({
    text: 'Palm Tree English 暑期版',
    note: '四周暑期班用的精简本，只含前两级。',
    levels: series.palmTree.levels.slice(0, 2),
  })
  db.collection(TemplateSubmissions).insert({
    uid: demoAccounts.supervisor.id,
    createdAt: Date.now() - DAY_MS,
    change: { action: 'create', templateId: null, payload },
  })
}

export default fill
