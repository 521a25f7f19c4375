/** An account's travelers on the server. */
import { randomUUID } from 'node:crypto'
import { isRecord } from '@/base/fields'
import { blankMdacForm, MDAC_FIELDS, normalizeProfileForm, type MdacForm } from '@/model/arrival-card/form'
import { stampChangedFieldTimes, travelerIdentityKey } from '@/model/arrival-card/profile-merge'
import type { TimedForm } from '@/model/arrival-card/profiles'
import type { Documents, Stored } from '../core/documents'
import { requireRoom } from '../core/storage-bounds'
import { AssistRequests, DeletedTravelers, PrefillShares, Travelers, type Traveler } from './records'

const MAX_FIELD_LENGTH = 500
/** About 200 travelers. */
const ROOM_BYTES = 400_000
const MAX_DELETIONS = 1000

/** For `readInput`. A field that is too long is cut: refusing it would hold up the whole family's sync. */
export function mdacForm(value: unknown): MdacForm | undefined {
  if (!isRecord(value)) return undefined
  const form = normalizeProfileForm(value, blankMdacForm())
  for (const field of MDAC_FIELDS) form[field] = form[field].slice(0, MAX_FIELD_LENGTH)
  return form
}

export function timedForm(form: MdacForm, updatedAt = Date.now()): TimedForm {
  return { form, updatedAt, fieldUpdatedAt: stampChangedFieldTimes({}, form, {}, updatedAt) }
}

export function travelersOf(db: Documents, uid: number): Stored<Traveler>[] {
  const travelers = db.collection(Travelers)
  for (const { key } of travelers.find({ uid, expiresAt: { lte: Date.now() } })) deleteTraveler(db, uid, key)
  return travelers.find({ uid })
}

export function addTraveler(db: Documents, traveler: Omit<Traveler, 'key'>, key = `cloud_${randomUUID()}`): void {
  const travelers = db.collection(Travelers)
  requireRoom([...travelers.find({ uid: traveler.uid }), traveler], ROOM_BYTES)
  travelers.insert({ ...traveler, key })
}

export function deleteTraveler(db: Documents, uid: number, key: string): void {
  const travelers = db.collection(Travelers)
  const deletions = db.collection(DeletedTravelers)
  // A phone's clock may run ahead of ours.
  const deletedAt = Math.max(Date.now(), travelers.first({ uid, key })?.updatedAt ?? 0)
  travelers.delete({ uid, key })
  deletions.insert({ uid, key, deletedAt })
  const [tooOld] = deletions.find({ uid }, { order: '-id', offset: MAX_DELETIONS, limit: 1 })
  if (tooOld) deletions.delete({ uid, id: { lte: tooOld.id } })
}

/** A family's word holds for what it has handed to staff and friends, too. Whoever was listed twice is still there. */
export function forgetCopiesOf(db: Documents, { uid, form }: Traveler): void {
  const isSamePerson = (copy: Pick<Traveler, 'form'>) =>
    personKeys(copy.form).some(key => personKeys(form).includes(key))
  if (travelersOf(db, uid).some(isSamePerson)) return
  for (const copies of [db.collection(AssistRequests), db.collection(PrefillShares)]) {
    for (const copy of copies.find({ uid })) if (isSamePerson(copy)) copies.delete({ id: copy.id })
  }
}

/** The copy may be from before the passport was entered or renewed. */
function personKeys(form: MdacForm): string[] {
  return [form, { ...form, passportNo: '' }].map(travelerIdentityKey).filter(Boolean)
}

interface SentTraveler extends TimedForm {
  readonly key: string
  readonly label: string
}

/** What a phone has sent. A deleted traveler comes back only by an edit that was made after the deletion. */
export function saveSentTravelers(db: Documents, uid: number, sent: readonly SentTraveler[]): void {
  const travelers = db.collection(Travelers)
  const stored = new Map(travelers.find({ uid }).map(traveler => [traveler.key, traveler]))
  const before = stored.size
  for (const { key, label, ...copy } of sent) {
    const known = stored.get(key)
    if (known) {
      stored.set(
        key,
        travelers.update(known.id, each => Object.assign(each, { label }, mergeCopies(known, copy)))!,
      )
    } else if (db.collection(DeletedTravelers).count({ uid, key, deletedAt: { gte: copy.updatedAt } }) === 0) {
      stored.set(key, travelers.insert({ uid, key, label, ...copy, source: 'self', expiresAt: null }))
    }
  }
  if (stored.size > before) requireRoom([...stored.values()], ROOM_BYTES)
}

/**
 * Field by field, so that two phones' edits of one traveler both hold. Unlike on a phone an empty field can win: it
 * has kept the time of the value that was removed, and the newer copy decides.
 */
function mergeCopies(stored: TimedForm, sent: TimedForm): TimedForm {
  const form = { ...stored.form }
  const fieldUpdatedAt = { ...stored.fieldUpdatedAt }
  for (const field of MDAC_FIELDS) {
    const sentTime = sent.fieldUpdatedAt[field] ?? 0
    const lead = sentTime - (stored.fieldUpdatedAt[field] ?? 0) || sent.updatedAt - stored.updatedAt
    if (lead <= 0) continue
    form[field] = sent.form[field]
    if (sentTime) fieldUpdatedAt[field] = sentTime
  }
  return { form, fieldUpdatedAt, updatedAt: Math.max(stored.updatedAt, sent.updatedAt) }
}
