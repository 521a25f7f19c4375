/** Pictures: what they measure, smaller copies, and keeping one in the phone's album. */
import { clamp } from '@/base/numbers'
import { scaleToFit } from '@/base/picture-size'
import { getCachedSystemInfo } from '../device/system'
import { PhoneFailure } from '../failure'
import { withPrompt } from '../device/app-state'
import { readFile, writeTemporaryFile } from '../storage/files'
import { drawPicture } from './canvas'

interface ImageInfo {
  /** As the picture is seen, upright. */
  width: number
  height: number
  /** "image/jpeg" */
  type: string
  /** Bytes. */
  size: number
}

export interface Compression {
  /** 0 to 100; 80 by default. */
  quality?: number
  /** The picture is made narrower than this, never wider than it was. Of a panorama it is the height. */
  width?: number
  /** The same for its longer side. A long picture, such as a timetable in one piece, stays readable. */
  longestSide?: number
}

/** For uploads where details don't matter. */
export const SMALL_COPY: Compression = { quality: 80, longestSide: 1920 }

/** Takes the path of a file or a web address. */
export async function imageInfo(path: string): Promise<ImageInfo> {
  const blob = await readPicture(path)
  const { naturalWidth: width, naturalHeight: height } = await decodePicture(blob)
  return { width, height, type: blob.type, size: blob.size }
}

/** Gives the path of a smaller JPEG, or `path` itself when there is nothing to gain. */
export async function compressImage(path: string, options: Compression): Promise<string> {
  const blob = await readPicture(path)
  const smaller = await compressPicture(blob, options)
  return smaller === blob ? path : writeTemporaryFile(smaller, 'jpg')
}

/** Gives `blob` itself when the copy would not be smaller, and others can show it as it is. */
export async function compressPicture(blob: Blob, { quality = 80, ...bounds }: Compression): Promise<Blob> {
  const picture = await decodePicture(blob)
  const { naturalWidth, naturalHeight } = picture
  const scale = scaleToFit(naturalWidth, naturalHeight, bounds)
  const smaller = await drawPicture(picture, {
    quality: clamp(quality, 0, 100) / 100,
    width: naturalWidth * scale,
    height: naturalHeight * scale,
  })
  return smaller.size < blob.size || !(await isCommonKind(blob)) ? smaller : blob
}

/** JPEG, PNG, WebP or GIF, whatever its name says. A phone may know more kinds than servers and other phones do. */
async function isCommonKind(blob: Blob): Promise<boolean> {
  const start = new TextDecoder('latin1').decode(await blob.slice(0, 12).arrayBuffer())
  return /^(\xff\xd8\xff|\x89PNG|GIF8|RIFF.{4}WEBP)/s.test(start)
}

/**
 * A browser has no album. An iPhone's share menu has one; elsewhere the picture goes to the downloads. False when the
 * person closes that menu.
 */
export async function saveImageToAlbum(path: string): Promise<boolean> {
  const blob = await readPicture(path)
  const name = `Tarnwell ${new Date().toISOString().slice(0, 19).replaceAll(/\D/g, '')}.${extensionOf(blob)}`
  const files = [new File([blob], name, { type: blob.type })]
  if (getCachedSystemInfo().platform === 'ios' && navigator.canShare?.({ files })) {
    try {
      await withPrompt(() => navigator.share({ files }))
      return true
    } catch (error) {
      if (error instanceof DOMException && error.name === 'AbortError') return false
      // The menu opens only soon after a tap, and a large picture may have taken longer.
    }
  }
  const link = document.createElement('a')
  link.href = URL.createObjectURL(blob)
  link.download = name
  link.click()
  setTimeout(() => URL.revokeObjectURL(link.href), 60_000)
  return true
}

function extensionOf(picture: Blob): string {
  return /^image\/(\w+)/.exec(picture.type)?.[1]?.replace('jpeg', 'jpg') ?? 'jpg'
}

async function readPicture(path: string): Promise<Blob> {
  if (!/^(https?|blob|data):/.test(path)) return readFile(path)
  const answer = await fetch(path).catch(() => null)
  if (!answer?.ok) throw new PhoneFailure(`getImageInfo:fail ${answer ? `status ${answer.status}` : 'not reachable'}`)
  return answer.blob()
}

export async function decodePicture(blob: Blob): Promise<HTMLImageElement> {
  const picture = new Image()
  picture.src = URL.createObjectURL(blob)
  try {
    await picture.decode()
    return picture
  } catch {
    throw new PhoneFailure('getImageInfo:fail not a picture that this phone can show')
  } finally {
    URL.revokeObjectURL(picture.src)
  }
}
