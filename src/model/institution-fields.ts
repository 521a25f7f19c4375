/** The fields of an institution's content that a review compares, with the words in which reviewers read them. */
import { firstPresent, isRecord, toList, toRecord, toText, type LooseRecord } from '../base/fields'
import { normalizeMediaValue, type MediaValue } from '../base/media-ref'
import { formatBusinessHoursText } from './business-hours'
import { normalizeContentRating } from './card-readers'
import {
  hasActiveGalleryVideo,
  normalizeGalleryTagVideos,
  normalizeGalleryVideo,
  pickGalleryVideoPoster,
  resolveGalleryVideoPlayRef,
} from './gallery-video'
import type { InstitutionRecord } from './institution'
import { bilingualOptionKey } from './options'
import { normalizeTeacherAvatar, resolveTeacherIntroAudio } from './teachers'

/**
 * `as const` keeps each key a literal, and InstitutionChangeModule is read from these entries, so
 * a new module needs adding only here. No row of the table below belongs to `other`.
 */
export const INSTITUTION_CHANGE_MODULES = [
  { key: 'home', label: '首页展示' },
  { key: 'faculty', label: '师资教材' },
  { key: 'classes', label: '开班课表' },
  { key: 'gallery', label: '图库媒体' },
  { key: 'detail', label: '详情文案' },
  { key: 'other', label: '其它' },
] as const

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
 * One row of the table. `format` and `compare` are given the whole content, so a row can speak for
 * more than the field it is keyed by, as `classMinCount` does for both ends of the class size.
 */
export interface InstitutionDiffField {
  key: keyof InstitutionRecord
  label: string
  module: InstitutionChangeModule
  /**
   * Does not settle which optional members a row has: `teachers` is a list with thumbs,
   * `homeSloganTags` a list without `items`.
   */
  kind: 'text' | 'list' | 'media' | 'struct'
  /** The value in words; as it is without this. */
  format?: (value: unknown, content: LooseRecord) => string
  /** What tells two contents apart; the value without this. */
  compare?: (content: LooseRecord) => unknown
  /** For a list whose items are compared one by one. */
  items?: {
    /**
     * Needed where the value is not itself the list, as with `enrollmentConfig`, whose classes
     * must first be put together by classesOf.
     */
    of?: (value: unknown) => readonly unknown[]
    /** Fields that identify an item; one without them goes by its name, one without a name by its place. */
    ids: readonly string[]
    names: readonly string[]
    unnamed: string
  }
  /**
   * Gets the value of the field alone, not the content around it.
   */
  thumbs?: (value: unknown) => DiffThumb[]
}

