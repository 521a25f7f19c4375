import { expect, test, vi } from 'vitest'
import { ApiError } from '@/api/api-error'
import { showDialog } from '@/phone/layers/feedback'
import { askingToRetry } from './ask-to-retry'

vi.mock('@/phone/layers/feedback', () => ({ showDialog: vi.fn() }))

/** Fails as often as told. */
const uploadOf = (name: string, failures: number, error = new ApiError('cut off')) =>
  askingToRetry(async () => {
    if (failures-- > 0) throw error
    return name
  })

test('uploads that are cut off side by side ask once, and a refused one or a no ends in the failure', async () => {
  vi.mocked(showDialog).mockResolvedValue(true)
  expect(await Promise.all([uploadOf('a', 1), uploadOf('b', 1), uploadOf('c', 0)])).toEqual(['a', 'b', 'c'])
  expect(showDialog).toHaveBeenCalledTimes(1)

  await expect(uploadOf('a', 1, new ApiError('too large', { statusCode: 413 }))).rejects.toThrow('too large')
  await expect(uploadOf('a', 1, new ApiError('no such file', { code: 'FILE_GONE' }))).rejects.toThrow('no such file')
  expect(showDialog).toHaveBeenCalledTimes(1)
  vi.mocked(showDialog).mockResolvedValue(false)
  await expect(uploadOf('a', 1)).rejects.toThrow('cut off')
})
