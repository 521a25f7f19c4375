/** Pictures that are too large for a chat are made smaller before they are sent. */
import { ApiError } from '@/api/api-error'
import { withTimeout } from '@/base/timers'
import { localText } from '@/locale/lookup'
import { compressImage, type Compression } from '@/phone/capture/images'
import { fileSize } from '@/phone/storage/files'

/** The largest picture that somebody may choose for a chat. */
export const CHAT_IMAGE_MAX_BYTES = 10_485_760
/** The largest one that is sent. */
const IMAGE_COMPRESS_TARGET_BYTES = 2_097_152

const PASSES: readonly Compression[] = [
  { quality: 72, width: 1280 },
  { quality: 58, width: 1080 },
  { quality: 45, width: 960 },
]
const PASS_TIMEOUT_MS = 12_000

/** Rejects with the code "FILE_TOO_LARGE". */
export async function checkImageFileSize(path: string, limit = IMAGE_COMPRESS_TARGET_BYTES): Promise<void> {
  if (!path) throw new Error(localText(['未选择图片', 'No picture chosen']))
  if ((await fileSize(path)) <= limit) return
  const megabytes = `${Number((limit / 1_048_576).toFixed(1))}MB`
  const words = localText([`单张图片不能超过 ${megabytes}`, `Each picture can have up to ${megabytes}`])
  throw new ApiError(words, { code: 'FILE_TOO_LARGE' })
}

/** Gives the path of a picture that may be sent. */
export async function compressImageToLimit(path: string): Promise<string> {
  let smaller = path
  for (const pass of PASSES) {
    smaller = await compressImageOnce(smaller, pass)
    if ((await fileSize(smaller)) <= IMAGE_COMPRESS_TARGET_BYTES) break
  }
  await checkImageFileSize(smaller)
  return smaller
}

/** What can't be made smaller in time stays as it is. */
function compressImageOnce(path: string, pass: Compression): Promise<string> {
  return withTimeout(compressImage(path, pass), PASS_TIMEOUT_MS, () => 'timeout').catch(() => path)
}
