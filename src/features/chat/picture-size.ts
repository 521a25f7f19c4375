import { isWebUrl } from '@/base/media-ref'
import { roundHalfUp } from '@/base/numbers'
import { sendRequest } from '@/phone/network/http'
import { fileSize } from '@/phone/storage/files'

const MEGABYTE = 1_048_576

/** "512B", "2KB", "1.5M", "15M"; "" for nothing. */
export function formatFileSize(bytes: number): string {
  if (bytes <= 0) return ''
  if (bytes < 1024) return `${bytes}B`
  if (bytes < MEGABYTE) return `${roundHalfUp(bytes / 1024)}KB`
  return `${roundHalfUp(bytes / MEGABYTE, bytes < 10 * MEGABYTE ? 1 : 0)}M`
}

/** Without downloading it; 0 when it can't be told. */
export async function probePictureSize(source: string): Promise<number> {
  if (!isWebUrl(source)) return fileSize(source)
  const answer = await sendRequest({ url: source, method: 'HEAD' }).catch(() => null)
  return (answer?.statusCode === 200 && Number(answer.headers.get('content-length'))) || 0
}
