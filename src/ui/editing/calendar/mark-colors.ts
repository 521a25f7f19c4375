import type { CSSProperties } from 'vue'
import { parseCalendarMark, type CalendarTagKey } from '@/model/calendar/special-dates'

const TAG_COLORS: Readonly<Record<CalendarTagKey, CSSProperties>> = {
  year_end: { background: '#bdbdbd' },
  new_intake: { background: '#8bc34a' },
  public_holiday: { background: '#00bcd4' },
  non_teaching: { background: '#ce93d8' },
  end_intake: { background: '#e91e63', color: '#ffffff' },
}

/** For a tag's swatch and for the days that carry it. */
export function markStyle(value: string): CSSProperties | undefined {
  const mark = parseCalendarMark(value)
  if (mark?.type === 'custom') return { background: '#fff3e0', border: '1px dashed #ffb74d' }
  return mark ? TAG_COLORS[mark.key] : undefined
}
