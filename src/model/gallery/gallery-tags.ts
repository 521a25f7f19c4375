/** Tags that group the pictures of a gallery: four that every institution has, and up to five of its own. */
import { firstText, isRecord, scalarTextOrEmpty, toList, toRecord, toText } from '@/base/fields'
import type { AppLocale } from '@/locale/lookup'
import { pickByLocale } from '../text/bilingual'
import { ALBUM_TAG, normalizeGalleryTag as renameOldAlbumTag } from './gallery-video'

export interface GalleryTag {
  label: string
  labelEn: string
  colorKey: string
  /** One of the four that every institution has. */
  preset: boolean
}

/** As the library of an institution keeps its own tags. */
export type CustomGalleryTag = Omit<GalleryTag, 'preset'>

interface TagColor {
  border: string
  bg: string
}

export const MAX_CUSTOM_TAGS = 5

/** What photos store. */
export const FIXED_GALLERY_TAGS = { album: ALBUM_TAG, door: '门头', reception: '前台', classroom: '教室' } as const

export const GALLERY_TAG_PRESETS: readonly GalleryTag[] = [
  { label: FIXED_GALLERY_TAGS.album, labelEn: 'Album', colorKey: 'preset-institution', preset: true },
  { label: FIXED_GALLERY_TAGS.door, labelEn: 'Entrance', colorKey: 'preset-0', preset: true },
  { label: FIXED_GALLERY_TAGS.reception, labelEn: 'Reception', colorKey: 'preset-1', preset: true },
  { label: FIXED_GALLERY_TAGS.classroom, labelEn: 'Classroom', colorKey: 'preset-2', preset: true },
]

const PRESET_BORDERS: Readonly<Record<string, string>> = {
  'preset-institution': '#9b8cff',
  'preset-0': '#c2185b',
  'preset-1': '#27AE60',
  'preset-2': '#7b1fa2',
}

/**
 * These also serve as the palette for tags that no library knows, picked by position, so
 * reordering or resizing the list recolours those tags.
 */
export const GALLERY_CUSTOM_TAG_COLORS: readonly ({ key: string } & TagColor)[] = [
  { key: 'custom-indigo', ...tagColor('#3949ab') },
  { key: 'custom-cyan', ...tagColor('#00838f') },
  { key: 'custom-slate', ...tagColor('#546e7a') },
  { key: 'custom-red', ...tagColor('#d32f2f') },
  { key: 'custom-brown', ...tagColor('#5d4037') },
]

/** Colours of earlier versions. */
const OLD_COLOR_KEYS: Readonly<Record<string, string>> = { 'custom-rose': 'custom-red', 'custom-lime': 'custom-brown' }

/**
 * Needs `#` and six hex digits, as it cuts pairs at 1, 3 and 5: `#3949ab` gives 57, 73, 171 and
 * the background `rgba(57, 73, 171, 0.16)`.
 */
function tagColor(border: string): TagColor {
  const [red, green, blue] = [1, 3, 5].map(start => parseInt(border.slice(start, start + 2), 16))
  return { border, bg: `rgba(${red}, ${green}, ${blue}, 0.16)` }
}

function findCustomColor(key: string) {
  return GALLERY_CUSTOM_TAG_COLORS.find(color => color.key === (OLD_COLOR_KEYS[key] ?? key))
}

/**
 * Matches the exact Chinese label only; "Album" or a label with extra characters finds nothing.
 */
const findPreset = (text: string) => GALLERY_TAG_PRESETS.find(preset => preset.label === text)

/** What identifies a tag in its library: its whole Chinese label, else the English one. */
export function galleryTagItemKey(tag: unknown): string {
  if (!isRecord(tag)) return scalarTextOrEmpty(tag)
  return ['label', 'zh', 'labelEn', 'en'].map(name => scalarTextOrEmpty(tag[name])).find(Boolean) ?? ''
}

/**
 * Counted separately for each kind: Chinese characters, digits, Latin letters.
 * `normalizeGalleryTagText` relies on this order, since its `kept[0]` has to be the Chinese count.
 */
const KEPT_CHARACTERS = [
  { pattern: /[\u4E00-\u9FFF\u3400-\u4DBF\uF900-\uFAFF]/, max: 4 },
  { pattern: /[0-9]/, max: 4 },
  { pattern: /[A-Za-z]/, max: 15 },
]

