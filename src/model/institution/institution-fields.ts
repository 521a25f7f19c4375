/** The fields of an institution's content that a review compares, with the words in which reviewers read them. */
import { firstPresent, isRecord, toList, toRecord, toText, type LooseRecord } from '@/base/fields'
import { normalizeMediaValue, type MediaValue } from '@/base/media-ref'
import type { MessagePair } from '@/locale/family'
import { localText } from '@/locale/lookup'
import { formatBusinessHoursText, normalizeBusinessHours, normalizeDateKeyList } from '../calendar/business-hours'
import { normalizeEnrollmentCalendar } from '../calendar/special-dates'
import { withOwnPrices } from '../classes/own-prices'
import { readClassFields } from '../classes/read-classes'
import { resolveShowcaseClassKeys } from '../classes/showcase-classes'
import { materialChanges } from '../faculty/material-changes'
import { hasTeachingMaterialEntries, readTeachingMaterial } from '../faculty/materials'
import { readTeacher, resolveTeacherIntroAudio } from '../faculty/teachers'
import {
  ALBUM_TAG,
  hasActiveGalleryVideo,
  normalizeGalleryTagVideos,
  normalizeGalleryVideo,
  pickGalleryVideoPoster,
  resolveGalleryTagVideos,
  resolveGalleryVideoPlayRef,
  type GalleryVideo,
} from '../gallery/gallery-video'
import { normalizeTuitionDiscount } from '../tuition/discounts'
import { readFeesCurrency, readTuitionFields, splitTuitionTableByKind } from '../tuition/read-tuition'
import { formatFeeWithCurrency } from '../tuition/tuition-fees'
import { normalizeContentRating } from './home/card-readers'
import type { InstitutionRecord } from './institution'
import { classChanges, comparedClassesOf, teacherChanges, writeDiscount, writeVisibility } from './item-changes'
import { bilingualOptionKey } from './options'

/**
 * The keys of this list make up the type `InstitutionChangeModule`, so a new group is added here
 * and nowhere else before rows of the table can name it.
 */
export const INSTITUTION_CHANGE_MODULES = [
  named('home', ['首页展示', 'Home page']),
  named('faculty', ['师资教材', 'Teachers and materials']),
  named('classes', ['开班课表', 'Classes and timetables']),
  named('gallery', ['图库媒体', 'Pictures and videos']),
  named('detail', ['详情文案', 'Texts of its page']),
  named('other', ['其它', 'Other']),
]

/**
 * `Key` keeps the literal type of the key, such as 'home' instead of string. The union of modules
 * is derived from it and would otherwise widen to any string.
 */
function named<Key extends string>(key: Key, name: MessagePair) {
  return {
    key,
    // A getter, because the lists are built once when the module loads. A plain property would
    // keep the words of the language that was set at that moment.
    get label() {
      return localText(name)
    },
  }
}

export type InstitutionChangeModule = (typeof INSTITUTION_CHANGE_MODULES)[number]['key']

/** A picture, voice or video of a field, to look at beside the other version. */
export interface DiffThumb {
  type: 'image' | 'audio' | 'video'
  /** What is shown; of a video its still picture. */
  ref: MediaValue
  /** What a video plays. */
  playRef?: MediaValue
}

/**
 * `format` gets the whole content beside the value, since some rows describe more than their own
 * key: class size, hours and showcase classes read neighbouring fields too. `compare` gets the
 * content alone.
 */
export interface InstitutionDiffField {
  key: keyof InstitutionRecord
  label: string
  module: InstitutionChangeModule
  kind: 'text' | 'list' | 'media' | 'struct'
  /** The value in words; as it is without this. */
  format?: (value: unknown, content: LooseRecord) => string
  /** Of a text that leaves something out, so that two different versions may read the same. Lists and media always do. */
  isSummary?: true
  /** What tells two contents apart; the value without this. */
  compare?: (content: LooseRecord) => unknown
  /** For a list whose items are compared one by one. */
  items?: {
    /**
     * Needed where the value is a record and not a list, as with `enrollmentConfig`.
     */
    of?: (value: unknown) => readonly unknown[]
    /** Fields that identify an item; one without them goes by its name, one without a name by its place. */
    ids: readonly string[]
    names: readonly string[]
    unnamed: MessagePair
    /** What differs between two versions of an item, in words. */
    changes: (before: unknown, after: unknown) => string[]
  }
  thumbs?: (value: unknown) => DiffThumb[]
}

