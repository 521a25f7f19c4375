import { expect, test, vi } from 'vitest'
import { PhoneFailure } from '@/phone/failure'
import { navigations } from '@/phone/testing/pages'
import { isMediaPickCancelled, openImageCropper, pickAndCropImages, rejectMediaPick } from './pick'

vi.mock('@/phone/pages', () => import('@/phone/testing/pages'))
vi.mock('@/phone/capture/pickers', () => ({ chooseImages: async () => [{ path: 'a.jpg' }, { path: 'b.jpg' }] }))

test('who changes their mind hears nothing of it', async () => {
  const cancelled = [null, '', 'chooseFile:fail cancel', '未选择视频', new PhoneFailure('chooseImage:fail')]
  for (const error of cancelled) expect(isMediaPickCancelled(error), String(error)).toBe(true)
  const failed = ['视频最长 60 秒', new PhoneFailure('chooseImage:fail no memory')]
  for (const error of failed) expect(isMediaPickCancelled(error), String(error)).toBe(false)

  const wordsFor = (error: unknown) => Promise.reject(error).catch(error => rejectMediaPick(error, '无法选择图片'))
  await expect(wordsFor('chooseFile:fail cancel')).rejects.toMatchObject({ code: 'MEDIA_PICKER_CANCELLED' })
  await expect(wordsFor(new PhoneFailure('writeFile:fail quota'))).rejects.toThrow('无法选择图片')
  await expect(wordsFor(new PhoneFailure('视频最长 60 秒'))).rejects.toThrow('视频最长 60 秒')
})

test('a crop page that closes without a picture ends the series', async () => {
  await expect(openImageCropper('a&b.jpg', 'book')).rejects.toMatchObject({ code: 'MEDIA_PICKER_CANCELLED' })
  expect(navigations).toEqual(['push /subPkg/avatar-crop/avatar-crop?src=a%26b.jpg&mode=book'])
  expect(await pickAndCropImages()).toEqual([])
})
