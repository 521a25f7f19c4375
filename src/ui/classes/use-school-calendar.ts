import { computed, ref } from 'vue'
import { getAppLocale } from '@/locale/lookup'
import {
  buildSchoolCalendarMonth,
  buildSchoolCalendarRange,
  monthDayText,
  type SchoolCalendarFields,
  type SchoolDayCell,
} from '@/model/calendar/school-calendar'

/** A school's calendar: first the coming 31 days, then by its arrows the months of this year. */
export function useSchoolCalendar(inst: () => SchoolCalendarFields, now = new Date()) {
  /** 1 to 12; null for the coming days. */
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

  const canStep = (by: -1 | 1) => month.value !== (by < 0 ? 1 : 12)

  function step(by: -1 | 1): void {
    if (!canStep(by)) return
    selectedKey.value = ''
    if (month.value) month.value += by
    else {
      const day = new Date(now.getFullYear(), now.getMonth(), now.getDate() + (by < 0 ? 0 : 27))
      month.value = day.getFullYear() > now.getFullYear() ? 12 : day.getMonth() + 1
    }
  }

  function toggleDay({ dateKey, isSelected }: SchoolDayCell): void {
    selectedKey.value = isSelected ? '' : dateKey
  }

  return { cells: computed(() => view.value.cells), title, canStep, step, toggleDay }
}
