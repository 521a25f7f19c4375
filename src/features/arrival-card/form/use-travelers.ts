/** Which traveler is on the page: when it is shown, when one is added or chosen, and when it is left. */
import { computed, watch } from 'vue'
import { latestOnly } from '@/base/latest'
import { getAppLocale } from '@/locale/lookup'
import {
  blankMdacForm,
  emptyMdacForm,
  isDefaultTravelerLabel,
  MDAC_FIELDS,
  MDAC_IDENTITY_FIELDS,
  normalizeProfileForm,
  withoutFields,
  type MdacForm,
} from '@/model/arrival-card/form'
import { cardOfPassport } from '@/model/arrival-card/passport-holder'
import { formFingerprint } from '@/model/arrival-card/profile-merge'
import {
  canAddAnotherMdacProfile,
  getActiveProfile,
  getProfileById,
  profileNameLines,
} from '@/model/arrival-card/profiles'
import { showToast } from '@/phone/layers/feedback'
import { onPageHide, onPageShow, onPageUnload, usePage } from '@/phone/pages'
import { flushMdacTravelersOnHide, flushMdacTravelersOnResume } from '@/records/arrival-card/cloud-flush'
import { flushPushLocalMdacTravelersToCloud, refreshMdacTravelers } from '@/records/arrival-card/cloud-sync'
import { clearLegacyMdacStorage, loadMdacDraft } from '@/records/arrival-card/drafts'
import { createMdacProfile, deleteMdacProfile } from '@/records/arrival-card/profile-changes'
import { loadMdacProfilesStore, migrateDraftToProfiles } from '@/records/arrival-card/profile-store'
import { getUserOwnerKey } from '@/session/session-store'
import { offerGuestTravelers } from '../travelers/guest-offer'
import { regFormDefaults } from './account-details'
import type { OpenForm } from './use-open-form'
import type { Steps } from './use-steps'

const PERSONAL_INPUT = ['name', 'passportNo', 'dob', 'sex', 'passportExpiry', 'email'] as const

const isOn = (flag?: string) => flag === '1' || flag === 'true'

