/** Where the files lie, for the page and for the worker. */
import { tableNamed, type Row } from './database'

export interface StoredFile extends Row {
  data: Blob
  savedAt: number
}

export const fileTable = tableNamed<StoredFile>('tarnwell-files')
