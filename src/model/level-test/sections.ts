/** The four sections of a paper, named, ordered and coloured alike on every screen of the level test. */
export const CEFR_SECTIONS = [
  { key: 'listening', label: '听力', labelEn: 'Listening', count: 10 },
  { key: 'speaking', label: '口语', labelEn: 'Speaking', count: 10 },
  { key: 'reading', label: '阅读', labelEn: 'Reading', count: 10 },
  { key: 'writing', label: '写作', labelEn: 'Writing', count: 10 },
] as const

export type CefrSectionKey = (typeof CEFR_SECTIONS)[number]['key']

export const CEFR_SECTION_KEYS: readonly CefrSectionKey[] = CEFR_SECTIONS.map(section => section.key)

export function isCefrSection(key: unknown): key is CefrSectionKey {
  return CEFR_SECTION_KEYS.some(each => each === key)
}

export function bySection<T>(valueOf: (section: CefrSectionKey) => T): Record<CefrSectionKey, T> {
  return Object.fromEntries(CEFR_SECTION_KEYS.map(key => [key, valueOf(key)])) as Record<CefrSectionKey, T>
}

export function cefrSectionLabel(key: string): string {
  return cefrSectionLabelByLocale(key)
}

export function cefrSectionLabelByLocale(key: string | undefined, locale = 'zh-Hans'): string {
  const section = CEFR_SECTIONS.find(each => each.key === key)
  if (!section) return key ?? ''
  return locale === 'en' ? section.labelEn : section.label
}

interface CefrSectionTheme {
  readonly emoji: string
  readonly icon: string
  readonly color: string
  /** The page's background, as CSS. */
  readonly bg: string
  readonly accent: string
  /** A button's fill, as CSS. */
  readonly btn: string
}

const page = (top: string, middle: string, bottom: string) =>
  `linear-gradient(160deg, ${top} 0%, ${middle} 55%, ${bottom} 100%)`
const button = (from: string, to: string) => `linear-gradient(135deg, ${from}, ${to})`

export const CEFR_SECTION_THEMES: Readonly<Record<CefrSectionKey, CefrSectionTheme>> = {
  listening: {
    emoji: '🎧',
    icon: '🔊',
    color: '#6C63FF',
    bg: page('#E8E4FF', '#F6F4FF', '#FFF9E8'),
    accent: '#6C63FF',
    btn: button('#7B74FF', '#9B8CFF'),
  },
  speaking: {
    emoji: '🗣️',
    icon: '💬',
    color: '#9B59B6',
    bg: page('#F3E8FF', '#FAF5FF', '#FFF9E8'),
    accent: '#8E44AD',
    btn: button('#9B59B6', '#BB8FCE'),
  },
  reading: {
    emoji: '📖',
    icon: '🌈',
    color: '#4ECDC4',
    bg: page('#E0F7F5', '#F0FFFE', '#FFF8E8'),
    accent: '#2BBBAD',
    btn: button('#4ECDC4', '#7EDDD6'),
  },
  writing: {
    emoji: '✍️',
    icon: '📝',
    color: '#FFB347',
    bg: page('#FFF3E0', '#FFFAF0', '#F0F8FF'),
    accent: '#FF9F1C',
    btn: button('#FFB347', '#FFD166'),
  },
}

export function cefrSectionTheme(key?: string): CefrSectionTheme {
  return CEFR_SECTION_THEMES[isCefrSection(key) ? key : 'reading']
}

/** In drawing order. Angles are screen angles: -90 points up, 0 to the right. */
export const CEFR_RADAR_AXES = [
  { key: 'listening', angle: -90 },
  { key: 'reading', angle: 0 },
  { key: 'writing', angle: 90 },
  { key: 'speaking', angle: 180 },
] as const
