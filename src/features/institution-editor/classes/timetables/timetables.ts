/*
 * Lists the school's timetables and changes them. Reads are computed from `config`, while each
 * write goes through `change` as a function that mutates the copy handed to it. The only state
 * held here is the key of the shown timetable, which is not part of the config. Choosing a
 * default, adding and removing all settle the default again within the same change.
 */
import { computed, ref, type Ref } from 'vue'
import { getAppLocale } from '@/locale/lookup'
import type { EnrollmentConfig } from '@/model/classes/classes'
import {
  defaultScheduleLabel,
  findScheduleTemplate,
  normalizeScheduleTemplate,
  setUniversalSchedule,
  uniqueScheduleLabel,
  type ScheduleTemplate,
} from '@/model/classes/schedules'
import { keepInLibrary } from './own-timetables'

/** The library of timetables that the classes of a school link to, and the one of them that is shown. */
export function createTimetables(
  config: Readonly<Ref<EnrollmentConfig>>,
  change: (mutate: (config: EnrollmentConfig) => void) => void,
) {
  const chosenKey = ref('')
  /** Each is named by its position, never by its stored label. */
  const library = computed(() =>
    config.value.scheduleLibrary.map((each, index, all) => ({
      ...each,
      name: defaultScheduleLabel(index, all.length, getAppLocale()),
    })),
  )
  // Once the shown timetable is removed, its key matches nothing and the first one is shown. An
  // empty library gives undefined.
  const active = computed(() => library.value.find(({ key }) => key === chosenKey.value) ?? library.value[0])

  /** Where the key names no timetable, the first one becomes the default. */
  function markUniversal(copy: EnrollmentConfig, key: string): void {
    const chosen = findScheduleTemplate(copy, key) ?? copy.scheduleLibrary[0]
    Object.assign(copy, setUniversalSchedule(copy, chosen?.key))
  }

  return {
    library,
    active,
    select: (key: string) => void (chosenKey.value = key),

    setUniversal(key: string): void {
      change(copy => {
        const kept = keepInLibrary(copy, key)
        // `keepInLibrary` may answer with another key than it was given. The selection follows it,
        // or `active` would jump to the first timetable.
        if (chosenKey.value === key) chosenKey.value = kept
        markUniversal(copy, kept)
      })
    },

    add(): void {
      change(copy => {
        const labels = { label: uniqueScheduleLabel(copy), labelEn: uniqueScheduleLabel(copy, 'TimeTable', 'labelEn') }
        const added = normalizeScheduleTemplate({ ...labels, scheduleMode: 'simple' })
        copy.scheduleLibrary.push(added)
        markUniversal(copy, copy.universalScheduleKey)
        chosenKey.value = added.key
      })
    },

    remove(key: string): void {
      change(copy => {
        copy.scheduleLibrary = copy.scheduleLibrary.filter(each => each.key !== key)
        for (const each of Object.values(copy.classes)) if (each.linkedScheduleKey === key) each.linkedScheduleKey = ''
        // Must come after the filter: a removed default is then no longer found, and the first
        // remaining timetable takes its place.
        markUniversal(copy, copy.universalScheduleKey)
      })
    },

    update(key: string, changes: Partial<ScheduleTemplate>): void {
      // An unknown key changes nothing, since the changes land on a throwaway object.
      change(copy => Object.assign(findScheduleTemplate(copy, key) ?? {}, changes))
    },
  }
}
