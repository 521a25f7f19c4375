/** What each kind of service says about itself. The fitness class has a content of its own: sports-class.ts. */
import { firstText, toList, toRecord, toText } from '@/base/fields'
import type { MessagePair } from '@/locale/family'
import type { AppLocale } from '@/locale/lookup'
import { pickByLocale } from '../text/bilingual'
import { normalizeSwimContent, type SwimContent } from './sports-class'
import { SPORTS_CLASS, type HubSub } from './hub-tables'

/** A stop of a trip. */
export interface HubItineraryEntry {
  time: string
  title: string
  desc: string
}

/**
 * One entry drives several things: the blank content of a new item, the rows and chips shown, the
 * names a moderator reads, and the fields of HubContent.
 */
interface Kind {
  /** Heads the facts on the page. */
  title: MessagePair
  /** Fields of the content and what the page calls them, in its order. */
  facts: Readonly<Record<string, MessagePair>>
  /**
   * Gives a new item its empty lists. The page doesn't ask for it: there, facilities appear
   * wherever they are stored, and the other three depend on the kind being TRIP.
   */
  lists: readonly ('facilities' | 'itinerary' | 'includes' | 'excludes')[]
  /** The facts that a card shows. */
  chips: readonly string[]
}

/**
 * Half-day and weekend trips share this very object. The page compares with it by identity to
 * decide on the trip sections, so a copy under another key would lose them.
 */
const TRIP = {
  title: ['行程概要', 'At a glance'],
  facts: {
    duration: ['行程时长', 'Duration'],
    departureTime: ['出发时间', 'Departure'],
    meetingPoint: ['集合地点', 'Meeting point'],
    groupSize: ['成团人数', 'Group size'],
    difficulty: ['难度', 'Difficulty'],
  },
  lists: ['itinerary', 'includes', 'excludes'],
  chips: ['duration', 'departureTime'],
} as const satisfies Kind

/**
 * The type demands an entry for each kind but the fitness class, so a new key in HubSub fails to
 * compile until it is described here. The literal types kept by "as const" are what HubContent
 * takes its field names from.
 */
const KINDS = {
  'intl-school': {
    title: ['学校信息', 'The school'],
    facts: {
      curriculum: ['课程体系', 'Curriculum'],
      grades: ['招生学段', 'Grades'],
      schoolType: ['学校类型', 'Type'],
      founded: ['创办年份', 'Founded'],
      tuitionNote: ['学费说明', 'Tuition'],
      admission: ['入学要求', 'Admission'],
    },
    lists: ['facilities'],
    chips: ['curriculum', 'grades'],
  },
  'share-room': {
    title: ['房源信息', 'The room'],
    facts: {
      roomType: ['房型', 'Room type'],
      beds: ['床位', 'Beds'],
      gender: ['性别要求', 'Gender'],
      availableFrom: ['可入住', 'Available'],
      deposit: ['押金', 'Deposit'],
      houseRules: ['入住规则', 'House rules'],
      nearby: ['周边', 'Nearby'],
    },
    lists: ['facilities'],
    chips: ['beds', 'gender', 'availableFrom'],
  },
  'whole-rent': {
    title: ['房屋信息', 'The home'],
    facts: {
      layout: ['户型', 'Layout'],
      bedrooms: ['卧室', 'Bedrooms'],
      bathrooms: ['卫生间', 'Bathrooms'],
      area: ['面积', 'Area'],
      floor: ['楼层', 'Floor'],
      furnished: ['家具', 'Furniture'],
      deposit: ['押金', 'Deposit'],
      leaseTerm: ['租期', 'Lease'],
    },
    lists: ['facilities'],
    chips: ['layout', 'area'],
  },
  fitness: {
    title: ['课程信息', 'The course'],
    facts: {
      level: ['适合级别', 'Level'],
      coach: ['教练', 'Coach'],
      coachTitle: ['教练资质', 'Qualifications'],
      schedule: ['上课时间', 'Class time'],
      venue: ['上课地点', 'Venue'],
      sessionDuration: ['课时', 'Session length'],
      suitableFor: ['适合人群', 'Suitable for'],
      packageNote: ['课程包', 'Packages'],
    },
    lists: [],
    chips: ['level', 'coach', 'venue'],
  },
  halfday: TRIP,
  weekend: TRIP,
  'fresh-group-buy': {
    title: ['团购信息', 'The deal'],
    facts: {
      variety: ['品种', 'Variety'],
      dealNote: ['团购说明', 'Terms'],
      deliveryArea: ['配送区域', 'Delivery area'],
      pickupTime: ['采摘/发货', 'Harvest / dispatch'],
      stockNote: ['库存说明', 'Stock'],
    },
    lists: [],
    chips: ['variety', 'deliveryArea'],
  },
  'local-service': {
    title: ['服务信息', 'The service'],
    facts: {
      serviceType: ['服务类型', 'Type'],
      serviceArea: ['服务区域', 'Service area'],
      businessHours: ['营业时间', 'Hours'],
      responseTime: ['响应时效', 'Response time'],
    },
    lists: [],
    chips: ['serviceType', 'serviceArea'],
  },
} as const satisfies Record<Exclude<HubSub, typeof SPORTS_CLASS>, Kind>