/** In the order in which changes are listed. */
export const INSTITUTION_FIELD_DIFF_TABLE: readonly InstitutionDiffField[] = [
  field('home', 'text', 'nameZh', ['中文名称', 'Chinese name']),
  field('home', 'text', 'name', ['英文名称', 'English name']),
  field('home', 'text', 'homeRecommended', ['首页推荐', 'Recommended on the home page'], {
    // Only a true boolean reads as on, the same test by which the ranking gives its boost.
    format: value => localText(value === true ? ['开启', 'On'] : ['关闭', 'Off']),
  }),
  field('home', 'text', 'rating', ['机构评分', 'Rating'], {
    // One decimal is kept, so 5 reads "5.0". A missing rating reads "4.8", but null reads "0.0".
    format: value => normalizeContentRating(value).toFixed(1),
  }),
  field('home', 'text', 'reviewCount', ['评论数', 'Number of reviews']),
  field('home', 'text', 'region', ['地区', 'Region']),
  field('home', 'text', 'address', ['地址', 'Address']),
  field('home', 'text', 'operatingYears', ['办学年限', 'Operating since']),
  field('home', 'text', 'homeSlogan', ['首页标语（中）', 'Slogan (Chinese)']),
  field('home', 'text', 'homeSloganEn', ['首页标语（英）', 'Slogan (English)']),
  field('home', 'list', 'homeSloganTags', ['首页标签', 'Slogan tags'], { format: joinNames }),
  field('home', 'media', 'homeImages', ['首页封面', 'Covers'], { format: countPictures, thumbs: pictureThumbs(4) }),
  field('home', 'text', 'classMinCount', ['最少开班人数', 'Class size'], {
    format: writeClassSize,
    compare: readClassSize,
  }),
  field('home', 'text', 'tuition', ['首页学费展示', 'Tuition on its card'], { format: toText }),
  field('home', 'text', 'tuitionCurrency', ['学费币种', 'Currency of tuition']),
  field('home', 'text', 'tuitionPriceDisplayMode', ['学费展示周数模式', 'Periods listed']),
  field('home', 'struct', 'tuitionTable', ['学费周价表', 'Tuition table'], {
    format: writePrices,
    // Compared by weeks, months and mixed periods, whereas the text lists the periods as they are
    // stored.
    compare: ({ tuitionTable }) => splitTuitionTableByKind(tuitionTable),
  }),
  field('home', 'list', 'homeShowcaseClassKeys', ['首页展示班级', 'Classes on its card'], {
    // The stored keys say nothing to a reader, so both the text and the comparison go by names.
    // Other keys that lead to the same names are no change, while a new name for a shown class is
    // one.
    format: (_keys, content) => joinNames(showcaseNames(content)),
    compare: showcaseNames,
  }),
  field('home', 'text', 'businessHours', ['营业时间', 'Opening hours'], {
    format: writeHours,
    isSummary: true,
    // The closed dates stand beside the text because written hours take precedence over the
    // schedule: with "09:00-18:00" in both versions, a newly closed day would otherwise go
    // unnoticed.
    compare: content => [
      writeHours(content.businessHours, content),
      normalizeDateKeyList(toRecord(content.businessHoursSchedule).closedDates),
    ],
  }),
  field('home', 'list', 'certTags', ['认证标签', 'Certificates'], { format: joinNames }),
  field('faculty', 'text', 'showTeachers', ['师资展示', 'Teachers shown'], { format: writeVisibility }),
  field('faculty', 'list', 'teachers', ['师资团队', 'Teachers'], {
    format: value => writeCount(toList(value).length, '位老师', 'teacher'),
    items: {
      ids: ['id', 'key'],
      names: ['name', 'nameZh', 'nameEn'],
      unnamed: ['未命名老师', 'Unnamed teacher'],
      changes: teacherChanges,
    },
    thumbs: teacherThumbs,
  }),
  field('faculty', 'text', 'showTeachingMaterials', ['教学教材展示', 'Materials shown'], {
    format: writeVisibility,
    // True only if materials exist and are hidden. Without any entries the switch changes nothing
    // that could be seen, so turning it is no difference.
    compare: content => content.showTeachingMaterials === false && hasMaterials(content),
  }),
  field('faculty', 'list', 'teachingMaterials', ['教材列表', 'Materials'], {
    format: value => writeCount(toList(value).length, '项', 'item'),
    // A list without real entries counts as an empty one, so blank rows that were added or removed
    // are not reported.
    compare: content => (hasMaterials(content) ? content.teachingMaterials : []),
    items: {
      ids: ['id', 'templateId', 'key'],
      names: ['text', 'name'],
      unnamed: ['未命名教材', 'Unnamed material'],
      changes: (before, after) => materialChanges(readTeachingMaterial(before), readTeachingMaterial(after)),
    },
  }),
  field('gallery', 'media', 'images', ['校区环境图', 'Campus pictures'], {
    format: countPictures,
    thumbs: pictureThumbs(6),
  }),
  field('gallery', 'list', 'galleryLabels', ['环境图标签', 'Picture tags'], { format: joinNames }),
  field('gallery', 'media', 'galleryIntroVideo', ['简介视频', 'Album video'], {
    format: value => {
      const video = normalizeGalleryVideo(value)
      // A video that is not active reads like none at all. The status of an active one is shown as
      // stored, in both languages.
      if (!hasActiveGalleryVideo(video)) return localText(['无视频', 'No video'])
      return localText([`有视频（${video.status}）`, `Video (${video.status})`])
    },
    // Taken from the resolved map of tag videos and not from the field itself, so that this row
    // and the next one work on the same map and share it out between them.
    compare: content => resolveGalleryTagVideos(content)[ALBUM_TAG],
    thumbs: value => videoThumbs([normalizeGalleryVideo(value)]),
  }),
  field('gallery', 'media', 'galleryTagVideos', ['标签视频', 'Videos by tag'], {
    format: value => {
      const { length } = tagVideos(value)
      return length > 0 ? writeCount(length, '个标签视频', 'video') : localText(['无标签视频', 'No videos'])
    },
    // The album video belongs to the row above, so it is blanked here, or one change would be
    // listed twice. The null has to come after the spread to win over the resolved video.
    compare: content => ({ ...resolveGalleryTagVideos(content), [ALBUM_TAG]: null }),
    thumbs: value => videoThumbs(tagVideos(value).slice(0, 4)),
  }),
  field('gallery', 'media', 'introImages', ['机构介绍图', 'Introduction pictures'], {
    format: value => writeCount(picturesOf(value).length, '张', 'picture'),
    thumbs: pictureThumbs(4),
  }),
  field('gallery', 'text', 'showIntroImages', ['机构介绍图展示', 'Introduction pictures shown'], {
    format: writeVisibility,
    // A missing switch counts as shown, so a content that never set it equals one that says true.
    compare: ({ showIntroImages }) => showIntroImages !== false,
  }),
  field('classes', 'struct', 'enrollmentCalendar', ['开班日历', 'School calendar'], {
    compare: ({ enrollmentCalendar }) => {
      const { marks } = toRecord(enrollmentCalendar)
      // Without marked days this is false, so two unmarked calendars are equal whatever else they
      // hold. With marks, the marks as stored and the normalized calendar both count.
      return Object.keys(toRecord(marks)).length > 0 && [marks, normalizeEnrollmentCalendar(enrollmentCalendar)]
    },
    format: value => {
      const { length } = Object.keys(toRecord(toRecord(value).marks))
      return localText(length > 0 ? [`已标记 ${length} 天`, `${length} marked`] : ['无标记', 'No marks'])
    },
  }),
  field('classes', 'list', 'enrollmentConfig', ['班级报名配置', 'Classes'], {
    format: value => {
      // Counts the defined classes; settings stored under a key that no definition has are left
      // out.
      const { length } = classesOf(value)
      return length > 0 ? writeCount(length, '个班级', 'class', 'classes') : localText(['未配置', 'Not set up'])
    },
    // Tuition goes in along with the classes, since `withOwnPrices` works on both. Where the two
    // readers give the same field, that of the classes wins.
    compare: content => withOwnPrices({ ...readTuitionFields(content), ...readClassFields(content) }),
    items: {
      of: comparedClassesOf,
      ids: ['key'],
      names: ['name'],
      unnamed: ['未命名班级', 'Unnamed class'],
      changes: classChanges,
    },
  }),
  field('classes', 'struct', 'tuitionDiscountGlobal', ['全局学费折扣', 'Discount on all tuition'], {
    format: (discount, { tuitionDiscountTagLibrary }) => writeDiscount(discount, tuitionDiscountTagLibrary),
    compare: ({ tuitionDiscountGlobal }) => {
      const discount = normalizeTuitionDiscount(tuitionDiscountGlobal)
      // A discount that is switched off gives false, so edits to its details are no change until
      // it is enabled.
      return discount.enabled && discount
    },
  }),
  field('classes', 'text', 'extraFeesCurrency', ['附加费用币种', 'Currency of the extra fees'], {
    // The stored value is passed over in favour of the currency worked out from the whole content,
    // and the comparison uses the same function, so text and difference agree.
    format: (_currency, content) => readFeesCurrency(content),
    compare: readFeesCurrency,
  }),
  field('detail', 'text', 'intro', ['机构介绍（中）', 'Introduction (Chinese)']),
  field('detail', 'text', 'introEn', ['机构介绍（英）', 'Introduction (English)']),
  field('detail', 'text', 'courses', ['课程说明', 'Courses']),
  field('detail', 'text', 'phone', ['机构电话', 'Phone']),
  field('detail', 'text', 'registrationFee', ['报名费', 'Registration fee'], { compare: feeOf('registrationFee') }),
  field('detail', 'text', 'bookFee', ['教材费', 'Book fee'], { compare: feeOf('bookFee') }),
  field('detail', 'text', 'internationalFee', ['国际学员费', 'International student fee'], {
    compare: feeOf('internationalFee'),
  }),
  field('detail', 'text', 'tuitionIncludeExtraFees', ['班级价含注册费书本费国际学员费', 'Prices include the fees']),
]

