/** The list of things to pack that administrators publish and every family starts from. */
import { toList, toNumber, toRecord, toText } from '@/base/fields'

export interface PackingItem {
  id: string
  name: string
  /** A family cannot hide what is essential. */
  level: 'essential' | 'optional'
  sortOrder: number
}

export interface PackingCategory {
  id: string
  name: string
  sortOrder: number
  items: PackingItem[]
}

export interface TravelPackingPreset {
  categories: PackingCategory[]
  updatedAt: number
  /** For administrators. Rises with every change; a save names it, and is refused once it is outdated. */
  revision?: number
}

export const MAX_PACKING_NAME = 120

const ESSENTIAL_IDS = ['i_passport', 'i_visa', 'i_ticket', 'i_phone', 'i_adapter']

function builtIn(id: string, name: string, items: Record<string, string>) {
  const levelOf = (itemId: string) => (ESSENTIAL_IDS.includes(itemId) ? 'essential' : 'optional')
  return { id, name, items: Object.entries(items).map(([id, name]) => ({ id, name, level: levelOf(id) })) }
}

/** What a new server publishes, and what a phone shows that has never reached one. */
export const BUILTIN_PACKING_CATEGORIES = sortCategoriesList([
  builtIn('cat_docs', '证件文件', {
    i_passport: '护照（有效期 6 个月以上）',
    i_visa: '签证 / 入境批文（如需要）',
    i_ticket: '往返机票行程单',
    i_hotel: '酒店预订单',
    i_insurance: '旅行保险保单',
    i_mdac: 'MDAC 入境卡',
  }),
  builtIn('cat_money', '资金支付', {
    i_cash_myr: '马币现金（小额）',
    i_card: '银联 / Visa 银行卡',
    i_alipay: '支付宝 / 微信（境外可用）',
  }),
  builtIn('cat_elec', '电子设备', {
    i_phone: '手机 + 充电器',
    i_adapter: '英标转换插头（马来西亚）',
    i_powerbank: '充电宝（符合航空规定）',
    i_earphone: '耳机',
  }),
  builtIn('cat_daily', '衣物日用品', {
    i_clothes: '换洗衣物（热带轻薄款）',
    i_umbrella: '折叠伞 / 雨衣',
    i_sunscreen: '防晒霜',
    i_medicine: '常用药与个人洗漱',
  }),
  builtIn('cat_study', '研学专用', {
    i_notebook: '笔记本 / 文具',
    i_textbook: '教材或学习资料',
    i_gift: '给寄宿家庭的小礼物（可选）',
  }),
])

/** Reads categories from outside, in their order and numbered anew. Unknown fields stay, so that a save returns them. */
export function sortCategoriesList(categories: unknown): PackingCategory[] {
  return inOrder(categories).map(category => ({
    ...category,
    items: inOrder(toRecord(category).items).map(item => ({
      ...item,
      level: toRecord(item).level === 'essential' ? 'essential' : 'optional',
    })),
  }))
}

function inOrder(entries: unknown) {
  return toList(entries)
    .map(toRecord)
    .sort((a, b) => (toNumber(a.sortOrder) ?? 0) - (toNumber(b.sortOrder) ?? 0))
    .map((entry, sortOrder) => ({ ...entry, id: toText(entry.id), name: toText(entry.name), sortOrder }))
}

/** "item_m5x2k9qa_7fz" */
export function genId(prefix: 'cat' | 'item' | 'custom'): string {
  return `${prefix}_${Date.now().toString(36)}_${Math.random().toString(36).slice(2, 5).padEnd(3, '0')}`
}
