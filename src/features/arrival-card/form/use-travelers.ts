/** Which traveler is on the page: when it is shown, when one is added or chosen, and when it is left. */
import { computed, watch } from 'vue'
import { latestOnly } from '@/base/latest'
import { getAppLocale } from '@/locale/lookup'
import {
  blankMdacForm,
  emptyMdacForm,
  hasMdacPersonalData,
  isDefaultTravelerLabel,
  MDAC_CONTACT_FIELDS,
  MDAC_FIELDS,
  MDAC_IDENTITY_FIELDS,
  onlyFields,
  withoutFields,
  type MdacForm,
} from '@/model/arrival-card/form'
import { cardOfPassport, findPassportHolder } from '@/model/arrival-card/passport-holder'
import { formFingerprint, travelerIdentityKey } from '@/model/arrival-card/profile-merge'
import {
  canAddAnotherMdacProfile,
  findCard,
  getActiveProfile,
  getProfileById,
  profileNameLines,
  type MdacProfile,
} from '@/model/arrival-card/profiles'
import { showToast } from '@/phone/layers/feedback'
import { onPageHide, onPageShow, onPageUnload, usePage, type PageQuery } from '@/phone/pages'
import { flushMdacTravelersOnHide, flushMdacTravelersOnResume } from '@/records/arrival-card/cloud-flush'
import { flushPushLocalMdacTravelersToCloud, refreshMdacTravelers } from '@/records/arrival-card/cloud-sync'
import { clearLegacyMdacStorage } from '@/records/arrival-card/drafts'
import { copyInvited, deleteMdacProfile, listBegunCard, openCard } from '@/records/arrival-card/profile-changes'
import { loadMdacProfilesStore, migrateDraftToProfiles, newMdacProfile } from '@/records/arrival-card/profile-store'
import { isSignedInAs } from '@/session/owner/owner-sync'
import { getUserOwnerKey } from '@/session/session-store'
import { offerGuestTravelers } from '../travelers/guest-offer'
import { regFormDefaults } from './account-details'
import type { OpenForm } from './use-open-form'
import type { Steps } from './use-steps'

const isOn = (flag?: string) => flag === '1' || flag === 'true'

/** Contact, trip and stay are the family's. A visa, and having left, are one person's. */
const withoutPerson = (form: MdacForm) => withoutFields(form, [...MDAC_IDENTITY_FIELDS, 'stayStatus', 'longVisaExpiry'])

