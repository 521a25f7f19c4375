/**
 * Pictures that a person chooses, as paths of temporary files. When they change their mind, the pick rejects with the
 * code "MEDIA_PICKER_CANCELLED", and nothing needs to be said.
 */
import { toRecord, toText } from '@/base/fields'
import { localText } from '@/locale/lookup'
import { compressImage, SMALL_COPY } from '@/phone/capture/images'
import { chooseImages, type ImageChoice, type MediaSource } from '@/phone/capture/pickers'
import { pageUrl, pushPage } from '@/phone/pages'

const CANCELLED = 'MEDIA_PICKER_CANCELLED'

export function isMediaPickCancelled(error: unknown): boolean {
  const text = textOf(error)
  return (
    toRecord(error).code === CANCELLED ||
    !text ||
    /cancel|取消|未选择|^choose(image|video|media|file):fail$/i.test(text)
  )
}

/** For the end of a pick that failed: `.catch(error => rejectMediaPick(error, words))`. */
export function rejectMediaPick(
  error: unknown,
  words = localText(['选择失败', 'This could not be chosen. Please try again']),
): never {
  if (isMediaPickCancelled(error)) throw cancelled()
  // What a phone says to programs begins like "chooseImage:fail".
  const text = textOf(error)
  throw new Error(/^\w+:fail/.test(text) ? words : text, { cause: error })
}

function cancelled(): Error {
  return Object.assign(new Error(localText(['已取消', 'Cancelled'])), { code: CANCELLED })
}

function textOf(error: unknown): string {
  const { errMsg, message } = toRecord(error)
  return toText(errMsg) || toText(message) || toText(error)
}

async function pickImages(choice: ImageChoice): Promise<string[]> {
  const images = await chooseImages(choice).catch(error =>
    rejectMediaPick(error, localText(['无法选择图片', 'The pictures could not be chosen'])),
  )
  return images.map(({ path }) => path)
}

export async function pickImageFromCamera(): Promise<string> {
  return (await pickImages({ sources: ['camera'] }))[0]!
}

export async function pickImageFromCameraOrAlbum({ cameraOnly = false, albumOnly = false } = {}): Promise<string> {
  if (cameraOnly) return pickImageFromCamera()
  return (await pickImages({ sources: albumOnly ? ['album'] : ['camera', 'album'] }))[0]!
}

/** Smaller copies, where details don't matter. */
export function pickCompressedImages(
  count: number,
  sources?: readonly MediaSource[],
  onChosen?: () => void,
): Promise<string[]> {
  return pickImages({ count, sources, compressed: true, onChosen })
}

/**
 * The files themselves, which takes a moment where smaller copies take seconds. For whoever keeps them over a reload, and
 * puts the `smallerCopy` of each in its place.
 */
export function pickOriginalImages(count: number, onChosen?: () => void): Promise<string[]> {
  return pickImages({ count, onChosen })
}

/** Gives `path` itself when there is nothing to gain. */
export function smallerCopy(path: string): Promise<string> {
  return compressImage(path, SMALL_COPY).catch(() => path)
}

// --- cropped ---------------------------------------------------------------------------------------------------------

export type CropMode = 'circle' | 'square' | 'book'

/** Opens the crop page, and gives the path of the JPEG that it makes. */
export async function openImageCropper(path: string, mode: CropMode = 'circle'): Promise<string> {
  if (!path) throw new Error(localText(['未选择图片', 'No picture chosen']))
  let result = ''
  const page = await pushPage(pageUrl('/subPkg/avatar-crop/avatar-crop', { src: path, mode }), {
    events: { cropped: file => (result = toText(file)) },
  })
  await page?.closed
  if (!result) throw cancelled()
  return result
}

export async function pickAndCropAvatar(): Promise<string> {
  const [path] = await pickImages({})
  return openImageCropper(path!, 'circle')
}

/** Crops one after the other as book covers. A cancelled one ends the series and keeps those before it. */
export async function pickAndCropImages(max = 9): Promise<string[]> {
  const cropped: string[] = []
  for (const path of await pickImages({ count: max })) {
    try {
      cropped.push(await openImageCropper(path, 'book'))
    } catch (error) {
      if (isMediaPickCancelled(error)) break
      throw error
    }
  }
  return cropped
}
