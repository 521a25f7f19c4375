/** What the workbench tells of a change to the template library that waits for a review. */
import { firstText, toList, toRecord, toText } from '@/base/fields'
import { teachingLevelDisplayName } from './material-levels'

const ACTION_LABELS: Readonly<Record<string, string>> = {
  create: '新增教材',
  update: '修改教材',
  delete: '删除教材',
}

export function materialReviewActionLabel(action: unknown): string {
  return ACTION_LABELS[toText(action)] ?? '变更教材'
}

export function materialReviewTitle(review: unknown): string {
  const { payload, templateId } = toRecord(review)
  return firstText(payload, 'text', 'name') || toText(templateId) || '教材'
}

export function materialReviewDetailLines(review: unknown): string[] {
  const { payload, action } = toRecord(review)
  const name = firstText(payload, 'text', 'name')
  const note = firstText(payload, 'note')
  const levels = toList(toRecord(payload).levels).map(levelLine)
  return [
    name && `教材名称：${name}`,
    note && `教材说明：${note}`,
    ...levels,
    levels.length === 0 && action !== 'delete' ? '（未包含 Level 详情）' : '',
  ].filter(Boolean)
}

/** "Level 1 · 年龄 5 - 6 · CEFR A1" */
function levelLine(level: unknown, index: number): string {
  const details = [
    ['年龄', 'suggestedAge'],
    ['CEFR', 'cefr'],
    ['剑桥', 'cambridgeExam'],
    ['国内', 'domesticStage'],
  ].map(([label, field = '']) => [label, firstText(level, field)])
  const known = details.filter(([, text]) => text).map(([label, text]) => `${label} ${text}`)
  return [teachingLevelDisplayName(level, index), ...known].join(' · ')
}
