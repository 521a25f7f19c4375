/** When a fitness class meets, and the time that is being entered. That outlasts a look at the other tab, and a reload. */
import { computed, reactive, type Ref } from 'vue'
import { isSameValue } from '@/base/changes'
import { parseScheduleTimeRange } from '@/model/calendar/clock-time'
import type { SwimContent } from '@/model/hub/sports-class'
import { useKeptForm } from '@/ui/forms/kept/use-kept-form'
import { blankClassTime, classTimeRefusal, toScheduleRow, type ClassTimeDraft } from './class-edits'

export function createClassTimes(
  content: Readonly<Ref<SwimContent>>,
  changeContent: (fields: Partial<SwimContent>) => void,
  page: unknown,
) {
  const rows = computed({
    get: () => content.value.courseSchedule,
    set: courseSchedule => changeContent({ courseSchedule }),
  })
  /** `index` is -1 while a time is added. */
  const entry = reactive<{ draft: ClassTimeDraft; index: number }>({ draft: blankClassTime(), index: -1 })
  useKeptForm('hub_class_time_unsent_v1', entry, { page: () => page })

  function draftOf(index: number): ClassTimeDraft {
    const row = rows.value[index]
    if (!row) return blankClassTime()
    const { time, sharedDays, dayActivities } = row
    return { ...parseScheduleTimeRange(time), sharedDays, dayActivities: { ...dayActivities } }
  }

  function open(index: number): void {
    Object.assign(entry, { draft: draftOf(index), index })
  }

  return {
    rows,
    entry,
    open,
    close: () => open(-1),
    /** Something was entered that is no class time yet. */
    isUnconfirmed: () => !isSameValue(entry.draft, draftOf(entry.index)),

    /** Says what is missing; "" when it is done. */
    confirm(): string {
      const refusal = classTimeRefusal(entry.draft)
      if (refusal) return refusal
      const changed = [...rows.value]
      changed[entry.index < 0 ? changed.length : entry.index] = toScheduleRow(entry.draft)
      rows.value = changed
      open(-1)
      return ''
    },

    remove(index: number): void {
      rows.value = rows.value.filter((_, at) => at !== index)
      // The form must not go on to overwrite the row that has moved into its place.
      if (entry.index === index) open(-1)
      else if (entry.index > index) entry.index--
    },
  }
}
