import type { InstitutionRecord } from '@/model/institution/institution'
import type { GuideField } from '../guide/guide-steps'

/** The versions beside the one that is edited. Both are null while only the seed of a list is shown. */
export interface StoredVersions {
  published: InstitutionRecord | null
  draft: InstitutionRecord | null
}

type GuideRules = Partial<Record<GuideField, () => boolean>>

/**
 * What the editor asks of the store of each section. A store holds its fields of the school and the actions on them;
 * drafts of dialogs, open rows and timers of the view belong to its components. It uses no page hooks and never saves.
 */
export interface EditorStore {
  /** Takes its fields from the record as it is stored, without changing or keeping a part of it that it will change. */
  load(content: InstitutionRecord, versions: StoredVersions): void
  /** Its fields as they are saved, without side effects. What no store gives is saved as it was loaded. */
  content(): InstitutionRecord

  /** Uploads what lies only on this phone. It tells of its own failures; the save goes on without that file. */
  beforeSave?(): Promise<void>
  /** While a save leaves something out, such as a file before its upload: its fields with that in them, for `load`. */
  localDrafts?(): InstitutionRecord | null
  /** After `beforeSave`: what could not be uploaded, as a toast. Nothing is handed in or published without it. */
  leftBehind?(): string
  /** Why saving by hand would leave out what somebody has entered, as a toast; "" when it won't. It leads to the place. */
  refuseSave?(): string
  /** Why families could not do with it what it offers, as a toast, asked before a submission and a publication. It leads to the place. */
  refuseRelease?(): string
  /** What families will miss, as the beginning of the question before a submission and a publication; "" for nothing. */
  lacking?(): string
  /** Why the school can't be published right now, as a toast; "" when it can. */
  refusePublish?(): string

  /** A step of the guide is empty when any store says so. */
  isEmpty?: GuideRules
  /** Which of the steps marked `onOffer` the guide has for this person. */
  offers?: GuideRules

  /** Each time the page comes to the front for somebody who may edit. The first time, the school is still loading. */
  onShow?(isFirst: boolean): void
  /** The page has been left. */
  dispose?(): void
}
