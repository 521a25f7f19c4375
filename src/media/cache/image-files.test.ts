/*
 * Checks that a picture from the web is downloaded to a file, that a phone path comes back
 * unchanged, and that failures keep a telling message.
 */
import { expect, it, vi } from 'vitest'
import { fileSize, files } from '@/phone/testing/files'
import { noNetwork, setServer } from '@/phone/testing/http'
import { downloadToTempFile, resolveImageToLocalFile } from './image-files'

vi.mock('@/phone/network/http', () => import('@/phone/testing/http'))
vi.mock('@/phone/storage/files', () => import('@/phone/testing/files'))
vi.mock('@/phone/device/system', () => import('@/phone/testing/system'))
vi.mock('@/phone/capture/images', () => ({}))

const url = 'http://media.test/a.jpg'

it('makes a file of a picture from the web, and leaves one of the phone where it is', async () => {
  setServer(() => ({ data: 'picture' }))
  const path = await resolveImageToLocalFile(url)
  expect(await files.get(path)?.text()).toBe('picture')
  expect(await fileSize(path)).toBe(7)
  // The path is handed back without a look at whether its file exists.
  expect(await resolveImageToLocalFile('_doc/b.jpg')).toBe('_doc/b.jpg')
  expect(await fileSize('_doc/gone.jpg')).toBe(0)
})

it('tells why a picture could not be had', async () => {
  // An HTTP error still resolves, only without a file, so the message is built from its status; a
  // broken connection rejects by itself and passes through.
  setServer(() => ({ status: 404 }))
  await expect(downloadToTempFile(url)).rejects.toThrow('HTTP 404')
  setServer(noNetwork)
  await expect(resolveImageToLocalFile(url)).rejects.toThrow('network error')
  await expect(resolveImageToLocalFile('')).rejects.toThrow('empty')
})