/**
 * Distributes over the union. A plain keyof would leave just the keys that the kinds have in
 * common, and fields such as beds would be lost.
 */
type KeysOfEach<T> = T extends T ? keyof T : never

/** Every kind has the first six; the others are there where the kind has them. */
export interface HubContent extends Partial<Record<KeysOfEach<(typeof KINDS)[keyof typeof KINDS]['facts']>, string>> {
  intro: string
  address: string
  phone: string
  whatsapp: string
  features: string[]
  highlights: string[]
  facilities?: string[]
  itinerary?: HubItineraryEntry[]
  /** What the price covers, and what it doesn't. */
  includes?: string[]
  excludes?: string[]
}

/** A record has the fields of its own kind, and perhaps not all of them. */
export type HubItemContent = Partial<HubContent & SwimContent>

/**
 * hasContent goes by which of rows, text or items a section carries, so a section of another shape
 * needs a branch there.
 */
export type HubDetailSection =
  | { type: 'kv'; title: string; rows: { k: string; v: string }[] }
  | { type: 'intro' | 'contact'; title: string; text: string }
  | { type: 'list' | 'tags'; title: string; items: string[]; isExcluded?: true }
  | { type: 'timeline'; title: string; items: HubItineraryEntry[] }

/**
 * Stands in for a kind without an entry, the fitness class among them: no facts and no chips,
 * while common sections such as the introduction still work for an unknown kind.
 */
const NO_KIND: Kind = { title: ['', ''], facts: {}, lists: [], chips: [] }

function kindOf(sub: string): Kind {
  // Looks at own keys because the kind may be any text: 'constructor' would otherwise find what
  // objects inherit, which has no facts or chips.
  return Object.hasOwn(KINDS, sub) ? KINDS[sub as keyof typeof KINDS] : NO_KIND
}

/** What the page calls the fields that only this kind has. */
export const hubFactNames = (sub: string): Readonly<Record<string, MessagePair>> => kindOf(sub).facts

/** What a new item of this kind begins with. */
export function defaultHubContent(sub: string): HubContent | SwimContent {
  // Has to come before kindOf, which would answer with NO_KIND here.
  if (sub === SPORTS_CLASS) return normalizeSwimContent(null)
  const { facts, lists } = kindOf(sub)
  // A 'share-room' gets the six common fields, its seven facts as '' and facilities as []. The
  // arrays are made anew in each call, so two items don't share one.
  return {
    intro: '',
    address: '',
    phone: '',
    whatsapp: '',
    features: [],
    highlights: [],
    ...Object.fromEntries(Object.keys(facts).map(field => [field, ''])),
    ...Object.fromEntries(lists.map(field => [field, []])),
  }
}

