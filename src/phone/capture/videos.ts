/** Videos: what they measure, and a picture out of one. */
import { withTimeout } from '@/base/timers'
import { PhoneFailure } from '../failure'
import { readFile, writeTemporaryFile } from '../storage/files'
import { drawPicture } from './canvas'

interface VideoInfo {
  /** Seconds, with fractions. */
  duration: number
  width: number
  height: number
  /** Bytes. */
  size: number
}

const READ_MS = 8000
const THUMBNAIL_MS = 4000
const THUMBNAIL_SIDE = 960

/** A frame of the video as a temporary picture file; "" when the browser can't give one. */
export async function videoThumbnail(path: string, seconds = 0): Promise<string> {
  try {
    return await readVideo(await readFile(path), (_, video) => saveFrame(video, seconds))
  } catch {
    return ''
  }
}

/** Both at once, from a file that was just picked. What the browser can't read is 0 and "". */
export async function describeVideo(file: Blob): Promise<VideoInfo & { thumbnail: string }> {
  const unknown = { duration: 0, width: 0, height: 0, size: file.size, thumbnail: '' }
  try {
    return await readVideo(file, async (info, video) => ({
      ...info,
      thumbnail: await saveFrame(video, 0).catch(() => ''),
    }))
  } catch {
    return unknown
  }
}

async function readVideo<T>(file: Blob, read: (info: VideoInfo, video: HTMLVideoElement) => Promise<T>): Promise<T> {
  const video = document.createElement('video')
  video.muted = true
  video.playsInline = true
  video.preload = 'auto'
  video.src = URL.createObjectURL(file)
  const reading = async () => {
    // An iPhone loads no picture by itself, only once it is asked for one by `seek`.
    await happened(video, 'loadedmetadata')
    const info = { width: video.videoWidth, height: video.videoHeight, size: file.size }
    return read({ ...info, duration: await lengthOf(video) }, video)
  }
  try {
    return await withTimeout(reading(), READ_MS, () => new PhoneFailure('getVideoInfo:fail timeout'))
  } finally {
    URL.revokeObjectURL(video.src)
    video.removeAttribute('src')
    video.load()
  }
}

/** Recordings of a browser tell their length only at their end. */
async function lengthOf(video: HTMLVideoElement): Promise<number> {
  if (video.duration !== Infinity) return video.duration
  await seek(video, Number.MAX_SAFE_INTEGER)
  return Number.isFinite(video.duration) ? video.duration : video.currentTime
}

async function saveFrame(video: HTMLVideoElement, seconds: number): Promise<string> {
  const frame = await withTimeout(drawFrame(video, seconds), THUMBNAIL_MS, () => new PhoneFailure('timeout'))
  return writeTemporaryFile(frame, 'jpg')
}

async function drawFrame(video: HTMLVideoElement, seconds: number): Promise<Blob> {
  // The very first frame is often black, and some phones draw none before they have moved to one.
  await seek(video, Math.min(Math.max(seconds, 0.1), video.duration))
  const { videoWidth, videoHeight } = video
  const scale = Math.min(1, THUMBNAIL_SIDE / Math.max(videoWidth, videoHeight))
  const picture = { quality: 0.82, width: videoWidth * scale, height: videoHeight * scale }
  return drawPicture(video, picture)
}

async function seek(video: HTMLVideoElement, seconds: number): Promise<void> {
  const done = happened(video, 'seeked')
  video.currentTime = seconds
  await done
}

function happened(video: HTMLVideoElement, event: string): Promise<void> {
  return new Promise((resolve, reject) => {
    video.addEventListener(event, () => resolve(), { once: true })
    video.addEventListener('error', () => reject(new PhoneFailure('getVideoInfo:fail not a video for this phone')), {
      once: true,
    })
  })
}
