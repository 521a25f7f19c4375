/** The sections of the home page with their kinds: the language schools, and all that families need beside them. */
import { translateMessage, type MessageKey } from '@/locale/lookup'
import type { HubModule, HubSub } from '@/model/hub/hub-tables'

export type HubItemKey = 'english-inst' | HubSub

export interface HubKind {
  key: HubItemKey
  label: MessageKey
}

export interface HubSection {
  key: HubModule
  label: MessageKey
  kinds: readonly [HubKind, HubKind]
  /** What a person types who looks for it. */
  keywords: readonly string[]
}

export const HUB_SECTIONS: readonly HubSection[] = [
  {
    key: 'english',
    label: 'cart.categoryEnglish',
    kinds: [
      { key: 'english-inst', label: 'home.hubEnglishInst' },
      { key: 'intl-school', label: 'home.hubIntlSchool' },
    ],
    keywords: ['英语', '语言', '机构', 'english'],
  },
  {
    key: 'stay',
    label: 'cart.categoryStay',
    kinds: [
      { key: 'share-room', label: 'home.hubShareRoom' },
      { key: 'whole-rent', label: 'home.hubWholeRent' },
    ],
    keywords: ['住宿', '拼房', '整租', 'stay'],
  },
  {
    key: 'sport',
    label: 'cart.categorySport',
    kinds: [
      { key: 'swim', label: 'home.hubSwim' },
      { key: 'fitness', label: 'home.hubFitness' },
    ],
    keywords: ['运动', '健身', '私教', '活力团', 'sport'],
  },
  {
    key: 'travel',
    label: 'cart.categoryTravel',
    kinds: [
      { key: 'halfday', label: 'home.hubHalfday' },
      { key: 'weekend', label: 'home.hubWeekend' },
    ],
    keywords: ['旅游', '自由行', '一日游', 'travel'],
  },
  {
    key: 'life',
    label: 'cart.categoryLife',
    kinds: [
      { key: 'fresh-group-buy', label: 'home.hubFreshGroup' },
      { key: 'local-service', label: 'home.hubLocalService' },
    ],
    keywords: ['生活', '生鲜', '团购', '榴莲', '本地服务', 'life'],
  },
]

/** The section that a text names, by a part of one of its keywords or with more around it; the first one counts. */
export function findNamedSection(text: string): HubSection | undefined {
  const name = text.trim().toLowerCase()
  if (!name) return undefined
  return HUB_SECTIONS.find(({ keywords }) => keywords.some(word => word.includes(name) || name.includes(word)))
}

/** The kind whose whole label a text holds: the search field proposes them. */
export function findNamedKind(text: string): HubKind | undefined {
  const name = text.toLowerCase()
  return HUB_SECTIONS.flatMap(({ kinds }) => kinds).find(({ label }) =>
    name.includes(translateMessage(label).toLowerCase()),
  )
}

/** Whoever searches for "住宿" or "拼房" is in the right place with all shared rooms, though none of them says so. */
export function isLabelOf(key: HubItemKey, text: string): boolean {
  const isText = (label: MessageKey) => translateMessage(label).toLowerCase() === text.trim().toLowerCase()
  return HUB_SECTIONS.some(section =>
    section.kinds.some(kind => kind.key === key && (isText(kind.label) || isText(section.label))),
  )
}
