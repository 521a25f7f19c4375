/** The card on the page. It has an id before anything is typed, and each change is stored under that at once. */
import { computed, reactive, ref, shallowRef } from 'vue'
import { localText, t } from '@/locale/lookup'
import { emptyMdacForm, hasMdacPersonalData, MDAC_FIELDS, onlyFields } from '@/model/arrival-card/form'
import { isMdacPersonalComplete } from '@/model/arrival-card/form-checks'
import { keepApart } from '@/model/arrival-card/look-alikes'
import { findCard, type MdacProfile } from '@/model/arrival-card/profiles'
import { showToast } from '@/phone/layers/feedback'
import { onPageUnload, usePage } from '@/phone/pages'
import { schedulePushLocalMdacTravelersToCloud } from '@/records/arrival-card/cloud-sync'
import { invitationKey } from '@/records/arrival-card/guest-travelers'
import { changeCard, openCard, type CardChange } from '@/records/arrival-card/profile-changes'
import { loadMdacProfilesStore, newMdacProfile } from '@/records/arrival-card/profile-store'
import { passportRule, type FormChanges } from './input-rules'

const PUSH_AFTER_EDIT_MS = 500
const PUSH_AFTER_TYPING_MS = 280

/** When a card that isn't in the list joins it: with its first change, or once its personal part is complete. */
type Joins = 'at once' | 'when complete'

interface EditOptions extends Pick<CardChange, 'entered'> {
  forceProfile?: boolean
}

export function useOpenForm() {
  const { inviteToken } = usePage().query
  /** The family's own list is left alone while an inviter's people are here. */
  const invitation = inviteToken && invitationKey(inviteToken)
  const form = reactive(emptyMdacForm())
  /** Everything is read and written under this key, also when another account has signed in since. */
  const owner = ref('')
  const profiles = shallowRef<readonly MdacProfile[]>([])
  /** As it is stored. Before the first change it is only here. */
  const card = shallowRef(newMdacProfile(emptyMdacForm()))
  /** Rises whenever another person's form comes onto the page. */
  const generation = ref(0)
  /** Says why the form can't be saved as it stands. */
  const clashText = ref('')
  let joins: Joins = 'when complete'
  let isTyping = false
  let isClosed = false
  onPageUnload(() => (isClosed = true))

  function takeOver(stored: MdacProfile): void {
    card.value = stored
    Object.assign(form, stored.form)
    profiles.value = loadMdacProfilesStore(owner.value).profiles
  }

  function show(next: MdacProfile, joinsList: Joins = 'when complete'): void {
    openCard(next, owner.value)
    takeOver(next)
    joins = joinsList
    isTyping = false
    clashText.value = ''
    generation.value++
  }

  /** Writes only the fields that were changed here, and takes over what a sync has changed in the others. */
  function save({ forceProfile = false, entered }: EditOptions = {}): void {
    if (forceProfile) isTyping = false
    const store = loadMdacProfilesStore(owner.value)
    const stored = findCard(store, card.value.id) ?? card.value
    const own = store.profiles.find(each => each === stored)
    const changed = MDAC_FIELDS.filter(field => form[field] !== card.value.form[field])
    const edited = { ...stored.form, ...onlyFields(form, changed) }
    const isWorthATraveler = forceProfile
      ? hasMdacPersonalData(edited)
      : joins === 'at once' || isMdacPersonalComplete(edited, passportRule(edited))
    const { storable, lookAlike } = keepApart(edited, { profiles: store.profiles, own, isTyping })
    const joinsList = isWorthATraveler && (forceProfile || !lookAlike)
    tellOfClash(isTyping ? undefined : lookAlike)
    // Who was deleted meanwhile, perhaps in another window, comes back only with a further entry.
    if (changed.length === 0 && !(joinsList && stored === store.begun)) return takeOver(stored)
    takeOver(changeCard(stored, own || joinsList ? storable : edited, owner.value, { joins: joinsList, entered }))
    // What was held back stays on the page, and counts as changed until it can be saved.
    if (lookAlike) Object.assign(form, edited)
    if (own) schedulePushLocalMdacTravelersToCloud(owner.value, PUSH_AFTER_EDIT_MS)
  }

  function tellOfClash(lookAlike?: MdacProfile): void {
    const text = lookAlike ? clashTextOf(lookAlike) : ''
    if (text && text !== clashText.value) showToast(text, { duration: 3200 })
    clashText.value = text
  }

  /** Whoever is on the page joins the list, before somebody else comes onto it. */
  function leave(): void {
    if (card.value.updatedAt > 0) save({ forceProfile: true })
    else openCard(undefined, owner.value)
  }

  function edit(changes: FormChanges, options?: EditOptions): void {
    Object.assign(form, changes)
    save(options)
  }

  function startTyping(): void {
    isTyping = true
  }

  function stopTyping(): void {
    isTyping = false
    save()
    schedulePushLocalMdacTravelersToCloud(owner.value, PUSH_AFTER_TYPING_MS)
  }

  /** For what happens after a wait: `task` does nothing once another person is on the page, or the page is gone. */
  function whileSameTraveler<Args extends unknown[], Result>(task: (...args: Args) => Result) {
    const begunAt = generation.value
    return (...args: Args) => (begunAt === generation.value && !isClosed ? task(...args) : undefined)
  }

  return {
    form,
    owner,
    profiles,
    card,
    activeProfileId: computed(() => card.value.id),
    generation,
    clashText,
    invitation,
    show,
    takeOver,
    save,
    leave,
    edit,
    startTyping,
    stopTyping,
    whileSameTraveler,
  }
}

function clashTextOf({ form, label }: MdacProfile): string {
  const name = localText([form.nameZh || label, label])
  return t(form.passportNo ? 'arrivalForm.passportNoTaken' : 'arrivalForm.nameTaken', { name })
}

export type OpenForm = ReturnType<typeof useOpenForm>
