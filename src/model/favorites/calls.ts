/** What keeps favourites and browse history of an account alike on all its phones. */
import { call } from '@/base/calls'
import type { ClearAllAnswer } from '../system-settings/settings-answers'

/** A school or a service. */
export type ContentType = 'institution' | 'hub'

interface Kept {
  type: ContentType
  id: number | string
}

/** The server keeps the whole record of the phone, and reads no more of it than this. Times are in ms. */
export interface KeptFavorite extends Kept {
  favoritedAt: number
}
export interface KeptView extends Kept {
  viewedAt: number
}
/** Something that was taken out of a list since the last sync. */
export interface ContentRecordTombstone extends Kept {
  id: string
  removedAt: number
}

export interface ContentRecordSyncPayload {
  favorites: KeptFavorite[]
  history: KeptView[]
  removedFavorites: ContentRecordTombstone[]
  removedHistory: ContentRecordTombstone[]
  /** The history has just been cleared, at `historyClearedAt`. */
  clearHistory: boolean
  historyClearedAt: number
}

interface ContentListsAnswer {
  /** As all phones have them together; left out when this phone has them so. */
  favorites?: object[]
  history?: object[]
  historyClearedAt: number
  /** When staff have last emptied the lists of everybody. */
  contentRecordsWipedAt: number
}

export const syncContentLists = call<ContentRecordSyncPayload, ContentListsAnswer>('POST', '/user/content-records/sync')
export const clearAllContentLists = call<{ confirm: true }, ClearAllAnswer>('POST', '/admin/clear-all-content-records')