/**
 * A function declaration, which the table above can call while the module is still loading; a
 * constant in this place would not be ready yet.
 */
function field(
  module: InstitutionChangeModule,
  kind: InstitutionDiffField['kind'],
  key: keyof InstitutionRecord,
  name: MessagePair,
  more: Omit<InstitutionDiffField, 'key' | 'label' | 'module' | 'kind'> = {},
): InstitutionDiffField {
  // Adds to the very object that `named` returns, which keeps its `label` a getter. Spreading that
  // object into a new one would read the label once and fix its language.
  return Object.assign(named(key, name), { module, kind, ...more })
}

// --- texts -----------------------------------------------------------------------------------------------------------

/** "3 位老师", "3 teachers" */
function writeCount(count: number, zh: string, en: string, many = `${en}s`): string {
  // English uses the singular for 1 alone, so 0 gives "0 teachers". Plurals that need more than an
  // "s" are handed in, as "classes" is.
  return localText([`${count} ${zh}`, `${count} ${count === 1 ? en : many}`])
}

const nothing = () => localText(['无', 'None'])

function hasMaterials({ teachingMaterials }: LooseRecord): boolean {
  // Entries are read into their normal shape first, since stored rows may be blank.
  return hasTeachingMaterialEntries(toList(teachingMaterials).map(readTeachingMaterial))
}

