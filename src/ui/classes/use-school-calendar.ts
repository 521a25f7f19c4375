import { computed, ref } from 'vue'
import { malaysiaToday } from '@/base/dates'
import { getAppLocale } from '@/locale/lookup'
import {
  buildSchoolCalendarMonth,
  buildSchoolCalendarRange,
  monthDayText,
  type SchoolCalendarFields,
  type SchoolDayCell,
} from '@/model/calendar/school-calendar'

/** A school's calendar: first the coming 31 days, then by its arrows the months from this January on, a year ahead. */
export function useSchoolCalendar(inst: () => SchoolCalendarFields, now = malaysiaToday()) {
  const monthOf = (day: Date) => 12 * (day.getFullYear() - now.getFullYear()) + day.getMonth() + 1
  const thisMonth = monthOf(now)
  /** Counted on from this January: 14 is next February. Null for the coming days. */
  const month = ref<number | null>(null)
  const selectedKey = ref('')

  const view = computed(() => {
    const asked = [selectedKey.value, inst(), now, getAppLocale()] as const
    if (month.value) return buildSchoolCalendarMonth(now.getFullYear(), month.value, ...asked)
    const { cells, rangeTitle } = buildSchoolCalendarRange(...asked)
    return { cells, title: rangeTitle }
  })
  const title = computed(() => {
    const selected = view.value.cells.find(cell => cell.isSelected)
    return selected
      ? `${monthDayText(selected.month, selected.day, getAppLocale())} ${selected.labelText}`.trim()
      : view.value.title
  })

  const canStep = (by: -1 | 1) => month.value !== (by < 0 ? 1 : thisMonth + 12)

  function step(by: -1 | 1): void {
    if (!canStep(by)) return
    selectedKey.value = ''
    month.value = month.value
      ? month.value + by
      : monthOf(new Date(now.getFullYear(), now.getMonth(), now.getDate() + (by < 0 ? 0 : 27)))
  }

  function toggleDay({ dateKey, isSelected }: SchoolDayCell): void {
    selectedKey.value = isSelected ? '' : dateKey
  }

  return { cells: computed(() => view.value.cells), title, canStep, step, toggleDay }
}
