import type { LooseRecord } from '@/base/fields'
import type { ContentType } from '@/model/favorites/calls'
import { defineCollection, defineSetting } from '../core/documents'

/** A school or a service in one of the lists, or the memory that it was taken out. */
export interface ContentEntry {
  type: ContentType
  id: string
  /** When it was added, viewed or taken out (ms). Of what several phones say, the latest holds. */
  at: number
  /** As the phone keeps it; null when it was taken out. */
  record: LooseRecord | null
}

/** Under the uid. */
export interface ContentLists {
  favorites: ContentEntry[]
  history: ContentEntry[]
  historyClearedAt: number
}

export const ContentLists = defineCollection<ContentLists>('content-lists')

/** When staff last emptied everybody's lists. What is older comes back from phones, and counts no more. */
export const ContentWipe = defineSetting('content-wipe', { at: 0 })
