/** How copies of one traveler become one: those on this phone, and those that the server sends. */
import { firstText, toNumber, toRecord, toText } from '@/base/fields'
import { hasMdacPersonalData, MDAC_FIELDS, normalizeProfileForm, type MdacField, type MdacForm } from './form'
import {
  readFieldTimes,
  resolveProfileLabel,
  type FieldTimes,
  type MdacProfile,
  type MdacProfileStore,
  type TimedForm,
} from './profiles'

/** The same for equal forms. */
export function formFingerprint(form: MdacForm): string {
  return JSON.stringify(MDAC_FIELDS.map(field => form[field]))
}

/** The same for forms of one person; "" while nothing tells who it is. */
export function travelerIdentityKey(form: MdacForm): string {
  const words = (text: string) => text.trim().toUpperCase().replace(/\s+/g, ' ')
  const signs = {
    pass: form.passportNo.trim().toUpperCase(),
    name: words(form.name),
    zh: form.nameZh.replace(/\s/g, ''),
    en: words(form.nameEn),
  }
  return (
    Object.entries(signs)
      .find(([, sign]) => sign)
      ?.join(':') ?? ''
  )
}

/**
 * An emptied field too: another phone's copy of the old value must not bring it back. What the app has filled in, beside
 * the `entered` fields, counts for more than what it replaces, and for less than all that a person has entered.
 */
export function stampChangedFieldTimes(
  old: Partial<MdacForm>,
  form: MdacForm,
  times: FieldTimes,
  now = Date.now(),
  entered: readonly MdacField[] = MDAC_FIELDS,
): FieldTimes {
  const changed = MDAC_FIELDS.filter(field => form[field] !== (old[field] ?? ''))
  const timeOf = (field: MdacField) => (entered.includes(field) ? now : (times[field] ?? 0) + 1)
  return { ...times, ...Object.fromEntries(changed.map(field => [field, timeOf(field)])) }
}

interface MergeMode {
  /** The remote value wins wherever it is filled. */
  forceRemote?: boolean
}

/** By default the later value. An empty one wins only where a person has emptied the field since. */
export function mergeFormsByLatestFields(local: TimedForm, remote: TimedForm, mode: MergeMode = {}): TimedForm {
  const form = { ...local.form }
  const fieldUpdatedAt: FieldTimes = {}
  for (const field of MDAC_FIELDS) {
    const [ours, theirs] = [local.form[field], remote.form[field]]
    const [ourTime, theirTime] = [local.fieldUpdatedAt[field] ?? 0, remote.fieldUpdatedAt[field] ?? 0]
    const take = (value: string, time: number) => {
      form[field] = value
      fieldUpdatedAt[field] = time
    }
    // No time is made up for an empty field: it would outrank what another phone has entered offline.
    if (!ours && !theirs) take('', Math.max(ourTime, theirTime))
    else if (!theirs && theirTime > (ourTime || local.updatedAt)) take('', theirTime)
    else if (!theirs) take(ours, ourTime || local.updatedAt)
    else if (mode.forceRemote) take(theirs, theirTime || remote.updatedAt)
    else if (!ours && ourTime > (theirTime || remote.updatedAt)) take('', ourTime)
    else if (!ours) take(theirs, theirTime || remote.updatedAt)
    else if (ourTime > theirTime) take(ours, ourTime)
    else if (theirTime > ourTime || ours === theirs) take(theirs, theirTime)
    // Nor is a suggestion made an entry by winning over another one.
    else if (local.updatedAt >= remote.updatedAt) take(ours, ourTime || local.updatedAt)
    else take(theirs, theirTime || remote.updatedAt)
  }
  const updatedAt = Math.max(local.updatedAt, remote.updatedAt, ...Object.values(fieldUpdatedAt))
  return { form, fieldUpdatedAt, updatedAt }
}

// --- one person twice on this phone ------------------------------------------------------------------------------------

export function dedupeProfilesByIdentity(store: MdacProfileStore): MdacProfileStore {
  const unknown: MdacProfile[] = []
  const groups = new Map<string, MdacProfile[]>()
  for (const profile of store.profiles) {
    const identity = travelerIdentityKey(profile.form)
    if (!identity) unknown.push(profile)
    else groups.set(identity, [...(groups.get(identity) ?? []), profile])
  }

  const profiles = unknown
  let { activeId } = store
  for (const group of groups.values()) {
    const survivor = group.length > 1 ? foldGroup(group, profiles.length) : group[0]!
    profiles.push(survivor)
    if (group.some(({ id }) => id === activeId)) activeId = survivor.id
  }
  return { ...store, activeId, profiles }
}

/**
 * Of several copies every phone has to keep the same: the others are deleted on the server. It is none that a friend has
 * shared for some days, and one that the server has, since that may hold more than this phone has seen.
 */
function copyToKeep(copies: readonly MdacProfile[]): MdacProfile {
  const rankOf = ({ cloud, expiresAt, id }: MdacProfile) => `${expiresAt ? 1 : 0}${cloud ? 0 : 1}${id}`
  return copies.reduce((kept, each) => (rankOf(each) < rankOf(kept) ? each : kept))
}

