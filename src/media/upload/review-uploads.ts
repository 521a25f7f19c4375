/** Pictures, videos and voices of reviews. */
import { sleepMs } from '@/base/timers'
import { localText } from '@/locale/lookup'
import { sendReviewFile, sendReviewVoice } from '@/model/media/calls'
import { extensionOf } from '@/phone/storage/file-paths'
import { findExistingLocalAudioPath } from '../cache/local-files'
import {
  isConnectionFailure,
  risingProgress,
  tellingWhich,
  uploadFileToApi,
  uploadMediaDirectOrFallback,
  type OnProgress,
} from './upload-core'

export const uploadReviewImage = (filePath: string) =>
  tellingWhich('image', () => uploadWithOneRetry('image', filePath, 90_000))
export const uploadReviewVideo = (filePath: string, onProgress?: OnProgress, signal?: AbortSignal) =>
  tellingWhich('video', () => uploadWithOneRetry('video', filePath, 180_000, risingProgress(onProgress), signal))

async function uploadWithOneRetry(
  medium: 'image' | 'video',
  filePath: string,
  timeout: number,
  onProgress?: OnProgress,
  signal?: AbortSignal,
) {
  if (!filePath) throw new Error(localText(['未选择文件', 'No file chosen']))
  const upload = () =>
    uploadMediaDirectOrFallback({
      kind: `review-${medium}`,
      filePath,
      onProgress,
      signal,
      fallback: onProgress => uploadFileToApi(sendReviewFile[medium].path, { filePath, timeout, onProgress, signal }),
    })
  try {
    return await upload()
  } catch (error) {
    if (signal?.aborted || !isConnectionFailure(error)) throw error
    await sleepMs(400)
    return upload()
  }
}

/** The answer also carries the recognised `text`, or in `asrError` why there is none. */
export async function uploadReviewAudio(path: string, format = '') {
  const filePath = await findExistingLocalAudioPath(path)
  const audioFormat = format || (['wav', 'mp3'].find(known => known === extensionOf(path)) ?? 'm4a')
  return tellingWhich('audio', () => uploadFileToApi(sendReviewVoice.path, { filePath, fields: { audioFormat } }))
}
