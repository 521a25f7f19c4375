import { expect, test, vi } from 'vitest'
import { ApiError } from '@/api/api-error'
import { showDialog, showToast } from '@/phone/layers/feedback'
import { uploadOneByOne } from './upload-one-by-one'

vi.mock('@/media/cache/disk-cache', () => ({ adoptLocalMediaFile: vi.fn().mockRejectedValue(new Error('full')) }))
vi.mock('@/phone/layers/feedback', () => ({
  showDialog: vi.fn().mockResolvedValue(false),
  showToast: vi.fn(),
  showLoading: vi.fn(),
  hideLoading: vi.fn(),
}))

const tooLarge = new ApiError('图片太大', { statusCode: 413 })
const cutOff = new ApiError('网络中断')

test.each([
  ['refused', tooLarge, ['a', 'c', 'd'], '已上传3张，第2张失败：图片太大'],
  ['cut off and given up', cutOff, ['a'], '已上传1张，第2、3、4张失败：网络中断'],
])('a picture that is %s leaves the others where they are', async (_, failure, arrived, words) => {
  const upload = async (path: string) => {
    if (path === 'b') throw failure
    return { url: `/media/${path}` }
  }
  const taken: string[] = []
  const pictures = await uploadOneByOne(['a', 'b', 'c', 'd'], upload, { onArrived: (_, path) => taken.push(path) })
  expect([taken, pictures.length]).toEqual([arrived, arrived.length])
  expect(showToast).toHaveBeenLastCalledWith(words, expect.anything())
  expect(showDialog).toHaveBeenCalledTimes(failure === cutOff ? 1 : 0)
})
