/** What the workbench tells of a change to the template library that waits for a review. */
import { firstText } from '@/base/fields'
import { inChinese } from '@/locale/lookup'
import { materialChanges } from './material-changes'
import { teachingLevelDisplayName, type TeachingLevelFields } from './material-levels'
import type { MaterialTemplateReview } from './template-answers'

const ACTION_LABELS: Readonly<Record<string, string>> = {
  create: '新增教材',
  update: '修改教材',
  delete: '删除教材',
}

export function materialReviewActionLabel(action: string): string {
  return ACTION_LABELS[action] ?? '变更教材'
}

/**
 * An empty name falls through to the id just as a missing one does, and without an id a general
 * word remains.
 */
export function materialReviewTitle({ payload, templateId }: Partial<MaterialTemplateReview>): string {
  return firstText(payload, 'text', 'name') || templateId || '教材'
}

/**
 * Parts that are empty become '' and are filtered out at the end. The hint about missing levels is
 * left out for a deletion, so a deletion with an empty payload gives no lines at all.
 */
export function materialReviewDetailLines({ payload = {}, action }: Partial<MaterialTemplateReview>): string[] {
  const name = firstText(payload, 'text', 'name')
  const note = firstText(payload, 'note')
  const levels = (payload.levels ?? []).map(levelLine)
  return [
    name && `教材名称：${name}`,
    note && `教材说明：${note}`,
    ...levels,
    levels.length === 0 && action !== 'delete' ? '（未包含 Level 详情）' : '',
  ].filter(Boolean)
}

/** What an approval would change in the template. */
export function materialReviewChanges({ published, payload = {} }: Partial<MaterialTemplateReview>): string[] {
  // The comparison has to run inside the callback, because it picks the language of its labels
  // while it runs. Without a published version there is nothing to compare with, so a new template
  // lists no changes.
  return published ? inChinese(() => materialChanges(published, payload)) : []
}

/** "Level 1 · 年龄 5 - 6 · CEFR A1" */
function levelLine(level: TeachingLevelFields, index: number): string {
  const details = [
    ['年龄', 'suggestedAge'],
    ['CEFR', 'cefr'],
    ['剑桥', 'cambridgeExam'],
    ['国内', 'domesticStage'],
  ].map(([label, field = '']) => [label, firstText(level, field)])
  // Empty details lose their label too: a first level with no name and just a CEFR of A1 reads
  // "Level 1 · CEFR A1".
  const known = details.filter(([, text]) => text).map(([label, text]) => `${label} ${text}`)
  return [teachingLevelDisplayName(level, index), ...known].join(' · ')
}
