/** Photos of a timetable, one for each language, and the part of each that its frame shows. */
import { toNumber, toRecord } from '@/base/fields'
import { coerceMediaValueOrEmpty } from '@/base/media-ref'
import { clamp } from '@/base/numbers'
import type { AppLocale } from '@/locale/lookup'

/** A picture in the media store; in older data an address. "" is none. */
export type ScheduleImage = { key: string; updatedAt: number } | string

/** In percent of the picture. */
interface ScheduleImageFocus {
  x: number
  y: number
}

export interface ScheduleImageFields {
  /** The Chinese photo under its older name. */
  scheduleImage: ScheduleImage
  scheduleImageFocus: ScheduleImageFocus
  scheduleImageZh: ScheduleImage
  scheduleImageEn: ScheduleImage
  scheduleImageZhFocus: ScheduleImageFocus
  scheduleImageEnFocus: ScheduleImageFocus
}

type ScheduleImageLang = 'zh' | 'en'

export function normalizeScheduleImageRef(value: unknown): ScheduleImage {
  return coerceMediaValueOrEmpty(value)
}

export function normalizeScheduleImageFocus(value: unknown): ScheduleImageFocus {
  const { x, y } = toRecord(value)
  return { x: clamp(toNumber(x) ?? 50, 0, 100), y: clamp(toNumber(y) ?? 50, 0, 100) }
}

const imageKey = (image: ScheduleImage) => (typeof image === 'string' ? image : image.key)

export function normalizeScheduleImageFields(schedule: unknown): ScheduleImageFields {
  const stored = toRecord(schedule)
  const english = normalizeScheduleImageRef(stored.scheduleImageEn)
  const older = normalizeScheduleImageRef(stored.scheduleImage)
  // Where there was only an English photo, records repeat it under the older name.
  const chinese =
    normalizeScheduleImageRef(stored.scheduleImageZh) || (imageKey(older) === imageKey(english) ? '' : older)
  const chineseFocus = normalizeScheduleImageFocus(stored.scheduleImageZhFocus ?? stored.scheduleImageFocus)
  return {
    scheduleImage: chinese,
    scheduleImageFocus: chineseFocus,
    scheduleImageZh: chinese,
    scheduleImageEn: english,
    scheduleImageZhFocus: chineseFocus,
    scheduleImageEnFocus: normalizeScheduleImageFocus(stored.scheduleImageEnFocus),
  }
}

type Photos = Partial<ScheduleImageFields> | null | undefined

export function hasScheduleImage(schedule: Photos): boolean {
  return Boolean(schedule?.scheduleImageZh || schedule?.scheduleImageEn)
}

export function hasBilingualScheduleImages(schedule: Photos): boolean {
  return Boolean(schedule?.scheduleImageZh && schedule.scheduleImageEn)
}

/** The photo in a language; the other language never stands in. */
export function scheduleImageForLang(schedule: Photos, lang: ScheduleImageLang): ScheduleImage {
  return schedule?.[lang === 'en' ? 'scheduleImageEn' : 'scheduleImageZh'] ?? ''
}

export function scheduleImageFocusForLang(schedule: ScheduleImageFields, lang: ScheduleImageLang): ScheduleImageFocus {
  return schedule[lang === 'en' ? 'scheduleImageEnFocus' : 'scheduleImageZhFocus']
}

export function scheduleImageLangForLocale(locale: AppLocale): ScheduleImageLang {
  return locale === 'en' ? 'en' : 'zh'
}
