/** The cards of all schools. A start needs these calls, and has no use yet for those of `institution-calls.ts`. */
import { readPublicly } from '@/api/calls'
import { toRecord } from '@/base/fields'
import { listSchools } from '@/model/institution/calls'
import type { InstitutionCardsAnswer } from '@/model/institution/institution-answers'
import { takeEarlyAnswer } from '@/phone/network/early-answer'

/** `known` is the revision of the list that this phone has. */
export function fetchInstitutionCards(known = '') {
  return readPublicly(listSchools, { cards: 1, known }, { isLong: true })
}

/** Those at the top of the home page alone. The start page of a first visit has asked for them already. */
export async function fetchTopInstitutionCards(): Promise<InstitutionCardsAnswer> {
  const early = toRecord(await takeEarlyAnswer()) as InstitutionCardsAnswer
  return early.list ? early : readPublicly(listSchools, { cards: 1, top: 1 })
}
