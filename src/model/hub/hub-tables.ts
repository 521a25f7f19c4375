/**
 * What the app lists besides language schools: five sections with nine kinds of service. Servers, links and stored
 * records carry the keys.
 */
import type { MessagePair } from '@/locale/family'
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

const SAFETY_POINTS: Readonly<Record<Exclude<HubSub, 'intl-school'>, readonly MessagePair[]>> = {
  'share-room': [
    ['核验对方身份，留存相关信息', 'Check who you share with, and keep a copy of their details'],
    ['锁好门窗，妥善保管贵重物品', 'Lock doors and windows, and keep valuables safe'],
    ['费用分摊清晰，不转借账户', 'Agree on who pays what, and never lend an account'],
    ['记好应急电话，遇情况及时求助', 'Keep emergency numbers at hand, and call for help early'],
  ],
  'whole-rent': [
    ['核验房源资质，确认房东身份', 'Check the listing and who the landlord is'],
    ['锁好门窗，贵重物品妥善保管', 'Lock doors and windows, and keep valuables safe'],
    ['签约留存凭证，明确权责条款', 'Keep the signed lease, and know what each side owes'],
    ['记好应急电话，遇问题及时求助', 'Keep emergency numbers at hand, and ask for help early'],
  ],
  [SPORTS_CLASS]: [
    ['课前充分热身，动作循序渐进', 'Warm up well, and build up step by step'],
    ['听从专业指导，不盲目超负荷', 'Follow the coach, and don’t push past your limits'],
    ['不适立即停止，及时告知教练', 'Stop at once when something hurts, and tell the coach'],
    ['课后拉伸放松，做好防护措施', 'Stretch afterwards, and wear protective gear'],
  ],
  [COACH]: [
    ['提前告知病史与身体限制', 'Tell the coach about illnesses and injuries beforehand'],
    ['动作标准优先，不盲目追求强度', 'Good form comes before intensity'],
    ['全程听从指令，不擅自加难度', 'Follow the instructions, and don’t make it harder on your own'],
    ['出现不适马上停，及时沟通', 'Stop when something feels wrong, and say so'],
  ],
  halfday: [
    ['提前规划路线，告知亲友行程', 'Plan the route, and tell family or friends where you go'],
    ['随身带好证件，保管贵重财物', 'Carry your papers, and look after valuables'],
    ['不去偏僻区域，不轻易信陌生人', 'Stay out of remote places, and be careful with strangers'],
    ['记好应急电话，遇情况及时求助', 'Keep emergency numbers at hand, and call for help early'],
  ],
  weekend: [
    ['跟紧团队集合点，不擅自离队', 'Know the meeting point, and stay with the group'],
    ['听从导游指引，遵守安全规范', 'Follow the guide and the safety rules'],
    ['保管随身物品，记好返程时间', 'Look after your things, and remember when the bus leaves'],
    ['身体不适及时说，不勉强坚持', 'Say so when you feel unwell, and don’t carry on regardless'],
  ],
  'fresh-group-buy': [
    ['核验商品资质，确认新鲜度', 'Check where the food comes from and how fresh it is'],
    ['收货当面查验，坏品及时退换', 'Look through it on delivery, and return what is spoiled'],
    ['支付走正规渠道，保留凭证', 'Pay through official channels, and keep the receipt'],
    ['按需下单，避免食材变质浪费', 'Order what you need, so that nothing goes to waste'],
  ],
  'local-service': [
    ['选正规商家，核验服务资质', 'Choose a registered business, and check its licence'],
    ['提前约定价格与服务范围', 'Agree on the price and the work beforehand'],
    ['交易留痕，拒绝私下大额转账', 'Keep a record, and make no large private transfers'],
    ['遇纠纷及时沟通，保留证据', 'Talk early when something goes wrong, and keep the proof'],
  ],
}

interface HubSafetyTip {
  icon: string
  title: string
  badge: string
  points: readonly string[]
  titleEn: string
  badgeEn: string
  pointsEn: readonly string[]
}

/** Advice for families, in place of a list that is empty. */
export const HUB_SAFETY_TIPS: Readonly<Record<string, HubSafetyTip | undefined>> = Object.fromEntries(
  Object.entries(SAFETY_POINTS).map(([key, points]) => {
    const { icon, label } = getHubSubMeta(key)
    const tip: HubSafetyTip = {
      icon,
      title: `${label} · 安全提示`,
      titleEn: 'Safety tips',
      badge: '信息导览',
      badgeEn: 'Good to know',
      points: points.map(([zh]) => zh),
      pointsEn: points.map(([, en]) => en),
    }
    return [key, tip]
  }),
)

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
