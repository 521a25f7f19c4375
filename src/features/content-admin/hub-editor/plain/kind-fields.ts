/** The fields of each kind of service but the fitness class, in the order of its form. */
import type { MessageKey } from '@/locale/lookup'
import type { HubContent } from '@/model/hub/hub-content'
import { COACH, type HubSub, type SPORTS_CLASS } from '@/model/hub/hub-tables'
import type { ListField } from '../hub-form'

type TextField = Exclude<keyof HubContent, ListField | 'itinerary'>
type Facilities = `${'school' | 'room' | 'rental'}Facilities`

/**
 * `hubFields.${text}` is its caption, `hubFields.${text}Hint` stands in the empty box. "half" shares its line with the next
 * one; a "list" is typed one entry a line.
 */
export type FieldRow =
  | { field: TextField; text: TextField | 'rentalDeposit'; shape?: 'half' | 'multiline' }
  | { field: ListField; text: 'highlights' | 'includes' | 'excludes' | Facilities; shape: 'list' }
  | { field: 'itinerary'; text: 'itinerary'; shape: 'stops' }

export interface FieldSection {
  icon: string
  /** `hubFields.${name}Section` is its title. */
  name: 'basics' | 'intro' | 'contact' | 'trip' | 'school' | 'room' | 'rental' | 'coach' | 'deal' | 'service'
  rows: readonly FieldRow[]
}

const row = (field: TextField, shape?: 'half' | 'multiline'): FieldRow => ({ field, text: field, shape })
const list = (field: 'highlights' | 'includes' | 'excludes'): FieldRow => ({ field, text: field, shape: 'list' })
const facilities = (text: Facilities): FieldRow => ({ field: 'facilities', text, shape: 'list' })

export const BASICS_SECTION: FieldSection = { icon: '📷', name: 'basics', rows: [] }

export const INTRO_SECTION: FieldSection = {
  icon: '📝',
  name: 'intro',
  rows: [row('intro', 'multiline'), list('highlights')],
}

export const CONTACT_SECTION: FieldSection = {
  icon: '📞',
  name: 'contact',
  rows: [row('address'), row('phone'), row('whatsapp')],
}

interface KindSection extends FieldSection {
  /** An example of a title. */
  titleHint?: MessageKey
}

const TRIP: Omit<KindSection, 'icon'> = {
  name: 'trip',
  rows: [
    row('duration'),
    row('departureTime'),
    row('meetingPoint'),
    row('groupSize', 'half'),
    row('difficulty', 'half'),
    { field: 'itinerary', text: 'itinerary', shape: 'stops' },
    list('includes'),
    list('excludes'),
  ],
}

export const KIND_SECTIONS: Readonly<Record<string, KindSection | undefined>> = {
  'intl-school': {
    icon: '🏫',
    name: 'school',
    titleHint: 'hubFields.titleHintForSchool',
    rows: [
      row('curriculum'),
      row('grades'),
      row('schoolType'),
      row('founded'),
      row('tuitionNote'),
      row('admission', 'multiline'),
      facilities('schoolFacilities'),
    ],
  },
  'share-room': {
    icon: '👥',
    name: 'room',
    titleHint: 'hubFields.titleHintForRoom',
    rows: [
      row('roomType'),
      row('beds'),
      row('gender'),
      row('availableFrom'),
      row('deposit'),
      row('houseRules', 'multiline'),
      row('nearby'),
      facilities('roomFacilities'),
    ],
  },
  'whole-rent': {
    icon: '🏠',
    name: 'rental',
    titleHint: 'hubFields.titleHintForRental',
    rows: [
      row('layout'),
      row('bedrooms', 'half'),
      row('bathrooms', 'half'),
      row('area'),
      row('floor'),
      row('furnished'),
      { field: 'deposit', text: 'rentalDeposit', shape: 'half' },
      row('leaseTerm', 'half'),
      facilities('rentalFacilities'),
    ],
  },
  [COACH]: {
    icon: '💪',
    name: 'coach',
    titleHint: 'hubFields.titleHintForCoach',
    rows: [
      row('level'),
      row('sessionDuration'),
      row('coach'),
      row('coachTitle'),
      row('schedule'),
      row('venue'),
      row('suitableFor'),
      row('packageNote', 'multiline'),
    ],
  },
  halfday: { icon: '🌴', titleHint: 'hubFields.titleHintForHalfday', ...TRIP },
  weekend: { icon: '🏝️', titleHint: 'hubFields.titleHintForWeekend', ...TRIP },
  'fresh-group-buy': {
    icon: '🛒',
    name: 'deal',
    rows: [row('variety'), row('dealNote'), row('deliveryArea'), row('pickupTime'), row('stockNote', 'multiline')],
  },
  'local-service': {
    icon: '🛎️',
    name: 'service',
    rows: [row('serviceType'), row('serviceArea'), row('businessHours'), row('responseTime')],
  },
} satisfies Record<Exclude<HubSub, typeof SPORTS_CLASS>, KindSection>
