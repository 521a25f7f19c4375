/** Whose passport it is. A renewed one has another number, and a family's passports have much in common. */
import type { MdacForm } from './form'

const lettersOf = (text: string) => text.replace(/\s/g, '').toUpperCase()

/** As far as both forms say. */
export function isSamePerson(form: MdacForm, other: MdacForm): boolean {
  const agree = (field: 'dob' | 'nameZh') => !form[field] || !other[field] || form[field] === other[field]
  return lettersOf(form.name) === lettersOf(other.name) && agree('dob') && agree('nameZh')
}

export function findPassportHolder<Traveler extends { form: MdacForm }>(
  travelers: readonly Traveler[],
  passport: MdacForm,
): Traveler | undefined {
  const number = lettersOf(passport.passportNo)
  return (
    travelers.find(({ form }) => number !== '' && lettersOf(form.passportNo) === number) ??
    travelers.find(({ form }) => passport.name !== '' && isSamePerson(form, passport))
  )
}

/** A photographed passport belongs to whoever is on the page, to somebody else in the list, or to nobody in it yet. */
export function cardOfPassport<Traveler extends { form: MdacForm }>(
  passport: MdacForm,
  open: MdacForm,
  others: readonly Traveler[],
): 'open' | 'new' | Traveler {
  const name = open.nameZh && passport.nameZh ? 'nameZh' : 'name'
  const isKnown = (field: keyof MdacForm) => open[field] !== '' && passport[field] !== ''
  const agrees = (field: keyof MdacForm) => isKnown(field) && lettersOf(open[field]) === lettersOf(passport[field])
  if (agrees('passportNo') || agrees(name)) return 'open'
  const holder = findPassportHolder(others, passport)
  if (holder) return holder
  // A single difference may be a typing error, which the passport corrects. For a name alone, only in the family's name.
  const known = ([name, 'passportNo', 'dob'] as const).filter(isKnown)
  const partsOf = (form: MdacForm) => form[name].toUpperCase().split(name === 'nameZh' ? '' : ' ')
  const givenName = partsOf(open).slice(1)
  const isOtherName = known.join() === name && !givenName.every(part => partsOf(passport).includes(part))
  return isOtherName || known.filter(field => !agrees(field)).length > 1 ? 'new' : 'open'
}
