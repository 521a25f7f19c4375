/** The twelve categories of questions, and where a question belongs by whatever it carries. */
import type { CefrQuestion } from './questions'

export interface BankSubCategory {
  readonly id: string
  readonly name: string
  readonly isDefault: boolean
}

export interface BankCategory extends BankSubCategory {
  readonly subs: readonly BankSubCategory[]
}

export interface CategoryTag {
  readonly label: string
  readonly count: number
}

type Categories = readonly BankCategory[]
type Placed = Partial<Pick<CefrQuestion, 'category' | 'categoryId' | 'subCategory' | 'subCategoryId'>>

/** Ids follow from the order, and stored questions carry them: add only at the end. */
export const DEFAULT_CATEGORY_TABLE: Readonly<Record<string, readonly string[]>> = {
  人物相关: ['家庭成员', '校园人物', '通用职业', '职场角色'],
  外形与感受: ['身体部位', '色彩', '情绪', '外形'],
  自然生物: ['动物', '植物'],
  饮食吃喝: ['水果', '蔬菜', '食物', '饮品', '调味品'],
  数字与度量: ['基础数字', '计量单位', '时间表达'],
  居家穿戴: ['家居餐具', '服饰穿戴'],
  交通出行: ['交通工具', '方位', '地标地点', '行走动作', '问路交际'],
  自然环境: ['景物', '天气季节'],
  校园玩乐: ['文具', '玩具', '校园用语'],
  场所空间: ['生活场所', '公共场地', '办公场所'],
  生活服务: ['购物', '基础服务', '通讯'],
  综合应用: ['通用动作', '礼仪', '职场基础', '科技常识'],
}

/** Older names that questions still carry. */
export const MAIN_CATEGORY_ALIASES: ReadonlyMap<string, string> = new Map([
  ['外形感受', '外形与感受'],
  ['数字度量', '数字与度量'],
])
/**
 * The right-hand name must be one that the categories use, since subNamed compares it with their
 * own names.
 */
export const SUB_CATEGORY_ALIASES: ReadonlyMap<string, string> = new Map([
  ['五官肢体', '身体部位'],
  ['时段', '时间表达'],
])

/**
 * Ids count from 1 by place in the table: 动物, the first entry of the third category, gets
 * "sub-default-3-1".
 */
export function defaultBankCategories(): BankCategory[] {
  return Object.entries(DEFAULT_CATEGORY_TABLE).map(([name, subs], main) => ({
    id: `cat-default-${main + 1}`,
    name,
    isDefault: true,
    subs: subs.map((name, sub) => ({ id: `sub-default-${main + 1}-${sub + 1}`, name, isDefault: true })),
  }))
}

/**
 * Sorts by the number in the id, as text order would put "cat-default-10" before "cat-default-2".
 * An id of another form counts as 0 and comes first. The filter makes a new array, so the caller's
 * own order stays as it was.
 */
export function pickDefaultBankCategories(categories: Categories = []): BankCategory[] {
  const numberOf = (category: BankCategory) => Number(/^cat-default-(\d+)$/.exec(category.id)?.[1] ?? 0)
  return categories.filter(category => category.isDefault).sort((a, b) => numberOf(a) - numberOf(b))
}

export function findBankCategoryById(categories: Categories, id: string | undefined): BankCategory | undefined {
  return categories.find(category => category.id === id)
}

/**
 * Gives the sub-category together with its parent, or an empty object that callers can destructure
 * without a check.
 */
export function findBankSubCategoryById(
  categories: Categories,
  subId = '',
): { category?: BankCategory; sub?: BankSubCategory } {
  const id = subId.trim()
  for (const category of id ? categories : []) {
    const sub = category.subs.find(each => each.id === id)
    if (sub) return { category, sub }
  }
  return {}
}

/**
 * A blank part drops out along with its separator, so "饮食吃喝" and "" give just "饮食吃喝".
 */
export function joinCategoryLabel(main: string, sub: string): string {
  return [main.trim(), sub.trim()].filter(Boolean).join(' · ')
}

/**
 * The "、" is required, so a name that merely begins with a numeral keeps it.
 */
const NUMERAL_PREFIX = /^([零一二三四五六七八九十百]+)、/

export function stripCategoryNumeralPrefix(text: string): string {
  return text.replace(NUMERAL_PREFIX, '').trim()
}

/**
 * "三、饮食吃喝|水果" gives 饮食吃喝 and 水果. Further parts stay in `sub`, joined by " · ". With fewer than two
 * filled parts the whole text is `main`.
 */
