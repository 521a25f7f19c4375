/** The form on the page: whose it is, and how each change reaches the draft and that traveler. */
import { localText, t } from '@/locale/lookup'
import { reactive, ref, shallowRef } from 'vue'
import { emptyMdacForm, hasMdacPersonalData, MDAC_FIELDS, type MdacForm } from '@/model/arrival-card/form'
import { isMdacPersonalComplete } from '@/model/arrival-card/form-checks'
import { formFingerprint } from '@/model/arrival-card/profile-merge'
import {
  getActiveProfile,
  getProfileById,
  type MdacProfile,
  type MdacProfileStore,
} from '@/model/arrival-card/profiles'
import { showToast } from '@/phone/layers/feedback'
import { onPageUnload } from '@/phone/pages'
import { schedulePushLocalMdacTravelersToCloud } from '@/records/arrival-card/cloud-sync'
import { saveMdacDraft, unfinishedForms } from '@/records/arrival-card/drafts'
import {
  createMdacProfile,
  setActiveMdacProfile,
  upsertActiveProfileForm,
} from '@/records/arrival-card/profile-changes'
import { loadMdacProfilesStore } from '@/records/arrival-card/profile-store'
import { passportRule, type FormChanges } from './input-rules'
import { keepApart } from './look-alikes'

const PUSH_AFTER_EDIT_MS = 500
const PUSH_AFTER_TYPING_MS = 280

export function useOpenForm() {
  const form = reactive(emptyMdacForm())
  /** Everything is read and written under this key, also when another account has signed in since. */
  const owner = ref('')
  const profiles = shallowRef<readonly MdacProfile[]>([])
  /** "" while the form is not a saved traveler. */
  const activeProfileId = ref('')
  /** Rises whenever another person's form comes onto the page. */
  const generation = ref(0)
  /** Says why the form can't be saved as it stands. */
  const clashText = ref('')
  /** The form as it is stored, in the traveler or else in the draft. */
  let saved = emptyMdacForm()
  let isNew = false
  let isTouched = false
  let isTyping = false
  let isClosed = false
  onPageUnload(() => (isClosed = true))

  function show(shown: MdacForm, id: string, isAnotherPerson: boolean): void {
    Object.assign(form, shown)
    saved = { ...shown }
    activeProfileId.value = id
    profiles.value = loadMdacProfilesStore(owner.value).profiles
    clashText.value = ''
    isNew = false
    if (!isAnotherPerson) return
    isTouched = false
    isTyping = false
    generation.value++
  }

  function showTraveler({ id, form: stored }: MdacProfile): void {
    show(stored, id, id !== activeProfileId.value)
    setActiveMdacProfile(id, owner.value)
    saveMdacDraft(stored, owner.value)
  }

  /** With `stays`, no stored traveler takes its place when the page is shown again. */
  function showUnsaved(shown: MdacForm, { stays = true } = {}): void {
    show(shown, '', true)
    isNew = stays
  }

  /** The traveler is no longer stored, and the form stands as it was. */
  function goOnUnsaved(): void {
    show({ ...form }, '', false)
    isTouched = false
    isNew = true
  }

  /** The id may have changed in a sync, and a draft may have been made a traveler by another page. */
  function findOwn(store = loadMdacProfilesStore(owner.value)): MdacProfile | undefined {
    const id = activeProfileId.value
    if (id) return getProfileById(store, id) ?? store.profiles.find(({ formerIds }) => formerIds?.includes(id))
    return store.profiles.find(profile => formFingerprint(profile.form) === formFingerprint(saved))
  }

  /** Writes only the fields that were changed here, and takes over what a sync has changed in the others. */
  function save({ forceProfile = false } = {}): void {
    if (forceProfile) isTyping = false
    const store = loadMdacProfilesStore(owner.value)
    const own = findOwn(store)
    const changed = MDAC_FIELDS.filter(field => form[field] !== saved[field])
    profiles.value = store.profiles
    if (!own && !isNew && changed.length === 0) return

    const edited = { ...(own?.form ?? form), ...Object.fromEntries(changed.map(field => [field, form[field]])) }
    const { storable, lookAlike } = keepApart(edited, { profiles: store.profiles, own, isTyping })
    tellOfClash(isTyping ? undefined : lookAlike)
    if (!activeProfileId.value) unfinishedForms.remove(owner.value)

    const isWorthATraveler = forceProfile
      ? hasMdacPersonalData(edited)
      : isMdacPersonalComplete(edited, passportRule(edited))
    if (own && changed.length === 0) takeOver(store, own)
    else if (own) takeOver(writeTraveler(store, own, storable))
    else if (isWorthATraveler) takeOver(createMdacProfile(storable, owner.value).store)
    else keepAsDraft(edited, changed.length > 0)
    // What was held back stays on the page, and counts as changed until it can be saved.
    if (lookAlike) Object.assign(form, edited)
    if (changed.length > 0 && activeProfileId.value) saveMdacDraft(saved, owner.value)
  }

  function writeTraveler(store: MdacProfileStore, own: MdacProfile, storable: MdacForm): MdacProfileStore {
    if (store.activeId !== own.id) setActiveMdacProfile(own.id, owner.value)
    const written = upsertActiveProfileForm(storable, owner.value)
    schedulePushLocalMdacTravelersToCloud(owner.value, PUSH_AFTER_EDIT_MS)
    return written
  }

  function takeOver(store: MdacProfileStore, traveler = getActiveProfile(store)!): void {
    Object.assign(form, traveler.form)
    saved = traveler.form
    activeProfileId.value = traveler.id
    profiles.value = store.profiles
    isNew = false
  }

  function keepAsDraft(draft: MdacForm, hasChanged: boolean): void {
    saved = draft
    activeProfileId.value = ''
    isNew = true
    if (hasChanged) saveMdacDraft(draft, owner.value)
    if (isTouched || draft.name.trim() || draft.passportNo) unfinishedForms.write(draft, owner.value)
  }

  function tellOfClash(lookAlike?: MdacProfile): void {
    const text = lookAlike ? clashTextOf(lookAlike) : ''
    if (text && text !== clashText.value) showToast(text, { duration: 3200 })
    clashText.value = text
  }

  /** For the first show, and for another account. A form that was left unfinished joins the list. */
  function openFor(newOwner: string): void {
    owner.value = newOwner
    const unfinished = unfinishedForms.read(newOwner)
    if (unfinished) {
      showUnsaved(unfinished)
      save({ forceProfile: true })
    }
    showUnsaved(emptyMdacForm(), { stays: false })
  }

  function edit(changes: FormChanges, options?: { forceProfile: boolean }): void {
    isTouched = true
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
    activeProfileId,
    generation,
    clashText,
    isNewForm: () => isNew,
    isTouched: () => isTouched,
    openFor,
    showTraveler,
    showUnsaved,
    goOnUnsaved,
    findOwn,
    save,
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
