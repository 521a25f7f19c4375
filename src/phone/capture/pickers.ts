/**
 * What a person chooses or takes for the app. Everything arrives as temporary files; a pick that was called off rejects
 * with a text that holds "cancel".
 */
import { clamp } from '@/base/numbers'
import { PhoneFailure } from '../failure'
import { showActionSheet, showToast } from '../layers/feedback'
import { openLayer } from '../layers/open-layers'
import { writeTemporaryFile } from '../storage/files'
import { phoneText } from '../texts'
import { compressPicture, SMALL_COPY } from './images'
import { mediaText } from './media-texts'
import { pickFiles, type FileQuestion } from './pick-files'
import { describeVideo } from './videos'

export type MediaSource = 'album' | 'camera'

interface PickedFile {
  path: string
  /** Bytes. */
  size: number
}

interface PickedImage extends PickedFile {
  kind: 'image'
}

export interface PickedVideo extends PickedFile {
  kind: 'video'
  /** Seconds, with fractions; 0 when the browser can't tell. */
  duration: number
  width: number
  height: number
  /** A temporary picture file, "" when there is none. */
  thumbnail: string
}

/** With both, a sheet asks which. */
const BOTH: readonly MediaSource[] = ['camera', 'album']
/** What every phone can show; an iPhone turns its own kinds into these. */
const PICTURE_TYPES = 'image/jpeg,image/png,image/webp,image/gif'
const MAX_COUNT = 9
/** A camera told to stop after a minute records a little more. */
const SPARE_SECONDS = 0.5

interface Choice {
  /** Files were chosen. Reading large ones, and making pictures smaller, takes a while from here. */
  onChosen?: () => void
}

export interface ImageChoice extends Choice {
  /** 1 to 9; 1 by default. The camera takes one. */
  count?: number
  sources?: readonly MediaSource[]
  /** Smaller copies, for uploads where details don't matter. */
  compressed?: boolean
}

export async function chooseImages(choice: ImageChoice = {}): Promise<PickedImage[]> {
  const { count, sources = BOTH, compressed = false } = choice
  const source = await askForSource(sources, 'takePhoto')
  const files = await pickFrom(source, source === 'camera' ? 'image/*' : PICTURE_TYPES, count)
  choice.onChosen?.()
  return oneByOne(files, file => keepImage(file, compressed))
}

interface VideoChoice extends Choice {
  sources?: readonly MediaSource[]
  /** A longer video is refused with a text for the person. Leave it out to judge the duration yourself. */
  maxSeconds?: number
  camera?: 'front' | 'back'
}

export async function chooseVideo(choice: VideoChoice = {}): Promise<PickedVideo> {
  const source = await askForSource(choice.sources ?? BOTH, 'recordVideo')
  const [file] = await pickFrom(source, 'video/*', 1, choice.camera)
  choice.onChosen?.()
  const video = await keepVideo(file!, choice.maxSeconds)
  if (!video) throw new PhoneFailure(mediaText('videoTooLong', choice.maxSeconds))
  return video
}

interface MediaChoice {
  count?: number
  maxSeconds?: number
  /** Has each file at once: a large video, or one that fails, doesn't hold up those before it. */
  onKept?: (file: PickedImage | PickedVideo) => Promise<void>
}

/** Images and videos together, from the album. A video that is too long is left out, with a word. */
export async function chooseMedia(choice: MediaChoice = {}): Promise<(PickedImage | PickedVideo)[]> {
  const source = await askForSource(['album'])
  const files = await pickFrom(source, `${PICTURE_TYPES},video/*`, choice.count)
  const kept = await oneByOne(files, async file => {
    const isVideo = file.type.startsWith('video/')
    const each = await (isVideo ? keepVideo(file, choice.maxSeconds) : keepImage(file, false))
    if (each) await choice.onKept?.(each)
    return each
  })
  const media = kept.filter(each => each !== null)
  const words = mediaText('videoTooLong', choice.maxSeconds)
  if (!media.length) throw new PhoneFailure(words)
  if (media.length < kept.length) showToast(words)
  return media
}

/** One file with one of these extensions: "mp3", "m4a". */
export async function chooseFile(extensions: readonly string[]): Promise<PickedFile> {
  const names = extensions.map(extension => `.${extension}`)
  const [file] = await pickFiles({ accept: names.join() })
  // Some browsers let a person choose any other one too.
  if (!extensions.includes(extensionOf(file!))) throw new PhoneFailure(mediaText('otherFile', names.join(' ')))
  return keep(file!)
}

/** Reads a code by the camera or from a picture of the album. Gives its text. */
export async function scanCode(): Promise<string> {
  const { default: ScanView } = await import('./scanner/ScanView.vue')
  const text = await openLayer<string>(ScanView, {})
  if (!text) throw new PhoneFailure('scanCode:fail cancel')
  return text
}

/** The browser opens a chooser only shortly after a touch. Where that was too long ago, the sheet brings a new one. */
async function askForSource(
  sources: readonly MediaSource[],
  cameraText: 'takePhoto' | 'recordVideo' = 'takePhoto',
): Promise<MediaSource> {
  if (sources.length === 1 && navigator.userActivation?.isActive !== false) return sources[0]!
  const items = {
    album: { text: phoneText('fromAlbum'), icon: 'image' },
    camera: { text: phoneText(cameraText), icon: 'camera' },
  }
  return sources[await showActionSheet(sources.map(source => items[source]))]!
}

async function pickFrom(source: MediaSource, accept: string, count = 1, side?: 'front' | 'back'): Promise<File[]> {
  const most = clamp(Math.floor(count) || 1, 1, MAX_COUNT)
  const question: FileQuestion =
    source === 'camera'
      ? { accept, capture: side === 'front' ? 'user' : 'environment' }
      : { accept, multiple: most > 1 }
  const files = await pickFiles(question)
  // A browser's chooser can't stop at a number.
  if (files.length > most) showToast(mediaText('onlyFirst', most))
  return files.slice(0, most)
}

/** Several large pictures at once are more than the memory of a phone can take. */
async function oneByOne<T>(files: readonly File[], keepOne: (file: File) => Promise<T>): Promise<T[]> {
  const kept: T[] = []
  for (const file of files) kept.push(await keepOne(file))
  return kept
}

async function keepImage(file: File, compressed: boolean): Promise<PickedImage> {
  // What can't be made smaller may still be what the person wants to send.
  const image = compressed ? await compressPicture(file, SMALL_COPY).catch(() => file) : file
  return { kind: 'image', ...(await keep(image)) }
}

/** Null when it is too long. */
async function keepVideo(file: File, maxSeconds = Infinity): Promise<PickedVideo | null> {
  const { duration, width, height, thumbnail } = await describeVideo(file)
  if (duration > maxSeconds + SPARE_SECONDS) return null
  return { kind: 'video', ...(await keep(file)), duration, width, height, thumbnail }
}

async function keep(file: Blob): Promise<PickedFile> {
  return { path: await writeTemporaryFile(file, extensionOf(file)), size: file.size }
}

function extensionOf(file: Blob): string {
  const named = file instanceof File ? /\.(\w+)$/.exec(file.name)?.[1] : undefined
  return (named ?? file.type.replace(/^.*\//, '').replace('jpeg', 'jpg')).toLowerCase()
}