export function useTravelers(open: OpenForm, { showStep }: Steps) {
  const { form, owner, card, invitation } = open
  const { query, look, isResumed } = usePage()
  const latestReload = latestOnly()
  /** Asked for by the address. It may only come with the server's list. */
  let wantedId = query.profileId ?? ''
  /** The card that stands there for want of a stored one. */
  let placeholder: MdacProfile | undefined

  /** On an invitation, the own list lends who somebody is, but not their trip. */
  function lenders(): MdacProfile[] {
    const own = invitation ? loadMdacProfilesStore().profiles : []
    return own.filter(each => !findPassportHolder(open.profiles.value, each.form))
  }

  const chips = computed(() =>
    [...open.profiles.value, ...lenders()].flatMap(profile => {
      const { nameZh, nameEn } = profileNameLines(profile.form)
      const { name } = profile.form
      const names = getAppLocale() === 'en' ? [nameEn, name, nameZh] : [nameZh, name, nameEn]
      const label = names.find(text => text.trim() && !isDefaultTravelerLabel(text))?.trim()
      return label ? [{ id: profile.id, label, initial: [...label][0]!.toUpperCase() }] : []
    }),
  )

  // --- when the page is shown --------------------------------------------------------------------------------------------

  /** The phone's own copy stands at once; the server's follows. */
  async function reload(): Promise<void> {
    const isCurrent = latestReload.begin()
    const currentOwner = invitation || getUserOwnerKey()
    if (owner.value !== currentOwner) {
      const asked = owner.value === '' ? query : {}
      owner.value = currentOwner
      begin(asked)
      const hasTakenOver = !invitation && (await offerGuestTravelers())
      if (hasTakenOver && owner.value === currentOwner) showStored()
      if (!isCurrent()) return
    } else showLatest()
    // An invitation has to know the own list, too, so that it changes nobody there.
    const account = getUserOwnerKey()
    if (!isSignedInAs(account)) return

    const shown = { generation: open.generation.value, form: formFingerprint(form) }
    await refreshMdacTravelers(account, { tries: 4, trustsEmptyList: false })
    if (!isCurrent()) return
    if (shown.generation === open.generation.value && shown.form === formFingerprint(form)) showLatest()
    else open.save()
    wantedId = ''
  }

  /** A reload, and an invitation that is opened again, go on with the card that was on the page. */
  function begin(asked: PageQuery): void {
    const store = loadMdacProfilesStore(owner.value)
    // Phones close the page while a passport is photographed. The next person has the trip again.
    const blank = isResumed ? store.blank : undefined
    const earlier = blank ?? ((invitation || isResumed) && findCard(store, store.activeId))
    if (earlier) {
      wantedId = ''
      return open.show(earlier, blank && !isOn(asked.new) ? 'at once' : undefined)
    }
    listBegunCard(owner.value)
    if (invitation || isOn(asked.new)) open.show(newMdacProfile({ ...blankMdacForm(), ...regFormDefaults() }))
    else if (isOn(asked.markEmpty)) open.show(newMdacProfile(blankMdacForm()), 'at once')
    else showStored()
  }

  /** Somebody who isn't in the list yet stays on the page. */
  function showLatest(): void {
    if (invitation) return open.save()
    const { id, updatedAt } = card.value
    const store = loadMdacProfilesStore(owner.value)
    const isBegun = updatedAt > 0 ? store.begun?.id === id : card.value !== placeholder
    if (isBegun) {
      openCard(card.value, owner.value)
      return open.save()
    }
    // In another window of the app somebody else may be the active one by now.
    const shown = findCard(store, id) ?? findPassportHolder(store.profiles, form)
    // A list drops a card that names nobody once another one is active.
    if (!shown && updatedAt > 0 && !hasMdacPersonalData(form)) return open.save()
    if (shown && shown.id !== store.activeId) openCard(shown, owner.value)
    showStored()
  }

  function showStored(): void {
    const store = migrateDraftToProfiles(owner.value)
    const wanted = getProfileById(store, wantedId)
    if (wanted) wantedId = ''
    const traveler = wanted ?? getActiveProfile(store)
    if (traveler) return showTraveler(traveler)
    if (placeholder !== card.value) {
      placeholder = newMdacProfile({ ...emptyMdacForm(), ...regFormDefaults() })
      open.show(placeholder)
    }
    // It is nobody, and makes room as soon as the list comes, also when the phone has closed the page by then.
    openCard(undefined, owner.value)
  }

  function showTraveler(traveler: MdacProfile): void {
    if (findCard({ activeId: null, profiles: [traveler] }, card.value.id)) open.takeOver(traveler)
    else open.show(traveler)
  }

  onPageShow(() => {
    clearLegacyMdacStorage()
    void reload()
  })
  watch(getUserOwnerKey, () => look.front && void reload())

  // --- adding and switching ----------------------------------------------------------------------------------------------

  /** Somebody new, with the trip of whoever is on the page. */
  const nextPerson = () => newMdacProfile(withoutPerson(form))

  function beginNextPerson(): void {
    const next = nextPerson()
    open.leave()
    open.show(next, 'at once')
    showStep(1)
  }

  function addProfile(): void {
    open.save({ forceProfile: true })
    const room = canAddAnotherMdacProfile(
      loadMdacProfilesStore(owner.value),
      form,
      getAppLocale() === 'en' ? 'en' : 'zh',
    )
    const refusal = room.ok ? open.clashText.value : room.message
    if (refusal) showToast(refusal, { duration: 3200 })
    else beginNextPerson()
  }

  function switchProfile(id: string): void {
    if (id === card.value.id) return
    const lender = lenders().find(each => each.id === id)
    if (lender) return takePerson(lender.form)
    open.leave()
    const traveler = getProfileById(loadMdacProfilesStore(owner.value), id)
    if (traveler) showTraveler(traveler)
    else showStored()
    showStep(1)
  }

  function takePerson(person: MdacForm): void {
    turnToHolder(person)
    const isTyped = (field: keyof MdacForm) => (card.value.fieldUpdatedAt[field] ?? 0) > 1
    const contact = MDAC_CONTACT_FIELDS.some(isTyped) ? [] : MDAC_CONTACT_FIELDS
    const known = [...MDAC_IDENTITY_FIELDS, ...contact].filter(field => person[field])
    open.edit(onlyFields(person, known), { forceProfile: true })
  }

  /** Families photograph their passports one after another, and not every time on a new card. */
  function turnToHolder(passport: MdacForm): void {
    const { id, fieldUpdatedAt, updatedAt } = card.value
    const others = loadMdacProfilesStore(owner.value).profiles.filter(each => each.id !== id)
    const holder = cardOfPassport(passport, form, others)
    if (holder === 'open') return
    if (holder === 'new') return beginNextPerson()
    if (travelerIdentityKey(form)) return switchProfile(holder.id)
    // The card names nobody: what was typed on it was meant for this person.
    const isLater = (field: keyof MdacForm) => (fieldUpdatedAt[field] ?? 0) > (holder.fieldUpdatedAt[field] ?? 1)
    const typed = MDAC_FIELDS.filter(field => form[field] && !MDAC_IDENTITY_FIELDS.includes(field) && isLater(field))
    const changes = onlyFields(form, typed)
    if (updatedAt > 0) deleteMdacProfile(id, owner.value)
    showTraveler(holder)
    open.edit(changes)
    showStep(1)
  }

  // --- when the page is left ---------------------------------------------------------------------------------------------

  onPageHide(() => {
    latestReload.cancel()
    open.save()
    if (invitation) copyInvited(invitation)
    void flushMdacTravelersOnHide()
    void flushMdacTravelersOnResume()
    void flushPushLocalMdacTravelersToCloud(owner.value)
  })
  onPageUnload(() => {
    open.leave()
    if (invitation) copyInvited(invitation)
  })

  return { chips, addProfile, switchProfile, nextPerson, beginNextPerson, turnToHolder }
}

export type Travelers = ReturnType<typeof useTravelers>
