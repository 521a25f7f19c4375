/*
 * Uploads a picture of a service through the shared uploader and hands it a way through the API to
 * fall back on.
 */
import { appendQueryParams } from '@/api/query'
import { uploadFileToApi, uploadMediaDirectOrFallback } from '@/media/upload/upload-core'
import { sendServicePicture } from '@/model/media/calls'

/** Resolves with the `url` that records keep of the picture. */
export async function uploadHubImage(filePath: string, { module = '' }: { module?: string } = {}) {
  const path = appendQueryParams(sendServicePicture.path, { module })
  return uploadMediaDirectOrFallback({
    kind: 'hub-image',
    filePath,
    // Only this way carries the module, in the query of its path.
    fallback: onProgress => uploadFileToApi(path, { filePath, onProgress }),
  })
}
