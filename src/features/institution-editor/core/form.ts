/** The school as it is being edited: what was loaded, with the fields of every section's store laid over it. */
import { computed, shallowRef, type ComputedRef } from 'vue'
import { isSameValue } from '@/base/changes'
import { toList, toNumber, toRecord } from '@/base/fields'
import { createEmptyInstitutionContent, type InstitutionRecord } from '@/model/institution/institution'
import { readInstitution } from '@/model/institution/read-institution'
import { computeInstitutionFieldChanges } from '@/model/institution/audit/institution-changes'
import { GALLERY_FIELDS, layContentChangesOver } from '@/model/institution/audit/newer-version'
import { copyValue } from '@/phone/storage/copy-value'
import type { FormEdits } from '@/ui/forms/kept/form-edits'
import type { EditorStore, StoredVersions } from './editor-store'

/** What is on its way from this phone. It replaces nothing. */
export const RUNNING_UPLOADS: readonly string[] = [
  'galleryUploads',
  'galleryVideoUpload',
  'introUploads',
] satisfies (keyof InstitutionRecord)[]

const NEVER_SAVED = ['whatsapp', 'salesCount', 'seatLockDeposit', 'seatLockDepositEnabled', ...RUNNING_UPLOADS]

interface Section {
  content: ComputedRef<InstitutionRecord>
  /** Each section has its own, so that a keystroke compares only one of them anew. */
  snapshot: ComputedRef<string>
}

export function createForm() {
  const stores: EditorStore[] = []
  const sections: Section[] = []
  const loaded = shallowRef<InstitutionRecord>({})
  const versions = shallowRef<StoredVersions>({ published: null, draft: null })
  const snapshots = computed(() => sections.map(section => section.snapshot.value))
  /** The snapshots of what the server has. */
  const saved = shallowRef<readonly string[]>([])
  /** The same as a record, to tell what this person has changed since. */
  let savedContent: InstitutionRecord = {}
  const isChanged = (index: number) => saved.value.length > 0 && snapshots.value[index] !== saved.value[index]

  const content = computed<InstitutionRecord>(() => ({
    ...Object.assign({}, loaded.value, ...sections.map(section => section.content.value)),
    classSize: 0,
    classType: '',
    reviewCount: toNumber(loaded.value.reviewCount) ?? 0,
    reviews: toList(loaded.value.reviews),
    category: 'english',
  }))

  const localDrafts = (): InstitutionRecord => Object.assign({}, ...stores.map(store => store.localDrafts?.()))

  function markAsSaved(): void {
    saved.value = snapshots.value
    savedContent = copyValue(content.value)
  }

  function fillForm(record: InstitutionRecord, stored: StoredVersions): void {
    versions.value = stored
    loadStores(record)
    markAsSaved()
  }

  function loadStores(record: InstitutionRecord): void {
    loaded.value = withoutNeverSaved({ ...createEmptyInstitutionContent(), ...record })
    const own = copyValue(record)
    for (const store of stores) store.load(own, versions.value)
  }

  return {
    stores: stores as readonly EditorStore[],
    versions,
    /** The whole school as it would be saved now. */
    content,
    snapshots,
    /** Something differs from what was last loaded or saved. */
    isDirty: computed(() => sections.some((_, index) => isChanged(index))),

    /** Where two stores give the same field, the later one wins. */
    add<Store extends EditorStore>(store: Store): Store {
      const own = computed(() => store.content())
      stores.push(store)
      sections.push({ content: own, snapshot: computed(() => JSON.stringify([own.value, store.localDrafts?.()])) })
      return store
    },

    fillForm,

    /**
     * What others have saved meanwhile comes into the form beside what this person has changed, which is unsaved from then on.
     * Sections that nobody else has touched stay as they are, with whatever is open or being recorded there. Gives the names
     * of what both have written differently: there, this person's words stay.
     */
    takeNewer(record: InstitutionRecord, stored: StoredVersions): string[] {
      const newer = { ...createEmptyInstitutionContent(), ...copyValue(record) }
      const own = { ...copyValue(content.value), ...localDrafts() }
      const merged = layContentChangesOver(newer, savedContent, own)
      versions.value = stored
      loaded.value = withoutNeverSaved(merged)
      const hasChanged = (names: readonly string[], since: InstitutionRecord) =>
        names.some(name => !isSameValue(toRecord(merged)[name], toRecord(since)[name]))
      const names = sections.map(section => Object.keys(section.content.value))
      stores.forEach((store, index) => hasChanged(names[index]!, own) && store.load(copyValue(merged), stored))
      saved.value = snapshots.value.map((snapshot, index) => (hasChanged(names[index]!, newer) ? '' : snapshot))
      const theirs = layContentChangesOver(own, savedContent, newer)
      savedContent = newer
      return computeInstitutionFieldChanges(theirs, merged).map(({ label }) => label)
    },

    /** `markSaved` is for when the server has taken it. What was edited in between still counts as unsaved then. */
    buildContent() {
      const built = snapshots.value
      const sent = copyValue(content.value)
      const markSaved = () => {
        saved.value = built
        savedContent = copyValue(sent)
      }
      return { content: sent, markSaved }
    },

    /** For what arrives after the load, such as a library: it is no edit, so that just opening the page saves nothing. */
    withoutCountingAsEdit(change: () => void): void {
      const wasChanged = sections.map((_, index) => isChanged(index))
      change()
      saved.value = saved.value.map((before, index) => (wasChanged[index] ? before : snapshots.value[index]!))
    },

    /** The fields that the server doesn't have as they are, and how it has them; null when there are none. */
    unsavedFields(): FormEdits<InstitutionRecord> | null {
      const names = sections.flatMap((section, index) => (isChanged(index) ? Object.keys(section.content.value) : []))
      const [present, before] = [toRecord(content.value), toRecord(savedContent)]
      const changed = names.filter(name => !isSameValue(present[name], before[name]))
      const ofGallery = changed.some(name => GALLERY_FIELDS.includes(name)) ? GALLERY_FIELDS : []
      const fields = { ...pick(content.value, [...changed, ...ofGallery]), ...localDrafts() }
      return Object.keys(fields).length > 0 ? { fields, before: pick(savedContent, Object.keys(fields)) } : null
    },

    /** Brings back what `unsavedFields` gave, as edits. What others have changed beside them stays. */
    restoreFields({ fields, before }: FormEdits<InstitutionRecord>): void {
      const present = { ...content.value, ...localDrafts() }
      // An earlier version of the app may have kept them.
      loadStores(readInstitution(layContentChangesOver(present, { ...present, ...before }, { ...present, ...fields })))
    },
  }
}

const withoutNeverSaved = (record: InstitutionRecord): InstitutionRecord =>
  Object.fromEntries(Object.entries(record).filter(([name]) => !NEVER_SAVED.includes(name)))

const pick = (record: InstitutionRecord, names: readonly string[]): InstitutionRecord =>
  Object.fromEntries(Object.entries(record).filter(([name]) => names.includes(name)))
