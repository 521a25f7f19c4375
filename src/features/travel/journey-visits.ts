/** Which of the advice pages were opened on this phone, by whichever account. */
import { storage } from '@/phone/storage/storage'
import { readStoredRecord } from '@/records/stored-record'

export type JourneyVisits = Record<'airport' | 'study' | 'abroad' | 'departure', boolean>

const KEY = 'travel_journey_visit_v1'

export function readJourneyVisits(): JourneyVisits {
  const { airport, study, abroad, departure } = readStoredRecord(KEY)
  return { airport: !!airport, study: !!study, abroad: !!abroad, departure: !!departure }
}

export function markJourneyVisit(page: keyof JourneyVisits): void {
  storage.set(KEY, { ...readJourneyVisits(), [page]: true })
}
