/**
 * What the app lists besides language schools: five sections with nine kinds of service. Servers, links and stored
 * records carry the keys.
 */
import type { MessageKey } from '@/locale/lookup'

export type HubModule = 'english' | 'stay' | 'sport' | 'travel' | 'life'

/** Its key is older than what it means today. */
export const SPORTS_CLASS = 'swim'
/** A personal coach. */
export const COACH = 'fitness'

/** How one kind of service is presented. */
export interface HubSubMeta {
  key: string
  label: string
  labelEn: string
  icon: string
  /** The style family of its cards and headers. */
  theme: 'school' | 'stay-share' | 'stay-rent' | 'sport' | 'travel' | 'life-fresh' | 'life-service' | 'default'
  /** What staff find in its list. */
  listHint: string
  pricePlaceholder: string
  /** Tags that its editor offers. */
  tagPresets: readonly string[]
}

interface KnownHubSub<Key extends string> extends HubSubMeta {
  key: Key
  /** Where it is listed. */
  module: HubModule
  /** What families call it; `label` is for staff. */
  name: MessageKey
}

/** A new kind begins here. The compiler then names the other tables that need it, and the home page has its tab. */
export const HUB_SUB_META = withKeys({
  'intl-school': {
    module: 'english',
    name: 'home.hubIntlSchool',
    label: '国际学校',
    labelEn: 'Intl schools',
    icon: '🏫',
    theme: 'school',
    listHint: '课程体系 · 学段 · 学费',
    pricePlaceholder: '如 RM 25,000/年起',
    tagPresets: ['IB', 'A-Level', 'AP', 'IGCSE', '美式', '英式'],
  },
  'share-room': {
    module: 'stay',
    name: 'home.hubShareRoom',
    label: '拼房',
    labelEn: 'Room share',
    icon: '👥',
    theme: 'stay-share',
    listHint: '床位价格 · 可入住时间',
    pricePlaceholder: '如 RM 600/床位/月',
    tagPresets: ['近地铁', '含水电', '女生房', '男生房', '可短租'],
  },
  'whole-rent': {
    module: 'stay',
    name: 'home.hubWholeRent',
    label: '整租',
    labelEn: 'Whole rent',
    icon: '🏠',
    theme: 'stay-rent',
    listHint: '户型 · 面积 · 月租',
    pricePlaceholder: '如 RM 2,800/月',
    tagPresets: ['拎包入住', '家具齐全', '停车位', '泳池公寓', '近学校'],
  },
  [SPORTS_CLASS]: {
    module: 'sport',
    name: 'home.hubSwim',
    label: '体适能',
    labelEn: 'Physical Fitness',
    icon: '🏃',
    theme: 'sport',
    listHint: '频次 · 体能球类 · 班级人数',
    pricePlaceholder: '如 RM 899/期起',
    tagPresets: ['每周4次', '体能+球类', '12人小班', '全英文', '早鸟价'],
  },
  [COACH]: {
    module: 'sport',
    name: 'home.hubFitness',
    label: '1对1私教',
    labelEn: '1-on-1 Coach',
    icon: '💪',
    theme: 'sport',
    listHint: '课程级别 · 教练 · 课时',
    pricePlaceholder: '如 RM 80/节起',
    tagPresets: ['私教', '小班', '减脂', '增肌', '体态矫正'],
  },
  halfday: {
    module: 'travel',
    name: 'home.hubHalfday',
    label: '自由行',
    labelEn: 'Self-guided',
    icon: '🌴',
    theme: 'travel',
    listHint: '时长 · 集合 · 亮点',
    pricePlaceholder: '如 RM 128/人起',
    tagPresets: ['市区观光', '美食', '亲子', '摄影', '中文导览'],
  },
  weekend: {
    module: 'travel',
    name: 'home.hubWeekend',
    label: '一日游',
    labelEn: 'Day trip',
    icon: '🏝️',
    theme: 'travel',
    listHint: '2天1夜 · 行程亮点',
    pricePlaceholder: '如 RM 399/人起',
    tagPresets: ['海岛', '雨林', '露营', '浮潜', '周末出发'],
  },
  'fresh-group-buy': {
    module: 'life',
    name: 'home.hubFreshGroup',
    label: '生鲜团购',
    labelEn: 'Fresh group buy',
    icon: '🛒',
    theme: 'life-fresh',
    listHint: '品种 · 配送区域 · 团购价',
    pricePlaceholder: '如 RM100/3~4个',
    tagPresets: ['猫山王', '限时抢购', '拼团', '当日采摘', 'KLCC配送'],
  },
  'local-service': {
    module: 'life',
    name: 'home.hubLocalService',
    label: '本地服务',
    labelEn: 'Local services',
    icon: '🛎️',
    theme: 'life-service',
    listHint: '服务类型 · 覆盖区域 · 价格',
    pricePlaceholder: '如 RM50/次起',
    tagPresets: ['家政', '维修', '跑腿', '搬家', '上门'],
  },
})

