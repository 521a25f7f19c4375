/**
 * A class may carry a timetable that the school's library doesn't hold. The editor lists it there, chosen for its class,
 * and a save puts it back: a library's first timetable is also shown for the classes that have none.
 */
import { normalizeEnrollmentConfig, type EnrollmentConfig } from '@/model/classes/classes'
import {
  findScheduleTemplate,
  normalizeSchedule,
  normalizeScheduleTemplate,
  scheduleHasContent,
  type ScheduleTemplate,
} from '@/model/classes/schedules'

const OWN = 'own_'

const isOwnTimetable = (key: string) => key.startsWith(OWN)
const keptKeyOf = (key: string) => `sch_${key}`

/** Those of the classes come first, so that each keeps its place, and with that its name, when others are added. */
export function listOwnTimetables(config: EnrollmentConfig): EnrollmentConfig {
  const ofClasses: ScheduleTemplate[] = []
  const classes = { ...config.classes }
  for (const [classKey, each] of Object.entries(config.classes)) {
    const key = OWN + classKey
    ofClasses.push(...config.scheduleLibrary.filter(timetable => [key, keptKeyOf(key)].includes(timetable.key)))
    const isListed = [each.linkedScheduleKey, key].some(listed => findScheduleTemplate(config, listed))
    if (isListed || !scheduleHasContent(each)) continue
    ofClasses.push(normalizeScheduleTemplate({ ...each, key }))
    classes[classKey] = { ...each, ...normalizeSchedule(null), linkedScheduleKey: key }
  }
  return { ...config, scheduleLibrary: [...new Set([...ofClasses, ...config.scheduleLibrary])], classes }
}

/** One that another class has taken up, too, or that its own class has left, stays in the library. */
export function storeOwnTimetables(config: EnrollmentConfig): EnrollmentConfig {
  const classes = { ...config.classes }
  const scheduleLibrary = config.scheduleLibrary.filter(timetable => {
    if (!isOwnTimetable(timetable.key)) return true
    const classKey = timetable.key.slice(OWN.length)
    const users = Object.keys(classes).filter(key => classes[key]!.linkedScheduleKey === timetable.key)
    if (users.length !== 1 || users[0] !== classKey) return users.length > 0 || Object.hasOwn(classes, classKey)
    classes[classKey] = { ...classes[classKey]!, ...normalizeSchedule(timetable), linkedScheduleKey: '' }
    return false
  })
  return normalizeEnrollmentConfig({ ...config, scheduleLibrary, classes })
}

/** For a timetable that is to be more than that of its class. Changes the config, and gives the key from then on. */
export function keepInLibrary(config: EnrollmentConfig, key: string): string {
  const own = isOwnTimetable(key) && findScheduleTemplate(config, key)
  if (!own) return key
  own.key = keptKeyOf(key)
  for (const each of Object.values(config.classes)) if (each.linkedScheduleKey === key) each.linkedScheduleKey = own.key
  return own.key
}
