/**
 * The list merges travelers who have one passport number, or one name and no number. A family's numbers often differ
 * by one digit, and one name may begin like another: a keystroke must not make one person out of two.
 */
import { blankMdacForm, type MdacForm } from './form'
import { isSamePerson } from './passport-holder'
import { travelerIdentityKey } from './profile-merge'
import type { MdacProfile } from './profiles'

interface Situation {
  profiles: readonly MdacProfile[]
  /** The traveler whom the form belongs to, if it is saved already. */
  own?: MdacProfile
  isTyping?: boolean
}

function findLookAlike(form: MdacForm, { profiles, own, isTyping }: Situation): MdacProfile | undefined {
  const identity = travelerIdentityKey(form)
  if (!identity || (own && identity === travelerIdentityKey(own.form))) return undefined
  return profiles.find(
    other => travelerIdentityKey(other.form) === identity && (isTyping || !isSamePerson(form, other.form)),
  )
}

/** `storable` is the form without what would merge it into `lookAlike`. */
export function keepApart(form: MdacForm, situation: Situation): { storable: MdacForm; lookAlike?: MdacProfile } {
  const lookAlike = findLookAlike(form, situation)
  if (!lookAlike) return { storable: form }
  const { passportNo, name, nameZh, nameEn } = situation.own?.form ?? blankMdacForm()
  const withOldNumber = { ...form, passportNo }
  const storable = findLookAlike(withOldNumber, situation) ? { ...withOldNumber, name, nameZh, nameEn } : withOldNumber
  return { storable, lookAlike }
}
