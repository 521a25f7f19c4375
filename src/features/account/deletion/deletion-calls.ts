/*
 * Gives the server's answers about account deletion a complete shape, so that the page can read
 * any field without checks. The status call passes through `toDeletionStatus`; `toBlockers` also
 * serves the body of a refused request.
 */
import { toList, toNumber, toRecord, toText } from '@/base/fields'
import { COOLING_DAYS, IMMEDIATE_WITHIN_DAYS, type AccountDeletionStatus } from '@/model/account/account-answers'
import { readDeletionStatus } from '@/model/account/calls'
import { send } from '@/session/auth-request'

export function toDeletionStatus(answer: Partial<AccountDeletionStatus> = {}): AccountDeletionStatus {
  // `||` rather than `??`: a period of 0 falls back to the default just as a missing one does.
  // Called without an answer, this gives the status shown before the first load.
  return {
    coolingDays: toNumber(answer.coolingDays) || COOLING_DAYS,
    immediateWithinDays: toNumber(answer.immediateWithinDays) || IMMEDIATE_WITHIN_DAYS,
    canDeleteImmediately: !!answer.canDeleteImmediately,
    requiresSms: !!answer.requiresSms,
    blockers: toBlockers(answer.blockers),
    pendingDeletion: !!answer.pendingDeletion,
    deletionDueAt: toText(answer.deletionDueAt),
  }
}

export function toBlockers(list: unknown): AccountDeletionStatus['blockers'] {
  return toList(list).map(blocker => ({ message: toText(toRecord(blocker).message) }))
}

/** "2026-04-01", or "". */
export function dueDateOf({ deletionDueAt }: { deletionDueAt?: string }): string {
  // Cuts the date off the front of an ISO time, as written there, without converting it to the
  // phone's time zone.
  return toText(deletionDueAt).slice(0, 10)
}

export async function fetchAccountDeletionStatus(): Promise<AccountDeletionStatus> {
  return toDeletionStatus(await send(readDeletionStatus))
}