/** Staff type lists as text. */
export function splitHubListText(text: unknown): string[] {
  // Splits at line breaks and at Western or Chinese commas and semicolons, but not at spaces or 、.
  // A trailing separator, or the gap within \r\n, leaves an empty piece, which the filter drops.
  return toText(text)
    .split(/[\n\r,;，；]/)
    .map(toText)
    .filter(Boolean)
}

export function buildHubChips(sub: string, content: HubItemContent): string[] {
  const stored = toRecord(content)
  const bedrooms = toText(stored.bedrooms)
  // Without a layout the bedrooms stand in for it: 3 gives 3卧. Without either, the result is ''
  // and the filter below removes the chip.
  const layout = toText(stored.layout) || (bedrooms && `${bedrooms}卧`)
  return kindOf(sub)
    .chips.map(field => (field === 'layout' ? layout : toText(stored[field])))
    .filter(Boolean)
}

/** The page of an item, from top to bottom; that of a fitness class has no sections. */
export function buildHubDetailSections(
  sub: string,
  item: { content: HubItemContent },
  locale: AppLocale,
): HubDetailSection[] {
  if (sub === SPORTS_CLASS) return []
  const content = toRecord(item.content)
  const kind = kindOf(sub)
  const { title, facts } = kind
  const say = ([zh, en]: MessagePair) => pickByLocale(zh, en, locale)
  // Captions follow the locale, values are shown as stored. Facts without a value are still in
  // here and are dropped where the section is built.
  const rows = Object.entries(facts).map(([field, caption]) => ({ k: say(caption), v: toText(content[field]) }))
  // Blank entries go here, so a list of nothing but spaces counts as empty in hasContent.
  const texts = (field: string) => toList(content[field]).map(toText).filter(Boolean)
  // Built for other kinds too, but used for trips alone: an itinerary stored in a shared room
  // stays off its page.
  const tripSections: HubDetailSection[] = [
    { type: 'timeline', title: say(['行程安排', 'Itinerary']), items: readItinerary(content.itinerary) },
    { type: 'list', title: say(['费用包含', 'Included']), items: texts('includes') },
    { type: 'list', title: say(['费用不含', 'Not included']), items: texts('excludes'), isExcluded: true },
  ]
  // The order here is the order on the page. Sections may be empty at this point.
  const sections: HubDetailSection[] = [
    { type: 'kv', title: say(title), rows: rows.filter(({ v }) => v) },
    { type: 'intro', title: say(['介绍', 'About']), text: toText(content.intro) },
    { type: 'list', title: say(['亮点', 'Highlights']), items: texts('highlights') },
    { type: 'list', title: say(['特色', 'Features']), items: texts('features') },
    { type: 'tags', title: say(['设施配套', 'Facilities']), items: texts('facilities') },
    ...(kind === TRIP ? tripSections : []),
    { type: 'contact', title: say(['地址', 'Address']), text: toText(content.address) },
  ]
  return sections.filter(hasContent)
}

function hasContent(section: HubDetailSection): boolean {
  if ('rows' in section) return section.rows.length > 0
  // Text and items are measured alike, as strings and arrays both have a length.
  return ('text' in section ? section.text : section.items).length > 0
}

/**
 * { time: '09:00', text: '出发' } becomes a stop titled 出发 with an empty desc, since text is read
 * where title is missing. A stop with none of the three is dropped.
 */
function readItinerary(itinerary: unknown): HubItineraryEntry[] {
  return toList(itinerary)
    .map(entry => ({
      time: firstText(entry, 'time'),
      title: firstText(entry, 'title', 'text'),
      desc: firstText(entry, 'desc'),
    }))
    .filter(({ time, title, desc }) => time || title || desc)
}