export function useTravelers(open: OpenForm, { showStep }: Steps, isScanning: () => boolean) {
  const { form, owner, activeProfileId } = open
  const { query, look } = usePage()
  const isInvited = Boolean(query.inviteToken)
  const latestReload = latestOnly()
  /** Asked for by the address. It may only come with the server's list. */
  let wantedId = query.profileId ?? ''
  /** A traveler who goes again when nothing is added to what they began with. */
  let emptyNew: { id: string; began: MdacForm } | undefined

  const chips = computed(() =>
    open.profiles.value.flatMap(profile => {
      const { nameZh, nameEn } = profileNameLines(profile.form)
      const { name } = profile.form
      const names = getAppLocale() === 'en' ? [nameEn, name, nameZh] : [nameZh, name, nameEn]
      const label = names.find(text => text.trim() && !isDefaultTravelerLabel(text))?.trim()
      return label ? [{ id: profile.id, label, initial: [...label][0]!.toUpperCase() }] : []
    }),
  )

  // --- when the page is shown --------------------------------------------------------------------------------------------

  /** The phone's own copy stands at once; the server's follows unless the form has been touched by then. */
  async function reload(): Promise<void> {
    const isCurrent = latestReload.begin()
    if (owner.value !== getUserOwnerKey()) {
      beginForAccount()
      const hasTakenOver = !isInvited && (await offerGuestTravelers())
      if (!isCurrent()) return
      if (hasTakenOver) showStored()
    } else if (open.isNewForm()) open.save()
    else showStored()
    if (owner.value === 'anonymous') return

    const shown = { generation: open.generation.value, form: formFingerprint(form) }
    await refreshMdacTravelers(owner.value, { tries: 4, trustsEmptyList: false })
    if (!isCurrent()) return
    const isUntouched = shown.generation === open.generation.value && shown.form === formFingerprint(form)
    if (isUntouched && !open.isNewForm()) showStored()
    else open.save()
    wantedId = ''
  }

  function beginForAccount(): void {
    const isFirstShow = owner.value === ''
    migrateDraftToProfiles(getUserOwnerKey())
    open.openFor(getUserOwnerKey())
    emptyNew = undefined
    if (isInvited || (isFirstShow && isOn(query.new)))
      return open.showUnsaved({ ...blankMdacForm(), ...regFormDefaults() })
    showStored()
    const isEmpty = PERSONAL_INPUT.every(field => !form[field].trim())
    if (isFirstShow && isOn(query.markEmpty) && isEmpty) emptyNew = { id: activeProfileId.value, began: { ...form } }
  }

  function showStored(): void {
    const store = migrateDraftToProfiles(owner.value)
    const wanted = getProfileById(store, wantedId)
    if (wanted) wantedId = ''
    const traveler = wanted ?? getActiveProfile(store)
    if (traveler) return open.showTraveler(traveler)
    const fresh = normalizeProfileForm(loadMdacDraft(owner.value), { ...emptyMdacForm(), ...regFormDefaults() })
    if (activeProfileId.value || formFingerprint(fresh) !== formFingerprint(form))
      open.showUnsaved(fresh, { stays: false })
  }

  function openTraveler(id: string): void {
    const traveler = getProfileById(loadMdacProfilesStore(owner.value), id)
    if (traveler) open.showTraveler(traveler)
    else showStored()
  }

  onPageShow(() => {
    clearLegacyMdacStorage()
    void reload()
  })
  watch(getUserOwnerKey, () => look.front && void reload())

  // --- adding and switching ----------------------------------------------------------------------------------------------

  function saveCurrent(): void {
    if (open.isTouched() || form.name || form.passportNo) open.save({ forceProfile: true })
  }

  /** Contact, trip and stay are the family's. A visa, and having left, are one person's. */
  function beginNextPerson({ asTraveler }: { asTraveler: boolean }): void {
    const next = withoutFields(form, [...MDAC_IDENTITY_FIELDS, 'stayStatus', 'longVisaExpiry'])
    if (asTraveler) {
      emptyNew = { id: createMdacProfile(next, owner.value).profileId, began: next }
      openTraveler(emptyNew.id)
    } else open.showUnsaved(next)
    showStep(1)
  }

  function addProfile(): void {
    saveCurrent()
    const room = canAddAnotherMdacProfile(
      loadMdacProfilesStore(owner.value),
      form,
      getAppLocale() === 'en' ? 'en' : 'zh',
    )
    const refusal = room.ok ? open.clashText.value : room.message
    if (refusal) return showToast(refusal, { duration: 3200 })
    discardEmptyNew()
    beginNextPerson({ asTraveler: true })
  }

  function switchProfile(id: string): void {
    if (id === activeProfileId.value) return
    saveCurrent()
    discardEmptyNew()
    openTraveler(id)
    showStep(1)
  }

  /** Families photograph their passports one after another, and not every time on a new card. */
  function turnToHolder(passport: MdacForm): void {
    const ownId = open.findOwn()?.id
    const others = loadMdacProfilesStore(owner.value).profiles.filter(({ id }) => id !== ownId)
    const card = cardOfPassport(passport, form, others)
    if (card === 'open') return
    if (card !== 'new') return switchProfile(card.id)
    saveCurrent()
    beginNextPerson({ asTraveler: false })
  }

  /** True when the traveler on the page was deleted. */
  function discardEmptyNew(): boolean {
    if (!emptyNew?.id || emptyNew.id !== activeProfileId.value) return false
    const { id, began } = emptyNew
    emptyNew = undefined
    // By what is stored: another page may have filled this traveler in.
    const stored = open.findOwn()?.form ?? form
    if (MDAC_FIELDS.some(field => form[field] !== began[field] || stored[field] !== began[field])) return false
    deleteMdacProfile(id, owner.value)
    return true
  }

  // --- when the page is left ---------------------------------------------------------------------------------------------

  onPageHide(() => {
    latestReload.cancel()
    open.save()
    // Whoever looks up a passport number elsewhere must not come back to the form of somebody who has one.
    if (!isScanning() && discardEmptyNew()) open.goOnUnsaved()
    void flushMdacTravelersOnHide()
    void flushMdacTravelersOnResume()
    void flushPushLocalMdacTravelersToCloud(owner.value)
  })
  onPageUnload(discardEmptyNew)

  return { chips, addProfile, switchProfile, beginNextPerson, turnToHolder }
}

export type Travelers = ReturnType<typeof useTravelers>
