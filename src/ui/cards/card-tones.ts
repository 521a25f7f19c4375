/** Colours that the home page's cards take from their section, and their tags from their place. */
import type { CSSProperties } from 'vue'
import { toNumber } from '@/base/fields'
import type { HubModule } from '@/model/hub/hub-tables'

const TONES: Readonly<Record<HubModule, { main: string; rgb: string }>> = {
  english: { main: '#9B8CFF', rgb: '155, 140, 255' },
  stay: { main: '#2563EB', rgb: '37, 99, 235' },
  sport: { main: '#27AE60', rgb: '39, 174, 96' },
  travel: { main: '#0284C7', rgb: '2, 132, 199' },
  life: { main: '#F59E0B', rgb: '245, 158, 11' },
}

/** An unknown section has the tone of "english". */
function hubSectionTheme(section: string): { main: string; rgb: string } {
  return Object.hasOwn(TONES, section) ? TONES[section as HubModule] : TONES.english
}

/** `active`: a recommended card, on a ground of its tone. */
export function hubCardToneBorderStyle(section: string, active = false): CSSProperties {
  const { main, rgb } = hubSectionTheme(section)
  const ground = `rgba(${rgb}, 0.08)`
  return {
    border: `calc(3 * var(--u)) solid ${main}`,
    boxShadow: `0 calc(6 * var(--u)) calc(20 * var(--u)) rgba(${rgb}, ${active ? 0.22 : 0.2})`,
    ...(active && { background: `linear-gradient(${ground}, ${ground}), var(--card)` }),
  }
}

const TAG_PALETTE = [
  ['rgba(224, 247, 250, 0.96)', 'rgba(13, 115, 119, 0.38)', '#0d7377'],
  ['rgba(255, 243, 224, 0.96)', 'rgba(230, 81, 0, 0.38)', '#b54100'],
  ['rgba(232, 245, 233, 0.96)', 'rgba(46, 125, 50, 0.36)', '#2e7d32'],
  ['rgba(237, 231, 246, 0.96)', 'rgba(103, 58, 183, 0.34)', '#5e35b1'],
  ['rgba(255, 235, 238, 0.96)', 'rgba(198, 40, 40, 0.32)', '#c62828'],
  ['rgba(227, 242, 253, 0.96)', 'rgba(21, 101, 192, 0.34)', '#1565c0'],
] as const

/** For the tag at this place of its list: `<span class="tag" :style="homeTagPaletteStyle(index)">`. */
export function homeTagPaletteStyle(index: unknown = 0) {
  const place = Math.abs(Math.trunc(toNumber(index) ?? 0)) % TAG_PALETTE.length
  const [background, borderColor, color] = TAG_PALETTE[place]!
  return { background, borderColor, color }
}