/** In the order in which changes are listed. */
export const INSTITUTION_FIELD_DIFF_TABLE: readonly InstitutionDiffField[] = [
  field('home', 'text', 'nameZh', '中文名称'),
  field('home', 'text', 'name', '英文名称'),
  field('home', 'text', 'homeRecommended', '首页推荐', { format: value => (value === true ? '开启' : '关闭') }),
  field('home', 'text', 'rating', '机构评分', { format: value => normalizeContentRating(value).toFixed(1) }),
  field('home', 'text', 'reviewCount', '评论数'),
  field('home', 'text', 'region', '地区'),
  field('home', 'text', 'address', '地址'),
  field('home', 'text', 'operatingYears', '办学年限'),
  field('home', 'text', 'homeSlogan', '首页标语（中）'),
  field('home', 'text', 'homeSloganEn', '首页标语（英）'),
  field('home', 'list', 'homeSloganTags', '首页标签', { format: joinNames }),
  field('home', 'media', 'homeImages', '首页封面', { format: countPictures, thumbs: pictureThumbs(4) }),
  field('home', 'text', 'classMinCount', '最少开班人数', { format: writeClassSize, compare: readClassSize }),
  field('home', 'text', 'tuition', '首页学费展示', { format: toText }),
  field('home', 'text', 'tuitionCurrency', '学费币种'),
  field('home', 'text', 'tuitionPriceDisplayMode', '学费展示周数模式'),
  field('home', 'struct', 'tuitionTable', '学费周价表', { format: writePrices }),
  field('home', 'list', 'homeShowcaseClassKeys', '首页展示班级', { format: joinNames }),
  field('home', 'text', 'businessHours', '营业时间', { format: writeHours }),
  field('home', 'list', 'certTags', '认证标签', { format: joinNames }),
  field('faculty', 'text', 'showTeachers', '师资展示', { format: writeVisibility }),
  field('faculty', 'list', 'teachers', '师资团队', {
    format: value => `${toList(value).length} 位老师`,
    items: { ids: ['id', 'key'], names: ['name', 'nameZh', 'nameEn'], unnamed: '未命名老师' },
    thumbs: teacherThumbs,
  }),
  field('faculty', 'text', 'showTeachingMaterials', '教学教材展示', { format: writeVisibility }),
  field('faculty', 'list', 'teachingMaterials', '教材列表', {
    format: value => `${toList(value).length} 项`,
    items: { ids: ['id', 'templateId', 'key'], names: ['text', 'name'], unnamed: '未命名教材' },
  }),
  field('gallery', 'media', 'images', '校区环境图', { format: countPictures, thumbs: pictureThumbs(6) }),
  field('gallery', 'list', 'galleryLabels', '环境图标签', { format: joinNames }),
  field('gallery', 'media', 'galleryIntroVideo', '简介视频', {
    // The status is part of the words, so a video that only moves from one status to another still
    // reads differently in the two versions.
    format: value => (hasActiveGalleryVideo(value) ? `有视频（${normalizeGalleryVideo(value)?.status}）` : '无视频'),
    thumbs: value => videoThumbs([value]),
  }),
  field('gallery', 'media', 'galleryTagVideos', '标签视频', {
    format: value => {
      // Counts all active videos, while the thumbs below stop at four: with seven videos the text
      // says 7 and four are shown.
      const { length } = tagVideos(value)
      return length > 0 ? `${length} 个标签视频` : '无标签视频'
    },
    thumbs: value => videoThumbs(tagVideos(value).slice(0, 4)),
  }),
  field('gallery', 'media', 'introImages', '机构介绍图', {
    // Unlike countPictures this writes "0 张" for an empty list, not "无".
    format: value => `${picturesOf(value).length} 张`,
    thumbs: pictureThumbs(4),
  }),
  field('classes', 'struct', 'enrollmentCalendar', '开班日历', {
    format: value => {
      // Counts the keys of `marks`, whatever is stored under them: `{ marks: { a: 'x', b: 'y' } }`
      // reads "已标记 2 天".
      const { length } = Object.keys(toRecord(toRecord(value).marks))
      return length > 0 ? `已标记 ${length} 天` : '无标记'
    },
  }),
  field('classes', 'list', 'enrollmentConfig', '班级报名配置', {
    format: value => (classesOf(value).length > 0 ? `${classesOf(value).length} 个班级` : '未配置'),
    items: { of: classesOf, ids: ['key'], names: ['name'], unnamed: '未命名班级' },
  }),
  field('detail', 'text', 'intro', '机构介绍（中）'),
  field('detail', 'text', 'introEn', '机构介绍（英）'),
  field('detail', 'text', 'courses', '课程说明'),
  field('detail', 'text', 'phone', '机构电话'),
  field('detail', 'text', 'registrationFee', '报名费'),
  field('detail', 'text', 'bookFee', '教材费'),
  field('detail', 'text', 'internationalFee', '国际学员费'),
  field('detail', 'text', 'tuitionIncludeExtraFees', '班级价含注册费书本费国际学员费'),
]

/**
 * Has to stay a function declaration, as do joinNames, pictureThumbs and the other helpers that
 * the table names. The table is built while the module loads, above their definitions, and a
 * `const` would not be initialised by then.
 */
function field(
  module: InstitutionChangeModule,
  kind: InstitutionDiffField['kind'],
  key: keyof InstitutionRecord,
  label: string,
  more: Omit<InstitutionDiffField, 'key' | 'label' | 'module' | 'kind'> = {},
): InstitutionDiffField {
  return { key, label, module, kind, ...more }
}

// --- texts -----------------------------------------------------------------------------------------------------------

function writeVisibility(value: unknown): string {
  // Only a literal `false` hides. A content that never set the flag reads as shown, the reverse of
  // `homeRecommended`, where only a literal `true` counts as on.
  return value === false ? '隐藏' : '展示'
}

/**
 * Entries without a key are dropped before joining, so they leave no doubled "、", and a list of
 * nothing else reads "无".
 */
function joinNames(list: unknown): string {
  return toList(list).map(bilingualOptionKey).filter(Boolean).join('、') || '无'
}

/**
 * Puts both ends under the one key `classMinCount`, so that a new maximum alone still counts as a
 * change. The places are fixed: a lone minimum and a lone maximum of 4 differ here, though
 * writeClassSize words both as "4 人".
 */
function readClassSize({ classMinCount, classMaxCount }: LooseRecord): string[] {
  return [toText(classMinCount), toText(classMaxCount)]
}

