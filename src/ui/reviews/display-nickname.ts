import { t } from '@/locale/lookup'
import type { ReviewRecord } from '@/model/reviews/reviews'

export function displayNickname({ isAnonymous, nickname }: ReviewRecord): string {
  return (!isAnonymous && nickname.trim()) || t('instDetail.anonymousUser')
}
