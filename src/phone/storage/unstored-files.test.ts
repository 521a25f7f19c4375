import { expect, test, vi } from 'vitest'
import { deleteFile, fileExists, readFile, writeTemporaryFile } from './files'
import { onStorageFailure } from './storage'

vi.mock('./file-table', () => ({
  fileTable: { get: async () => undefined, change: () => Promise.reject(new Error('full')) },
}))

test('what was just chosen or recorded can be sent from a phone that has no room for it, which is told', async () => {
  const told = vi.fn()
  onStorageFailure(told)
  const path = await writeTemporaryFile(new Blob(['voice']), 'wav')
  expect(await (await readFile(path)).text()).toBe('voice')
  expect(told).toHaveBeenCalled()
  await deleteFile(path)
  expect(await fileExists(path)).toBe(false)
})
