import { mkdirSync, mkdtempSync, rmSync, truncateSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { afterAll, expect, test } from 'vitest'
import { checkData, databaseFile } from './data-care'
import { defineCollection, Documents } from './documents'

const Notes = defineCollection<{ text: string }>('notes')
const folder = mkdtempSync(join(tmpdir(), 'tarnwell-'))
afterAll(() => rmSync(folder, { recursive: true }))

test('a folder has one server at a time, and only a damaged database is called so', async () => {
  const db = new Documents(databaseFile(folder))
  for (let i = 0; i < 200; i++) db.collection(Notes).insert({ text: 'x'.repeat(1000) })
  expect(() => new Documents(databaseFile(folder))).toThrow('Another server')
  await db.close()
  await checkData(folder, () => {})

  truncateSync(databaseFile(folder), 100_000)
  await expect(checkData(folder, () => {})).rejects.toThrow('is damaged')
  writeFileSync(databaseFile(folder), 'not a database'.repeat(1000))
  await expect(checkData(folder, () => {})).rejects.toThrow('is damaged')

  rmSync(databaseFile(folder))
  mkdirSync(databaseFile(folder))
  await expect(checkData(folder, () => {})).rejects.toThrow(/CANTOPEN[^]*keep it/)
})
