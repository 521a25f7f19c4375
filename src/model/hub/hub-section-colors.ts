import type { HubModule } from './hub-tables'

/** The frame around the chosen section of the home page. */
export const HUB_SECTION_FOCUS_COLORS: Readonly<Record<HubModule, string>> = {
  english: 'rgba(155, 140, 255, 0.42)',
  stay: 'rgba(37, 99, 235, 0.36)',
  sport: 'rgba(39, 174, 96, 0.38)',
  travel: 'rgba(2, 132, 199, 0.36)',
  life: 'rgba(245, 158, 11, 0.42)',
}
