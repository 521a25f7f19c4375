/** Pictures as files of this phone: to be measured, looked at in full, kept in its album. */
import { isWebUrl, type MediaValue } from '@/base/media-ref'
import { saveImageToAlbum as saveFileToAlbum } from '@/phone/capture/images'
import { downloadFile } from '@/phone/network/http'
import { resolveMediaDisplayUrl } from './display'

export async function downloadToTempFile(url: string): Promise<string> {
  const { statusCode, tempFilePath } = await downloadFile({ url })
  if (!tempFilePath) throw new Error(`HTTP ${statusCode}`)
  return tempFilePath
}

/** Takes whatever a picture can be shown from, and gives the path of a file. */
export async function resolveImageToLocalFile(source: MediaValue): Promise<string> {
  const found = await resolveMediaDisplayUrl(source, { requireLocal: true })
  if (!found) throw new Error(source ? 'unsupported src' : 'empty')
  return isWebUrl(found) ? downloadToTempFile(found) : found
}

/** False when the person calls it off. */
export async function saveImageToAlbum(source: MediaValue): Promise<boolean> {
  return saveFileToAlbum(await resolveImageToLocalFile(source))
}
