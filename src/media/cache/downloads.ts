/** Brings media onto the phone: four at a time, and what a person looks at before all else. */
import { ApiError } from '@/api/api-error'
import { mediaWorkKey, normalizeMediaKey, type MediaRef, type MediaVariant } from '@/base/media-ref'
import { localText } from '@/locale/lookup'
import { downloadFile } from '@/phone/network/http'
import { fileSize } from '@/phone/storage/files'
import { keepMediaDiskEntry, mediaCacheFilePath, pruneMediaDiskCache } from './disk-cache'

const MAX_RUNNING = 4
const FOREGROUND = 20

interface Download {
  priority: number
  /** Missing once it runs. */
  start?: () => void
  path: Promise<string>
}

/** By work key, oldest first. */
const downloads = new Map<string, Download>()
let running = 0
let foregroundSections = 0
let pauses = 0

/** Gives the path of the file. Callers that want the same one share it. */
export function enqueueMediaDownload(
  ref: MediaRef,
  url: string,
  variant: MediaVariant = 'full',
  { priority }: { priority?: number } = {},
): Promise<string> {
  const name = url && mediaWorkKey(ref, variant)
  if (!name) return Promise.resolve('')
  const download = downloads.get(name) ?? planDownload(name, () => downloadMediaToDiskCache(ref, url, variant))
  download.priority = Math.max(download.priority, mediaDownloadPriority(variant, priority))
  startDownloads()
  return download.path
}

/** Nobody waits for it, and nobody hears when it fails. */
export function queueMediaDownload(...download: Parameters<typeof enqueueMediaDownload>): void {
  enqueueMediaDownload(...download).catch(() => {})
}

function planDownload(name: string, run: () => Promise<string>): Download {
  const download = { priority: 0 } as Download
  download.path = new Promise<void>(resolve => (download.start = resolve)).then(run).finally(() => {
    running--
    downloads.delete(name)
    startDownloads()
  })
  downloads.set(name, download)
  return download
}

function startDownloads(): void {
  while (running < MAX_RUNNING) {
    const next = nextDownload()
    if (!next?.start) return
    running++
    next.start()
    next.start = undefined
  }
}

/** The most urgent one, of several the oldest. */
function nextDownload(): Download | undefined {
  const lowest = pauses > 0 ? FOREGROUND : foregroundSections > 0 ? 1 : 0
  const ready = [...downloads.values()].filter(({ start, priority }) => start && priority >= lowest)
  const highest = Math.max(...ready.map(({ priority }) => priority))
  return ready.find(({ priority }) => priority === highest)
}

function mediaDownloadPriority(variant: MediaVariant, given?: number): number {
  if (given !== undefined) return given
  if (isForegroundMediaMode()) return FOREGROUND
  return variant === 'full' ? 10 : 0
}

/** While a screen is open whose media come before those of the lists behind it. */
export function enterForegroundMediaMode(): void {
  foregroundSections++
}

export function leaveForegroundMediaMode(): void {
  foregroundSections = Math.max(0, foregroundSections - 1)
  startDownloads()
}

function isForegroundMediaMode(): boolean {
  return foregroundSections > 0
}

/** While the app has something better to do: to start, to change its tab. */
export function pauseBackgroundMediaDownloads(): void {
  pauses++
}

export function resumeBackgroundMediaDownloads(): void {
  pauses = Math.max(0, pauses - 1)
  startDownloads()
}

async function downloadMediaToDiskCache(
  { key, updatedAt }: MediaRef,
  url: string,
  variant: MediaVariant = 'full',
): Promise<string> {
  const filePath = mediaCacheFilePath({ key, updatedAt }, variant)
  // A line that broke off is worth a second try, an answer is not.
  const download = () => downloadFile({ url, filePath })
  const { statusCode, tempFilePath } = await download().catch(download)
  if (!tempFilePath) {
    throw new ApiError(`${localText(['下载失败', 'Download failed:'])} HTTP ${statusCode}`, { statusCode })
  }
  const size = await fileSize(filePath)
  keepMediaDiskEntry({
    key: normalizeMediaKey(key),
    localPath: filePath,
    updatedAt,
    accessedAt: Date.now(),
    size,
    variant,
  })
  pruneMediaDiskCache()
  return filePath
}