export type HubSub = keyof typeof HUB_SUB_META

function withKeys<Key extends string>(subs: Readonly<Record<Key, Omit<KnownHubSub<Key>, 'key'>>>) {
  const entries = Object.entries<Omit<KnownHubSub<Key>, 'key'>>(subs)
  return Object.fromEntries(entries.map(([key, sub]) => [key, { key, ...sub }])) as {
    readonly [K in Key]: KnownHubSub<K>
  }
}

export interface HubSection {
  key: HubModule
  label: string
  labelEn: string
  icon: string
  subs: readonly KnownHubSub<HubSub>[]
}

export const HUB_MODULE_TREE: readonly HubSection[] = [
  section('english', '英语', 'English', '📖'),
  section('stay', '住宿', 'Stay', '🏨'),
  section('sport', '运动', 'Sport', '🏃'),
  section('travel', '旅游', 'Travel', '🏖️'),
  section('life', '生活', 'Life', '🏡'),
]

function section(key: HubModule, label: string, labelEn: string, icon: string): HubSection {
  return { key, label, labelEn, icon, subs: Object.values(HUB_SUB_META).filter(({ module }) => module === key) }
}

/** What a person types who looks for something in a section. */
export const HUB_MODULE_KEYWORDS: Readonly<Record<HubModule, readonly string[]>> = {
  english: ['英语', '语言', '机构', 'english'],
  stay: ['住宿', '拼房', '整租', 'stay'],
  sport: ['运动', '健身', '私教', '活力团', 'sport'],
  travel: ['旅游', '自由行', '一日游', 'travel'],
  life: ['生活', '生鲜', '团购', '榴莲', 'durian', '本地服务', 'life'],
}

/** Where each kind is listed. A key without an entry has no list. */
export const HUB_SUB_MODULES: Readonly<Record<string, { module: HubModule; sub: HubSub } | undefined>> =
  Object.fromEntries(Object.values(HUB_SUB_META).map(({ key, module }) => [key, { module, sub: key }]))

export const HUB_ITEM_STATUS_LABELS = {
  draft: '草稿',
  pending: '待审核',
  online: '已上线',
  offline: '已下线',
  deleted: '已删除',
} as const

export type HubItemStatus = keyof typeof HUB_ITEM_STATUS_LABELS

/** A kind that this version doesn't know shows its key. */
export function getHubSubMeta(key: string): HubSubMeta {
  if (isHubSub(key)) return HUB_SUB_META[key]
  const unknown = { listHint: '', pricePlaceholder: '', tagPresets: [] }
  return { key, label: key, labelEn: key, icon: '📋', theme: 'default', ...unknown }
}

function isHubSub(key: string): key is HubSub {
  return Object.hasOwn(HUB_SUB_META, key)
}

/** The title of the editor's page. */
export function hubPublishTitle(module: string, sub: string): string {
  if (sub === SPORTS_CLASS) return '发布到首页'
  return `发布到首页-${HUB_MODULE_TREE.find(({ key }) => key === module)?.label ?? module}`
}
