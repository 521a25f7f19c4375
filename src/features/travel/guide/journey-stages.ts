/** The seven stages of the trip, and how far a family has come with each. */
import { t } from '@/locale/lookup'
import { pageUrl, type PageUrl } from '@/phone/pages'
import type { JourneyVisits } from '../journey-visits'
import type { PackingProgress } from './packing-view'

/**
 * One stop of the journey, ready to be drawn. Its texts are already translated when journeyStages
 * returns, so a change of language needs a new call.
 */
export interface JourneyStage {
  key: string
  emoji: string
  tone: string
  title: string
  subtitle: string
  /**
   * Empty for the first stage while the packing list is unknown, so that no false count is shown.
   */
  status: string
  /**
   * Missing when the stage is neither finished nor next, and for pickup and dropoff, whose
   * completion is not tracked.
   */
  state?: 'done' | 'active'
  /** The first stage has none: it stands on the guide itself. */
  page?: PageUrl
}

/**
 * Done wins over due: a visited stage stays done even if the one before it was skipped.
 */
const stateOf = (isDone: boolean, isDue: boolean) => (isDone ? 'done' : isDue ? 'active' : undefined)
const transferPage = (type: string) => pageUrl('/subPkgTravel/travel-transfer/travel-transfer', { type })

/** `packing` is null until the family's list is known. */
export function journeyStages(packing: PackingProgress | null, visits: JourneyVisits): JourneyStage[] {
  // An unknown list counts as 0 percent, which leaves the first stage without a state and the
  // airport not yet due.
  const percent = packing?.percent ?? 0
  const isPacked = percent >= 100
  // The array order is the order of the trip. A tracked stage becomes active once the tracked one
  // before it is done, passing over pickup and dropoff: the airport waits for packing, and
  // departure for the visit abroad. Several can be active at once: at 40 percent with only the
  // airport visited, "before" is active, "airport" is done and "study" is active.
  return [
    {
      key: 'before',
      emoji: '🧳',
      tone: '#0d7377',
      title: t('travel.hubBeforeTitle'),
      subtitle: t('travel.hubBeforeSub'),
      status: packing ? t('travel.packedProgress', { checked: packing.checked, total: packing.total }) : '',
      state: stateOf(isPacked, percent > 0),
    },
    {
      key: 'pickup',
      emoji: '🛬',
      tone: '#0277a8',
      title: t('travel.hubPickupTitle'),
      subtitle: t('travel.hubPickupSub'),
      status: t('travel.pickupService'),
      page: transferPage('pickup'),
    },
    {
      key: 'airport',
      emoji: '🛂',
      tone: '#1565c0',
      title: t('travel.hubAirportTitle'),
      subtitle: t('travel.hubAirportSub'),
      status: t(visits.airport ? 'travel.airportDone' : 'travel.airportTodo'),
      state: stateOf(visits.airport, isPacked),
      page: '/subPkgTravel/travel-airport/travel-airport',
    },
    {
      key: 'study',
      emoji: '📚',
      tone: '#5d4fdd',
      title: t('travel.hubStudyTitle'),
      subtitle: t('travel.hubStudySub'),
      status: t(visits.study ? 'travel.studyDone' : 'travel.studyTodo'),
      state: stateOf(visits.study, visits.airport),
      page: '/subPkgTravel/travel-study/travel-study',
    },
    {
      key: 'after',
      emoji: '🗺️',
      tone: '#a85a0a',
      title: t('travel.hubAfterTitle'),
      subtitle: t('travel.hubAfterSub'),
      status: t(visits.abroad ? 'travel.afterDone' : 'travel.afterTodo'),
      state: stateOf(visits.abroad, visits.study),
      page: '/subPkgTravel/travel-abroad/travel-abroad',
    },
    {
      key: 'dropoff',
      emoji: '🛫',
      tone: '#b83a66',
      title: t('travel.hubDropoffTitle'),
      subtitle: t('travel.hubDropoffSub'),
      status: t('travel.pickupService'),
      page: transferPage('dropoff'),
    },
    {
      key: 'departure',
      emoji: '✈️',
      tone: '#52607a',
      title: t('travel.hubDepartureTitle'),
      subtitle: t('travel.hubDepartureSub'),
      status: t(visits.departure ? 'travel.departureDone' : 'travel.departureTodo'),
      state: stateOf(visits.departure, visits.abroad),
      page: '/subPkgTravel/travel-departure/travel-departure',
    },
  ]
}
