/** What each kind of service says about itself. The fitness class has a content of its own: fitness-class.ts. */
import { firstText, toList, toRecord, toText } from '@/base/fields'
import { normalizeSwimContent, type SwimContent } from './fitness-class'
import type { HubSub } from './hub-tables'

/** A stop of a trip. */
export interface HubItineraryEntry {
  time: string
  title: string
  desc: string
}

interface Kind {
  /** Heads the facts on the page. */
  title: string
  /** Fields of the content and what the page calls them, in its order. */
  facts: Readonly<Record<string, string>>
  lists: readonly ('facilities' | 'itinerary' | 'includes' | 'excludes')[]
  /** The facts that a card shows. */
  chips: readonly string[]
}

const TRIP = {
  title: '行程概要',
  facts: {
    duration: '行程时长',
    departureTime: '出发时间',
    meetingPoint: '集合地点',
    groupSize: '成团人数',
    difficulty: '难度',
  },
  lists: ['itinerary', 'includes', 'excludes'],
  chips: ['duration', 'departureTime'],
} as const satisfies Kind

const KINDS = {
  'intl-school': {
    title: '学校信息',
    facts: {
      curriculum: '课程体系',
      grades: '招生学段',
      schoolType: '学校类型',
      founded: '创办年份',
      tuitionNote: '学费说明',
      admission: '入学要求',
    },
    lists: ['facilities'],
    chips: ['curriculum', 'grades'],
  },
  'share-room': {
    title: '房源信息',
    facts: {
      roomType: '房型',
      beds: '床位',
      gender: '性别要求',
      availableFrom: '可入住',
      deposit: '押金',
      houseRules: '入住规则',
      nearby: '周边',
    },
    lists: ['facilities'],
    chips: ['beds', 'gender', 'availableFrom'],
  },
  'whole-rent': {
    title: '房屋信息',
    facts: {
      layout: '户型',
      bedrooms: '卧室',
      bathrooms: '卫生间',
      area: '面积',
      floor: '楼层',
      furnished: '家具',
      deposit: '押金',
      leaseTerm: '租期',
    },
    lists: ['facilities'],
    chips: ['layout', 'area'],
  },
  fitness: {
    title: '课程信息',
    facts: {
      level: '适合级别',
      coach: '教练',
      coachTitle: '教练资质',
      schedule: '上课时间',
      venue: '上课地点',
      sessionDuration: '课时',
      suitableFor: '适合人群',
      packageNote: '课程包',
    },
    lists: [],
    chips: ['level', 'coach', 'venue'],
  },
  halfday: TRIP,
  weekend: TRIP,
  'fresh-group-buy': {
    title: '团购信息',
    facts: {
      variety: '品种',
      dealNote: '团购说明',
      deliveryArea: '配送区域',
      pickupTime: '采摘/发货',
      stockNote: '库存说明',
    },
    lists: [],
    chips: ['variety', 'deliveryArea'],
  },
  'local-service': {
    title: '服务信息',
    facts: {
      serviceType: '服务类型',
      serviceArea: '服务区域',
      businessHours: '营业时间',
      responseTime: '响应时效',
    },
    lists: [],
    chips: ['serviceType', 'serviceArea'],
  },
} as const satisfies Record<Exclude<HubSub, 'swim'>, Kind>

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

export type HubDetailSection =
  | { type: 'kv'; title: string; rows: { k: string; v: string }[] }
  | { type: 'intro' | 'contact'; title: string; text: string }
  | { type: 'list' | 'tags'; title: string; items: string[] }
  | { type: 'timeline'; title: string; items: HubItineraryEntry[] }

const NO_KIND: Kind = { title: '', facts: {}, lists: [], chips: [] }

function kindOf(sub: string): Kind {
  return Object.hasOwn(KINDS, sub) ? KINDS[sub as keyof typeof KINDS] : NO_KIND
}

/** What a new item of this kind begins with. */
export function defaultHubContent(sub: string): HubContent | SwimContent {
  if (sub === 'swim') return normalizeSwimContent(null)
  const { facts, lists } = kindOf(sub)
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
  return toText(text)
    .split(/[\n\r,;，；]/)
    .map(toText)
    .filter(Boolean)
}

export function buildHubChips(sub: string, content: unknown): string[] {
  const stored = toRecord(content)
  const bedrooms = toText(stored.bedrooms)
  const layout = toText(stored.layout) || (bedrooms && `${bedrooms}卧`)
  return kindOf(sub)
    .chips.map(field => (field === 'layout' ? layout : toText(stored[field])))
    .filter(Boolean)
}

/** The page of an item, from top to bottom; that of a fitness class has no sections. */
export function buildHubDetailSections(sub: string, item: unknown): HubDetailSection[] {
  if (sub === 'swim') return []
  const content = toRecord(toRecord(item).content)
  const kind = kindOf(sub)
  const { title, facts } = kind
  const rows = Object.entries(facts).map(([field, k]) => ({ k, v: toText(content[field]) }))
  const texts = (field: string) => toList(content[field]).map(toText).filter(Boolean)
  const tripSections: HubDetailSection[] = [
    { type: 'timeline', title: '行程安排', items: readItinerary(content.itinerary) },
    { type: 'list', title: '费用包含', items: texts('includes') },
    { type: 'list', title: '费用不含', items: texts('excludes') },
  ]
  const sections: HubDetailSection[] = [
    { type: 'kv', title, rows: rows.filter(({ v }) => v) },
    { type: 'intro', title: '介绍', text: toText(content.intro) },
    { type: 'list', title: '亮点', items: texts('highlights') },
    { type: 'list', title: '特色', items: texts('features') },
    { type: 'tags', title: '设施配套', items: texts('facilities') },
    ...(kind === TRIP ? tripSections : []),
    { type: 'contact', title: '地址', text: toText(content.address) },
  ]
  return sections.filter(hasContent)
}

function hasContent(section: HubDetailSection): boolean {
  if ('rows' in section) return section.rows.length > 0
  return ('text' in section ? section.text : section.items).length > 0
}

function readItinerary(itinerary: unknown): HubItineraryEntry[] {
  return toList(itinerary)
    .map(entry => ({
      time: firstText(entry, 'time'),
      title: firstText(entry, 'title', 'text'),
      desc: firstText(entry, 'desc'),
    }))
    .filter(({ time, title, desc }) => time || title || desc)
}