function foldGroup(group: readonly MdacProfile[], position: number): MdacProfile {
  const { id } = copyToKeep(group)
  const folded = group.reduce((sofar, next) => ({
    ...sofar,
    ...mergeFormsByLatestFields(sofar, next),
    source: next.source ?? sofar.source,
    dirty: sofar.dirty || next.dirty,
    cloud: sofar.cloud || next.cloud,
  }))
  const formerIds = group.flatMap(each => [each.id, ...(each.formerIds ?? [])]).filter(each => each !== id)
  return { ...folded, id, label: resolveProfileLabel(folded.form, position), expiresAt: null, formerIds }
}

// --- the server's copies -----------------------------------------------------------------------------------------------

/** Null for one without a key. */
export function readCloudTraveler(value: unknown): MdacProfile | null {
  const traveler = toRecord(value)
  const id = firstText(traveler, 'profileKey', 'id')
  const form = normalizeProfileForm(traveler.form)
  const updatedAt = toNumber(traveler.updatedAt) ?? Date.now()
  if (!id) return null
  return {
    id,
    label: toText(traveler.label) || resolveProfileLabel(form),
    form,
    // What a friend has filled in may come without times, and is no suggestion for that.
    fieldUpdatedAt: {
      ...stampChangedFieldTimes({}, form, {}, updatedAt),
      ...readFieldTimes(toRecord(traveler.form)._fieldUpdatedAt),
    },
    updatedAt,
    source: toText(traveler.source) || 'invite',
    expiresAt: toText(traveler.expiresAt) || null,
    cloud: true,
    dirty: false,
  }
}

export interface CloudMergeOptions {
  /** The server's values win everywhere, and `pruneMissingRemote` is implied. Only for a phone with nothing unsent. */
  forceRemote?: boolean
  /** Drops synced travelers whom the server no longer lists. */
  pruneMissingRemote?: boolean
  /** For an answer that is older than the phone's edits: it would bring back what was just emptied. */
  skipsEdited?: boolean
}

export function mergeCloudTravelers(
  store: MdacProfileStore,
  travelers: readonly MdacProfile[],
  { forceRemote = false, pruneMissingRemote = false, skipsEdited = false }: CloudMergeOptions = {},
): MdacProfileStore {
  const profiles = [...store.profiles]
  let { activeId } = store
  for (const remote of travelers) {
    const heir = profiles.find(({ formerIds }) => formerIds?.includes(remote.id))
    // A copy that was folded into another one would bring back what has been removed there.
    if (heir && heir.updatedAt >= remote.updatedAt && travelers.some(({ id }) => id === heir.id)) continue
    // By id first: a namesake that stands earlier in the list would otherwise take over the id of another traveler.
    const local = profiles.find(({ id }) => id === remote.id) ?? profiles.find(each => isSamePerson(each, remote))
    if (!local) profiles.push(...(hasMdacPersonalData(remote.form) ? [remote] : []))
    else if (!(skipsEdited && local.dirty)) {
      const merged = withCloudCopy(local, remote, forceRemote)
      profiles[profiles.indexOf(local)] = merged
      if (activeId === local.id) activeId = merged.id
    }
  }
  const isListed = (local: MdacProfile) => travelers.some(each => each.id === local.id || isSamePerson(local, each))
  const kept = profiles.filter(each => !(forceRemote || pruneMissingRemote) || !each.cloud || isListed(each))
  return dedupeProfilesByIdentity({ ...store, activeId, profiles: kept })
}

function isSamePerson(one: MdacProfile, other: MdacProfile): boolean {
  const identity = travelerIdentityKey(one.form)
  return identity !== '' && identity === travelerIdentityKey(other.form)
}

function withCloudCopy(local: MdacProfile, remote: MdacProfile, forceRemote: boolean): MdacProfile {
  const isSameCopy = local.id === remote.id
  // With nothing unsent on this phone, what another one has emptied is empty here as well.
  const isUpToDate = isSameCopy && local.cloud && !local.dirty && remote.updatedAt >= local.updatedAt
  const trustsRemote = forceRemote && isSameCopy
  const merged = isUpToDate ? remote : mergeFormsByLatestFields(local, remote, { forceRemote: trustsRemote })
  const isFromFriend = remote.source === 'friend_prefill' || remote.source === 'invite'
  const kept = isSameCopy ? remote : copyToKeep([local, remote])
  return {
    ...remote,
    id: kept.id,
    form: merged.form,
    fieldUpdatedAt: merged.fieldUpdatedAt,
    updatedAt: merged.updatedAt,
    source: isFromFriend && kept === remote ? remote.source : (local.source ?? remote.source),
    expiresAt: kept.expiresAt ?? (isSameCopy ? local.expiresAt : null),
    dirty: kept === local || (!trustsRemote && formFingerprint(merged.form) !== formFingerprint(remote.form)),
    formerIds: [...new Set([...(local.formerIds ?? []), local.id, remote.id])].filter(id => id !== kept.id),
  }
}
