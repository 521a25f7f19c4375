/** Where the files lie, for the page and for the worker. */
import { openTable, type Row, type Table } from './database'

export interface StoredFile extends Row {
  data: Blob
  savedAt: number
}

let table: Promise<Table<StoredFile>> | undefined

export function fileTable(): Promise<Table<StoredFile>> {
  table ??= openTable<StoredFile>('tarnwell-files').catch(error => {
    table = undefined
    throw error
  })
  return table
}
