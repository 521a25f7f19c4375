/** What a decision on a school's submission takes, wherever staff make it. */
import { writeLogLine } from '@/base/log'
import type { InstitutionAdminItem } from '@/model/institution/admin-item'
import { notifyInstitutionChanged } from '../institutions/detail-cache'
import { approveAdminInstitution, reportInstitutionReviewOpened } from '../institutions/institution-calls'

/** From then on its sender can't withdraw it, whatever is decided. Nothing waits for the answer. */
export function markSubmissionOpened(id: number): void {
  reportInstitutionReviewOpened(id).catch((error: Error) =>
    writeLogLine('warn', 'admin', 'mark review opened', error.message),
  )
}

export async function approveSubmission(
  school: Pick<InstitutionAdminItem, 'id' | 'submittedAt' | 'revision'>,
): Promise<void> {
  await approveAdminInstitution(school)
  notifyInstitutionChanged(school.id)
}