function joinNames(list: unknown): string {
  return (
    toList(list)
      .map(bilingualOptionKey)
      .filter(Boolean)
      .join(localText(['、', ', '])) || nothing()
  )
}

/**
 * As text, so that 6 and "6" are the same size. Both ends are returned, which lets a change of the
 * maximum alone show up in the row of `classMinCount`.
 */
function readClassSize({ classMinCount, classMaxCount }: LooseRecord): string[] {
  return [toText(classMinCount), toText(classMaxCount)]
}

function writeClassSize(_minCount: unknown, content: LooseRecord): string {
  // 6 and 10 give "6~10", a single number stands alone, and without either the result stays an
  // empty text.
  const counts = readClassSize(content).filter(Boolean).join('~')
  return counts && localText([`${counts} 人`, `${counts} students`])
}

function writePrices(table: unknown): string {
  if (!isRecord(table)) return ''
  // Periods without a price are dropped: { '1周': 'RM 469', '2周': '' } reads "1周:RM 469". If none
  // is left the table reads as empty, while a value that is no table gives no text.
  const prices = Object.entries(table).filter(([, price]) => toText(price))
  return prices.map(([period, price]) => `${period}:${toText(price)}`).join(' · ') || localText(['空', 'Empty'])
}

/** "0", "" and nothing are no fee. */
function feeOf(fee: 'registrationFee' | 'bookFee' | 'internationalFee') {
  // The fee is compared as formatted with the currency of the fees, so a change of that currency
  // can show here although the number stayed the same.
  return (content: LooseRecord) => formatFeeWithCurrency(toText(content[fee]), readFeesCurrency(content))
}