/**
 * Ignores the field's own value, which is only the minimum, and reads both ends from the content:
 * 4 and 8 give "4~8 人", 4 alone "4 人".
 */
function writeClassSize(_minCount: unknown, content: LooseRecord): string {
  const counts = readClassSize(content).filter(Boolean).join('~')
  // With neither number set the empty text is returned as it is, without a stray "人".
  return counts && `${counts} 人`
}

/**
 * Tells a missing table from an empty one: what is no record gives an empty text, a record without
 * any price "空". Periods with a blank price are left out, so `{ '1周': '800', '4周': '' }` reads
 * "1周:800".
 */
function writePrices(table: unknown): string {
  if (!isRecord(table)) return ''
  const prices = Object.entries(table).filter(([, price]) => toText(price))
  return prices.map(([period, price]) => `${period}:${toText(price)}`).join(' · ') || '空'
}

/**
 * A text written by hand wins; the schedule is put into words only when that text is empty.
 */
function writeHours(hours: unknown, { businessHoursSchedule }: LooseRecord): string {
  return toText(hours) || (isRecord(businessHoursSchedule) ? formatBusinessHoursText(businessHoursSchedule) : '')
}

/** Each class with all that is set for it. */
function classesOf(enrollmentConfig: unknown): readonly unknown[] {
  // `classDefs` decides which classes there are and in what order, and `classes` holds their
  // settings by key. Settings whose key has no definition are therefore not seen, and a definition
  // without settings still yields an item with `key` and `name`.
  const { classDefs, classes } = toRecord(enrollmentConfig)
  return toList(classDefs).map(def => {
    const { key, label, labelEn } = toRecord(def)
    const name = [label, labelEn].map(toText).filter(Boolean).join(' / ')
    // `key` and `name` come after the spread so that settings with fields of the same names cannot
    // replace what the item is identified by.
    return { ...toRecord(toRecord(classes)[toText(key)]), key, name }
  })
}

// --- media -----------------------------------------------------------------------------------------------------------

/** Older contents have pictures inside of records. */
function picturesOf(list: unknown): MediaValue[] {
  // Each entry is first tried as a picture itself, then as a record that holds one. Entries that
  // give neither become null and are dropped, so counts and thumbs cover the same pictures.
  return toList(list)
    .map(
      image => normalizeMediaValue(image) ?? normalizeMediaValue(firstPresent(image, 'url', 'image', 'src', 'ossKey')),
    )
    .filter(image => image !== null)
}

function countPictures(list: unknown): string {
  const { length } = picturesOf(list)
  return length > 0 ? `共 ${length} 张` : '无'
}

/**
 * Makes the `thumbs` function of a row. The limit applies after unusable entries are gone, so a
 * blank one does not use up a place.
 */
function pictureThumbs(max: number) {
  return (list: unknown): DiffThumb[] =>
    picturesOf(list)
      .slice(0, max)
      .map(ref => ({ type: 'image', ref }))
}

function teacherThumbs(teachers: unknown): DiffThumb[] {
  const thumbs: DiffThumb[] = []
  for (const teacher of toList(teachers)) {
    const avatar = normalizeTeacherAvatar(toRecord(teacher).avatar)
    const audio = resolveTeacherIntroAudio(teacher)
    if (avatar) thumbs.push({ type: 'image', ref: avatar })
    if (audio) thumbs.push({ type: 'audio', ref: audio })
    // Checked once per teacher, after both pushes, so that a picture and a voice are not torn
    // apart. Seven thumbs before a teacher with both therefore end as nine.
    if (thumbs.length >= 8) break
  }
  return thumbs
}

/**
 * Gives up the tags and keeps only the active videos, which is all that the count and the thumbs
 * need.
 */
function tagVideos(map: unknown): unknown[] {
  return Object.values(normalizeGalleryTagVideos(map)).filter(hasActiveGalleryVideo)
}

/**
 * Filters by itself, so the intro video can be passed as it is stored: an inactive one gives an
 * empty list.
 */
function videoThumbs(videos: readonly unknown[]): DiffThumb[] {
  return videos.filter(hasActiveGalleryVideo).map(video => {
    const playRef = resolveGalleryVideoPlayRef(video)
    const poster = pickGalleryVideoPoster(video, null, { allowHomeCover: false })
    // Without a poster the video's own reference stands in as the picture, and without that an
    // empty text. `playRef` is left out altogether when there is nothing to play.
    return { type: 'video', ref: poster ?? playRef ?? '', ...(playRef && { playRef }) }
  })
}