export function splitCategoryText(text: string): { main: string; sub: string } {
  const whole = stripCategoryNumeralPrefix(text)
  const [main = '', ...rest] = whole
    .split(/[·|｜/]/)
    .map(part => part.trim())
    .filter(Boolean)
  return rest.length ? { main, sub: rest.join(' · ') } : { main: whole, sub: '' }
}

export function normalizeSubCategoryName(name = ''): string {
  return SUB_CATEGORY_ALIASES.get(name.trim()) ?? name.trim()
}

/**
 * A blank name matches nothing, not even a sub-category whose own name is blank.
 */
function subNamed(category: BankCategory, name: string | undefined): BankSubCategory | undefined {
  const wanted = normalizeSubCategoryName(name)
  return wanted ? category.subs.find(sub => sub.name === wanted) : undefined
}

function categoryByText(categories: Categories, text: string): BankCategory | undefined {
  const { main, sub } = splitCategoryText(text)
  const mainName = MAIN_CATEGORY_ALIASES.get(main) ?? main
  // Also accepts the full text as the name, or the name with 类 added. The check for "" keeps a
  // nameless category from matching a question without text.
  const isNamed = (name: string) => name !== '' && (name === mainName || name === text || `${name}类` === text)
  // Sub-category names are tried only after no main name fits in any category; the first category
  // that has the name wins.
  return categories.find(each => isNamed(each.name.trim())) ?? categories.find(each => subNamed(each, sub))
}

/** Ids win over names. "" when nothing places the question. */
export function resolveQuestionCategoryId(question: Placed, categories: Categories): string {
  const category =
    findBankCategoryById(categories, question.categoryId?.trim()) ??
    findBankSubCategoryById(categories, question.subCategoryId).category ??
    categoryByText(categories, question.category?.trim() ?? '')
  return category?.id ?? ''
}

/**
 * A known sub-category id settles it at once. Otherwise the category is resolved first and names
 * are looked up inside it alone, so an unknown id such as "sub-default-8-3" can still end at
 * "sub-default-8-1" through the name 景物.
 */
export function resolveQuestionSubCategoryId(question: Placed, categories: Categories): string {
  const { sub } = findBankSubCategoryById(categories, question.subCategoryId)
  if (sub) return sub.id
  const category = findBankCategoryById(categories, resolveQuestionCategoryId(question, categories))
  if (!category) return ''
  const nameInText = splitCategoryText(question.category?.trim() ?? '').sub
  return (subNamed(category, question.subCategory) ?? subNamed(category, nameInText))?.id ?? ''
}

/**
 * A character's position is its value, so the order matters.
 */
const DIGITS = '零一二三四五六七八九'

/** NaN for what is no number, as two digits in a row. */
function readNumeral(numeral: string): number {
  // `whenEmpty` is the value of a missing digit: 1 before 十, so that "十二" is 12, and 0 after it,
  // so that "二十" is 20.
  const digit = (text: string, whenEmpty: number) => {
    if (!text) return whenEmpty
    // The length check is needed because `includes` would also find a run such as "一二".
    return text.length === 1 && DIGITS.includes(text) ? DIGITS.indexOf(text) : NaN
  }
  // Splits at 百 and reads the remainder by the same rules: "一百二十" is 100 * 1 + 20. A NaN from
  // either part makes the whole NaN.
  const hundred = numeral.indexOf('百')
  if (hundred >= 0) return 100 * digit(numeral.slice(0, hundred), 0) + readNumeral(numeral.slice(hundred + 1))
  const ten = numeral.indexOf('十')
  return ten >= 0 ? 10 * digit(numeral.slice(0, ten), 1) + digit(numeral.slice(ten + 1), 0) : digit(numeral, 0)
}

/** By their leading Chinese numeral, as in "十二、"; those without one come last. */
export function sortCategoryTags(tags: readonly CategoryTag[] = []): CategoryTag[] {
  const rankOf = ({ label }: CategoryTag) => {
    const numeral = NUMERAL_PREFIX.exec(label)?.[1]
    const rank = numeral ? readNumeral(numeral) : NaN
    // A NaN rank would make the difference below NaN, which is falsy, and labels would then be
    // compared by text even against numbered ones.
    return Number.isNaN(rank) ? Number.MAX_SAFE_INTEGER : rank
  }
  // Sorts a copy, as the tags belong to the caller. Equal ranks are ordered by label.
  return [...tags].sort((a, b) => rankOf(a) - rankOf(b) || a.label.localeCompare(b.label, 'zh'))
}