/** Of the classes that the home card shows: without a choice, the first two. */
function showcaseNames({ homeShowcaseClassKeys, enrollmentConfig }: LooseRecord): string[] {
  // Only an explicit false hides a class; one without the switch is shown.
  const shown = classesOf(enrollmentConfig)
    .map(toRecord)
    .filter(each => each.showClass !== false)
  const keys = resolveShowcaseClassKeys(
    toList(homeShowcaseClassKeys).map(toText),
    shown.map(each => toText(each.key)),
  )
  // The key itself stands in for a class that has no name, so the list keeps its length.
  return keys.map(key => toText(shown.find(each => each.key === key)?.name) || key)
}

/**
 * The schedule is written in Chinese whatever language is set. This text is also what the row
 * compares, so the outcome does not depend on who is reading.
 */
function writeHours(hours: unknown, { businessHoursSchedule }: LooseRecord): string {
  return (
    toText(hours) ||
    (isRecord(businessHoursSchedule)
      ? formatBusinessHoursText(normalizeBusinessHours(businessHoursSchedule), 'zh-Hans')
      : '')
  )
}

/** Each class with all that is set for it. */
function classesOf(enrollmentConfig: unknown): readonly unknown[] {
  const { classDefs, classes } = toRecord(enrollmentConfig)
  // The definitions set the order and the names, and `classes` adds the settings stored under the
  // same key. Key and name come last, so settings with those names cannot replace them.
  return toList(classDefs).map(def => {
    const { key, label, labelEn } = toRecord(def)
    const name = [label, labelEn].map(toText).filter(Boolean).join(' / ')
    return { ...toRecord(toRecord(classes)[toText(key)]), key, name }
  })
}

// --- media -----------------------------------------------------------------------------------------------------------

/** Older contents have pictures inside of records. */
function picturesOf(list: unknown): MediaValue[] {
  // Each entry is tried as a picture first and then as a record that holds one. What yields
  // neither is dropped, so counts and thumbnails leave it out.
  return toList(list)
    .map(
      image => normalizeMediaValue(image) ?? normalizeMediaValue(firstPresent(image, 'url', 'image', 'src', 'ossKey')),
    )
    .filter(image => image !== null)
}

function countPictures(list: unknown): string {
  const { length } = picturesOf(list)
  return length > 0 ? localText([`共 ${length} 张`, `${length} in all`]) : nothing()
}

/**
 * The limit cuts the thumbnails alone; the count in words still covers all pictures.
 */
function pictureThumbs(max: number) {
  return (list: unknown): DiffThumb[] =>
    picturesOf(list)
      .slice(0, max)
      .map(ref => ({ type: 'image', ref }))
}

function teacherThumbs(teachers: unknown): DiffThumb[] {
  const thumbs: DiffThumb[] = []
  for (const teacher of toList(teachers).map(readTeacher)) {
    const { avatar } = teacher
    const audio = resolveTeacherIntroAudio(teacher)
    if (avatar) thumbs.push({ type: 'image', ref: avatar })
    if (audio) thumbs.push({ type: 'audio', ref: audio })
    // Checked after a whole teacher, so a portrait and its voice stay together. With 7 thumbs so
    // far, a teacher with both brings the list to 9, which is the most it can hold.
    if (thumbs.length >= 8) break
  }
  return thumbs
}

function tagVideos(map: unknown): GalleryVideo[] {
  return Object.values(normalizeGalleryTagVideos(map)).filter(hasActiveGalleryVideo)
}

function videoThumbs(videos: readonly (GalleryVideo | null)[]): DiffThumb[] {
  // The filter also removes null, so callers may pass on a video that could not be read.
  return videos.filter(hasActiveGalleryVideo).map(video => {
    const playRef = resolveGalleryVideoPlayRef(video)
    const poster = pickGalleryVideoPoster(video, null, { allowHomeCover: false })
    // Without a poster the video's own reference stands in, since `ref` is required. `playRef` is
    // left out entirely when there is nothing to play.
    return { type: 'video', ref: poster ?? playRef ?? '', ...(playRef && { playRef }) }
  })
}
