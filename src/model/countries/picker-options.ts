/** The options of a picker with a search field. */
import { toText } from '@/base/fields'

export interface PickerOption {
  value: string
  label: string
  /** What a search looks through, besides value and label. */
  keywords: string
}

export function joinSearchKeywords(parts: readonly unknown[]): string {
  return parts.map(toText).filter(Boolean).join(' ').replace(/\s+/g, ' ')
}

/** The first matches, in the order of the options. */
export function searchOptions(options: readonly PickerOption[], query: string, limit: number): PickerOption[] {
  const wanted = query.trim().toUpperCase()
  return options
    .filter(({ value, label, keywords }) => `${value} ${label} ${keywords}`.toUpperCase().includes(wanted))
    .slice(0, limit)
}
