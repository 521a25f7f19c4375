/** What staff ask to change in a service, named as its editor names it: what a moderator decides on. */
import { isSameValue } from '@/base/changes'
import { toList, toRecord, toText } from '@/base/fields'
import type { MessagePair } from '@/locale/family'
import type { AppLocale } from '@/locale/lookup'
import { pickByLocale } from '../text/bilingual'
import { hubFactNames } from './hub-content'
import { fieldsWithPendingChanges, readHubFields } from './hub-fields'
import type { HubItem } from './hub-items'

export interface HubChange {
  label: string
  /** Both are empty for what is no text: pictures, opening hours. */
  before: string
  after: string
}

/**
 * These pairs are recognised by identity: WITHOUT_TEXT.includes compares references, so a field
 * has to use the constant itself. An equal pair written out again would have its value read as
 * text.
 */
const COVER: MessagePair = ['封面图', 'Cover']
const PICTURES: MessagePair = ['相册', 'Pictures']
const INTRO_PICTURES: MessagePair = ['介绍图片', 'Introduction pictures']
const CERTIFICATES: MessagePair = ['证书', 'Certificates']
const HOURS: MessagePair = ['营业时间', 'Opening hours']
const OTHERS: MessagePair = ['其他内容', 'Other content']

/** Pictures may be stored as texts, too. */
const WITHOUT_TEXT = [COVER, PICTURES, INTRO_PICTURES, CERTIFICATES, HOURS, OTHERS]

/**
 * Holds fields of the item and of its content together, since hubChanges lays both out flat. A
 * field named neither here nor among the facts of its kind is shown as OTHERS.
 */
const NAMES: Readonly<Record<string, MessagePair>> = {
  title: ['标题', 'Title'],
  title_en: ['英文名称', 'English title'],
  subtitle: ['一句话卖点', 'Tagline'],
  price_text: ['价格', 'Price'],
  region: ['地区', 'Area'],
  tags: ['标签', 'Tags'],
  cover_image: COVER,
  images: PICTURES,
  sort_order: ['列表排序', 'Place in the list'],
  intro: ['简介', 'About'],
  highlights: ['亮点', 'Highlights'],
  facilities: ['设施', 'Facilities'],
  itinerary: ['行程节点', 'Itinerary'],
  includes: ['费用包含', 'Included'],
  excludes: ['费用不含', 'Not included'],
  address: ['详细地址', 'Address'],
  phone: ['联系电话', 'Phone'],
  whatsapp: ['WhatsApp', 'WhatsApp'],
  className: ['班级名称', 'Class'],
  classNameEn: ['英文班级名称', 'English class name'],
  classMinCount: ['最少人数', 'Smallest class'],
  classMaxCount: ['最多人数', 'Largest class'],
  ageMin: ['最小年龄', 'Youngest age'],
  ageMax: ['最大年龄', 'Oldest age'],
  courseSchedule: ['上课时间', 'Class times'],
  priceNote: ['价格说明', 'Price note'],
  venueLocation: ['上课地点', 'Venue'],
  homeImages: COVER,
  homeCoverFocus: COVER,
  galleryLabels: PICTURES,
  galleryImageFocus: PICTURES,
  introImages: INTRO_PICTURES,
  showIntroImages: INTRO_PICTURES,
  certTags: CERTIFICATES,
  certTagLibrary: CERTIFICATES,
  businessHoursSchedule: HOURS,
  enrollmentCalendar: HOURS,
}

/** The price text of a fitness class is made of them. */
const IN_PRICE_TEXT = [
  'priceCurrentRm',
  'priceRm',
  'priceOriginalRm',
  'pricePerSessions',
  'priceWeeklySessions',
  'priceTotalWeeks',
]

/** Whether the item is to go offline or come back stands in front. None for an item that is new. */
export function hubChanges(item: HubItem, locale: AppLocale): HubChange[] {
  if (!item.has_pending) return []
  const say = ([zh, en]: MessagePair) => pickByLocale(zh, en, locale)
  const names = { ...NAMES, ...hubFactNames(item.sub_category) }
  // Status and content are taken out here: a new status becomes a request of its own, and the
  // content is spread beside the other fields so that its fields are compared one by one.
  const { content: contentBefore, status: statusBefore, ...before } = readHubFields(item)
  const { content, status, ...after } = fieldsWithPendingChanges(item)

  const request: MessagePair =
    status === 'offline' ? ['申请下线', 'Asks to go offline'] : ['申请上线', 'Asks to go online']
  const found = status === statusBefore ? [] : [{ label: say(request), before: '', after: '' }]
  const [old, changed] = [toRecord({ ...before, ...contentBefore }), toRecord({ ...after, ...content })]
  // Keys of both sides, so that a field which was added or left out is met too.
  for (const name of Object.keys({ ...old, ...changed })) {
    if (isSameValue(old[name], changed[name]) || IN_PRICE_TEXT.includes(name)) continue
    const caption = names[name] ?? OTHERS
    const label = say(caption)
    // The first changed field of a caption speaks for it: if images and galleryLabels both differ,
    // there is one entry for the pictures.
    if (found.some(change => change.label === label)) continue
    const read = WITHOUT_TEXT.includes(caption) ? () => '' : textOf
    const [before, after] = [read(old[name]), read(changed[name])]
    // Equal texts mean a difference that can't be read, as with '4 ' and '4'. An empty before lets
    // the entry in; without that, changed pictures, which read as '' on both sides, would be
    // dropped.
    if (!before || before !== after) found.push({ label, before, after })
  }
  return found
}

/**
 * ['室内', '夜间'] becomes 室内、夜间. An empty list would pass the test for texts as well, hence the check
 * of its length.
 */
function textOf(value: unknown): string {
  const texts = toList(value)
  return texts.every(text => typeof text === 'string') && texts.length ? texts.join('、') : toText(value)
}