/** The short form of a tag that fits its chip. Pictures and tags belong together when it is the same. */
export function normalizeGalleryTagText(tag: unknown): string {
  const whole = galleryTagItemKey(tag)
  if (!whole || findPreset(whole)) return whole
  const kept = [0, 0, 0]
  let text = ''
  // Characters over their limit or of no listed kind are skipped, and reading goes on: 美术教室2楼层
  // becomes 美术教室2, because four Chinese characters are already kept when 楼 comes up.
  for (const character of whole) {
    const kind = KEPT_CHARACTERS.findIndex(({ pattern }) => pattern.test(character))
    // Spaces count towards no limit. They stay only after some kept text and before the first
    // Chinese character, so "Art Room" keeps its space.
    const isSpace = character === ' ' && text !== '' && kept[0] === 0
    if (isSpace) text += character
    else if (kind >= 0 && kept[kind]! < KEPT_CHARACTERS[kind]!.max) {
      kept[kind]!++
      text += character
    }
  }
  // Renaming comes last, so 机构 is read as the album tag here too.
  return renameOldAlbumTag(text)
}

export function normalizeGalleryTag(tag: unknown): GalleryTag | null {
  const stored = toRecord(tag)
  // For a record, only the Chinese fields feed the label. A tag with nothing but an English name
  // keeps an empty label and is identified by `labelEn`.
  const label = normalizeGalleryTagText(isRecord(tag) ? firstText(tag, 'label', 'zh') : tag)
  const labelEn = firstText(stored, 'labelEn', 'en')
  if (!label && !labelEn) return null
  const preset = findPreset(label)
  // A copy, so that a caller who changes it leaves the shared presets alone. The English label and
  // colour that were stored with it are ignored.
  if (preset) return { ...preset }
  const colorKey = toText(stored.colorKey)
  // A key from `OLD_COLOR_KEYS` is known and stays as stored; `findCustomColor` translates it at
  // each lookup. An unknown key turns into indigo.
  return { label, labelEn, colorKey: findCustomColor(colorKey) ? colorKey : 'custom-indigo', preset: false }
}

/** The institution's own tags, each once. */
export function customGalleryTagsFromLibrary(library: unknown): CustomGalleryTag[] {
  const tags = new Map<string, CustomGalleryTag>()
  for (const stored of toList(library)) {
    const tag = normalizeGalleryTag(stored)
    // The limit counts tags already taken in, so presets, unreadable entries and duplicates use up
    // no room.
    if (!tag || tag.preset || tags.size === MAX_CUSTOM_TAGS) continue
    const { label, labelEn, colorKey } = tag
    // The key comes from the shortened label, so 美术教室一 and 美术教室二 both become 美术教室, and only the
    // first is kept.
    const key = galleryTagItemKey(tag)
    if (!tags.has(key)) tags.set(key, { label, labelEn, colorKey })
  }
  return [...tags.values()]
}

function findLibraryTag(text: string, library: readonly CustomGalleryTag[]): CustomGalleryTag | undefined {
  // Only the library's side is shortened here; `text` must already be in its short form to match.
  return library.find(tag => normalizeGalleryTagText(tag) === text)
}

export function galleryTagDisplayLabel(
  tag: string,
  locale: AppLocale,
  library: readonly CustomGalleryTag[] = [],
): string {
  const named = findPreset(tag) ?? findLibraryTag(tag, library)
  // A tag that is neither a preset nor in the library is shown as its own text in every locale.
  return named ? pickByLocale(named.label, named.labelEn, locale) : tag
}

/** A tag that no library knows gets its colour from its text, so that it is always the same. */
export function galleryTagColor(tag: string, library: readonly CustomGalleryTag[] = []): TagColor | null {
  if (!tag) return null
  // Custom and unknown tags have no entry here and fall through to the library's colour, then to
  // the one made from the text.
  const presetBorder = PRESET_BORDERS[findPreset(tag)?.colorKey ?? '']
  if (presetBorder) return tagColor(presetBorder)
  const { border, bg } = findCustomColor(findLibraryTag(tag, library)?.colorKey ?? '') ?? colorOfText(tag)
  return { border, bg }
}

function colorOfText(text: string) {
  let hash = 0
  // `Math.imul` keeps the product within 32 bits, and `>>> 0` makes the sum non-negative, without
  // which the remainder could be a negative index. "AB" gives 65 * 31 + 66 = 2081, and 2081 % 5 =
  // 1 picks cyan.
  for (const character of text) hash = (Math.imul(hash, 31) + character.codePointAt(0)!) >>> 0
  return GALLERY_CUSTOM_TAG_COLORS[hash % GALLERY_CUSTOM_TAG_COLORS.length]!
}

export function isFixedGalleryTag(tag: string): boolean {
  return findPreset(tag) !== undefined
}

/**
 * Compares with the current name only, so tags have to be normalized first; 机构 is not recognised
 * here.
 */
export function isAlbumGalleryTag(tag: string): boolean {
  return tag === ALBUM_TAG
}

/**
 * Accepts texts and tag records alike. The set keeps the first of tags that share a short form,
 * and blanks are removed.
 */
export function normalizeGalleryTagOrder(list: unknown): string[] {
  return [...new Set(toList(list).map(normalizeGalleryTagText))].filter(Boolean)
}
