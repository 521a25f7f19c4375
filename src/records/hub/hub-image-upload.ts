import { appendQueryParams } from '@/api/query'
import { uploadFileToApi, uploadMediaDirectOrFallback } from '@/media/upload/upload-core'

/** Resolves with the `url` that records keep of the picture. */
export async function uploadHubImage(filePath: string, { module = '' }: { module?: string } = {}) {
  const path = appendQueryParams('/admin/hub/image/upload', { module })
  return uploadMediaDirectOrFallback({
    kind: 'hub-image',
    filePath,
    fallback: onProgress => uploadFileToApi(path, { filePath, onProgress }),
  })
}
