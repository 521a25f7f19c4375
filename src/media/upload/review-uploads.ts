/** Pictures, videos and voices of reviews. */
import { ApiError } from '@/api/api-error'
import { sleepMs } from '@/base/timers'
import { localText } from '@/locale/lookup'
import { extensionOf } from '@/phone/storage/file-paths'
import { findExistingLocalAudioPath } from '../cache/local-files'
import { isConnectionFailure, uploadFileToApi, uploadMediaDirectOrFallback } from './upload-core'

const MEDIA_NAMES = { image: ['图片', 'photo'], video: ['视频', 'video'], audio: ['语音', 'voice'] } as const

export const uploadReviewImage = (filePath: string) =>
  tellingWhich('image', () => uploadWithOneRetry('image', filePath, 90_000))
export const uploadReviewVideo = (filePath: string) =>
  tellingWhich('video', () => uploadWithOneRetry('video', filePath, 180_000))

/** A review has up to eight files. When the network fails, the message names the one that didn't get through. */
async function tellingWhich<Answer>(medium: keyof typeof MEDIA_NAMES, upload: () => Promise<Answer>): Promise<Answer> {
  try {
    return await upload()
  } catch (error) {
    // With a status, something has answered, and its words say more.
    if (!isConnectionFailure(error) || (error as ApiError).statusCode) throw error
    const [zh, en] = MEDIA_NAMES[medium]
    const words = localText([
      `${zh}上传失败，请检查网络后重试`,
      `The ${en} could not be uploaded. Check your network and try again`,
    ])
    throw new ApiError(words, { raw: error })
  }
}

async function uploadWithOneRetry(medium: 'image' | 'video', filePath: string, timeout: number) {
  if (!filePath) throw new Error(localText(['未选择文件', 'No file chosen']))
  const upload = () =>
    uploadMediaDirectOrFallback({
      kind: `review-${medium}`,
      filePath,
      fallback: () => uploadFileToApi(`/institutions/public/review/${medium}/upload`, { filePath, timeout }),
    })
  try {
    return await upload()
  } catch (error) {
    if (!isConnectionFailure(error)) throw error
    await sleepMs(400)
    return upload()
  }
}

/** The answer also carries the recognised `text`, or in `asrError` why there is none. */
export async function uploadReviewAudio(path: string, format = '') {
  const filePath = await findExistingLocalAudioPath(path)
  const audioFormat = format || (['wav', 'mp3'].find(known => known === extensionOf(path)) ?? 'm4a')
  return tellingWhich('audio', () =>
    uploadFileToApi('/institutions/public/review/audio/upload', { filePath, fields: { audioFormat } }),
  )
}
