/**
 * For records that several people keep. A version counts its changes; whoever writes names the count that they had read,
 * and is refused when somebody else has written since. The phone then loads anew and lays its own changes over that.
 */
import { Users, type User } from '../account/records'
import { defineSetting, type Documents, type SettingSpec, type Stored } from './documents'
import { optional, wholeNumber } from './input'
import { ApiProblem } from './problem'

export interface VersionMark {
  /** Rises with every change. */
  revision: number
  changedBy: number | null
  changedAt: number
}

/** Of a request. A phone that sends none is served as before. */
export const seenRevision = optional(wholeNumber())

export function nextMark(mark: VersionMark | undefined, changedBy: number | null): VersionMark {
  return { revision: revisionOf(mark) + 1, changedBy, changedAt: Date.now() }
}

/** What somebody reads may be made of several versions of a record. Those count on from each other: `nextMark(newestOf(...all), uid)`. */
export function newestOf(...marks: readonly (VersionMark | undefined)[]): VersionMark | undefined {
  return marks.reduce((newest, mark) => (revisionOf(mark) > revisionOf(newest) ? mark : newest), undefined)
}

export const revisionOf = (mark: VersionMark | undefined): number => mark?.revision ?? 0

export function requireNewest(
  db: Documents,
  user: Stored<User>,
  seen: number | null,
  ...marks: readonly (VersionMark | undefined)[]
): void {
  const newest = newestOf(...marks)
  if (seen === null || seen === revisionOf(newest)) return
  const changedBy = newest?.changedBy ?? null
  const [zh, en] = nameOf(db, user, changedBy)
  throw new ApiProblem(
    409,
    'NEWER_VERSION',
    [`${zh}刚刚修改了这里的内容，请核对后再保存`, `${en} changed this just now. Please check it and save again`],
    { isOwnChange: changedBy === user.id, changedBy: [zh, en] },
  )
}

const SettingMarks = defineSetting<Readonly<Record<string, VersionMark>>>('setting-marks', {})

export function settingRevision(db: Documents, { name }: { readonly name: string }): number {
  return revisionOf(db.read(SettingMarks)[name])
}

/** `db.write` for a setting that several people edit. `seen` is the revision that this person had read. */
export function writeSeenSetting<T extends object>(
  db: Documents,
  user: Stored<User>,
  seen: number | null,
  setting: SettingSpec<T>,
  value: T,
): void {
  const marks = db.read(SettingMarks)
  const mark = marks[setting.name]
  requireNewest(db, user, seen, mark)
  db.write(setting, value)
  db.write(SettingMarks, { ...marks, [setting.name]: nextMark(mark, user.id) })
}

/** Schools don't learn who of the staff it was. */
function nameOf(db: Documents, { id, role }: Stored<User>, uid: number | null): readonly [string, string] {
  if (uid === id) return ['您在另一处', 'You']
  const other = uid === null ? undefined : db.collection(Users).get(uid)
  if (!other || (role === 'merchant' && other.role !== 'merchant')) return ['平台工作人员', 'The platform team']
  return [other.nickName, other.nickName]
}
