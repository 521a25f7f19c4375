import { t } from '@/locale/lookup'

/** Says which limit has refused a review; "" for other refusals. Not every server sends a code with its limits. */
export function reviewLimitText(code: string, message: string): string {
  if (code === 'DAILY_REVIEW_LIMIT' || message.includes('评价次数已达上限')) return t('instDetail.dailyReviewLimit')
  const isSchoolLimit = code === 'DAILY_INSTITUTION_LIMIT' || /评价机构数已达上限|已评价 .* 个机构/.test(message)
  return isSchoolLimit ? t('instDetail.dailyInstitutionLimit') : ''
}
