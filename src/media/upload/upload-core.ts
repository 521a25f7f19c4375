/**
 * The two ways of a file to the server: straight into the media store, for which the API server gives a ticket, or in a
 * form to the API server itself. Failures are `ApiError`s whose message is written for people.
 */
import { answerError, ApiError, errorCodeOf } from '@/api/api-error'
import { buildApiUrl } from '@/api/base-url'
import { requestOf } from '@/api/calls'
import { apiRequest, bearer, isSuccess, isWebPage } from '@/api/request'
import { readAccessToken } from '@/api/tokens'
import { toRecord, toText, type LooseRecord } from '@/base/fields'
import { writeLogLine } from '@/base/log'
import type { MediaRegion } from '@/base/media-ref'
import { getAppLocale, localText } from '@/locale/lookup'
import { announceUpload, readMediaCapabilities, type MediaUploadKind } from '@/model/media/calls'
import { uploadFile, type HttpAnswer, type UploadRequest } from '@/phone/network/http'
import { extensionOf } from '@/phone/storage/file-paths'
import { renewExpiringToken, send } from '@/session/auth-request'
import { getMediaReadRegion } from '../signing/region'

const FORM_TIMEOUT_MS = 120_000
const NOT_REACHED = 'NOT_REACHED'
const STANDSTILL = 'STANDSTILL'
const REFUSED = 'REFUSED'
export const FILE_GONE = 'FILE_GONE'

/** Whole percents. They only rise, and 100 comes when the server has the file. */
export type OnProgress = (percent: number) => void

/** What the file belongs to. */
export interface UploadSubject {
  institutionId?: number | string | null
  materialName?: string
  levelIndex?: number | string | null
}

interface DirectUpload extends UploadSubject {
  kind: MediaUploadKind
  filePath: string
  onProgress?: OnProgress
  writeRegion?: MediaRegion
  /** ".jpg"; that of the path by default. */
  ext?: string
  /** Ends the upload. */
  signal?: AbortSignal
}

interface DirectUploadResult {
  /** What records keep of the file. */
  url: string
  objectKey: unknown
  writeProfile: unknown
}

interface FileForm {
  filePath: string
  /** A part of the file, sent in its place. */
  piece?: Blob
  /** Text fields, in this order. */
  fields?: Readonly<Record<string, string>>
  timeout?: number
  onProgress?: OnProgress
  signal?: AbortSignal
}

// --- into the media store --------------------------------------------------------------------------------------------

let directUpload: Promise<boolean> | undefined

/** Whether the server has a media store that takes files. It is asked until it has answered once. */
export function probeDirectUploadCapability(): Promise<boolean> {
  directUpload ??= apiRequest<{ directUpload?: boolean }>(
    requestOf(readMediaCapabilities, {}, { timeout: 15_000 }),
  ).then(
    answer => Boolean(answer.directUpload),
    (error: ApiError) => {
      if (error.statusCode) return false
      directUpload = undefined
      throw error
    },
  )
  return directUpload
}

/**
 * Tries the media store first, then `fallback`, the caller's own form to the API server. That is left out where it would
 * only take as long to end alike: for a file that the store refuses, or a line that has come to a standstill.
 */
export async function uploadMediaDirectOrFallback<Answer>(
  upload: DirectUpload & { fallback: (onProgress: OnProgress) => Promise<Answer> },
): Promise<DirectUploadResult | Answer> {
  const { fallback, ...direct } = upload
  let hasBegun = false
  const onProgress = risingProgress(percent => {
    hasBegun = true
    upload.onProgress?.(percent)
  })
  try {
    if (await probeDirectUploadCapability()) return await uploadMediaDirect({ ...direct, onProgress })
  } catch (error) {
    const code = errorCodeOf(error)
    if (direct.signal?.aborted || code === REFUSED || (code === STANDSTILL && hasBegun)) throw error
    writeLogLine('warn', 'oss-media-upload', 'direct failed, fallback api', (error as Error).message)
  }
  return fallback(onProgress)
}

export async function uploadMediaDirect(upload: DirectUpload): Promise<DirectUploadResult> {
  const { kind, filePath, onProgress, writeRegion, ext, materialName, levelIndex, signal } = upload
  const institutionId = Number(upload.institutionId)
  const answer = await send(announceUpload, {
    kind,
    ext: ext || uploadExtFromPath(filePath),
    writeRegion: writeRegion || getMediaReadRegion(),
    institutionId: institutionId > 0 ? institutionId : undefined,
    materialName: materialName || undefined,
    levelIndex: levelIndex === '' || levelIndex === null ? undefined : levelIndex,
  })
  const ticket = toRecord(answer)
  const uploadUrl = toText(ticket.uploadUrl)
  const url = toText(ticket.url)
  if (!uploadUrl || !url) throw new ApiError(toText(ticket.message) || '签发上传凭证失败')
  const { statusCode, data } = await transferFile({
    url: uploadUrl,
    filePath,
    fields: toRecord(ticket.formData) as Record<string, string>,
    timeout: Number(ticket.timeoutMs) || FORM_TIMEOUT_MS,
    onProgress,
    signal,
  })
  const refusal = refusalIn(statusCode, data)
  if (refusal) throw new ApiError(refusal, { code: REFUSED, statusCode })
  if (!isSuccess(statusCode) || isWebPage(data)) throw new ApiError(`OSS 上传失败 HTTP ${statusCode}`, { statusCode })
  onProgress?.(100)
  return { url, objectKey: ticket.objectKey, writeProfile: ticket.writeProfile }
}

/** Why the store doesn't take this file. "" for everything that is no fault of the file. */
function refusalIn(statusCode: number, answer: string): string {
  const isTooLarge = statusCode === 413 || answer.includes('<Code>EntityTooLarge</Code>')
  if (!isTooLarge && statusCode !== 400) return ''
  const words = toText(readJson(answer)?.message)
  return words || (isTooLarge ? localText(['文件过大，无法上传', 'This file is too large to upload']) : '')
}

// --- to the API server -----------------------------------------------------------------------------------------------

/** For forms whose answer names the stored file. Earlier versions of the server do so in one of several places. */
export async function uploadFileToApi(path: string, form: FileForm): Promise<LooseRecord & { url: string }> {
  const answer = await postFile(path, form)
  const { url, imageUrl, image, data, message } = answer
  const found = [url, imageUrl, toRecord(image).url, toRecord(data).url].map(toText).find(Boolean)
  if (!found) throw new ApiError(toText(message) || localText(['上传失败', 'Upload failed']))
  return { ...answer, url: found }
}

/** Sends one file in the name of the signed-in person, and gives the answer's record. */
export async function postFile(path: string, form: FileForm): Promise<LooseRecord> {
  await renewExpiringToken()
  const { statusCode, data } = await transferFile({
    url: buildApiUrl(path),
    headers: { 'Accept-Language': getAppLocale(), ...bearer(readAccessToken()) },
    timeout: FORM_TIMEOUT_MS,
    ...form,
  })
  const body = parseUploadResponse(data, statusCode)
  if (!isSuccess(statusCode)) {
    const message = toText(body.message) || `${localText(['上传失败', 'Upload failed:'])} HTTP ${statusCode}`
    throw answerError(statusCode, { ...body, message })
  }
  form.onProgress?.(100)
  return body
}

async function transferFile({ onProgress, ...request }: UploadRequest): Promise<HttpAnswer<string>> {
  try {
    // The last byte has left the phone before the server has it.
    return await uploadFile({ ...request, onProgress: percent => onProgress?.(Math.min(99, percent)) })
  } catch (failure) {
    throw mapUploadFailure(failure)
  }
}

function mapUploadFailure(failure: unknown): ApiError {
  const text = toText(toRecord(failure).errMsg)
  if (text.startsWith('readFile'))
    return new ApiError(localText(['文件无效，请重新选择', 'This file is gone. Please choose it again']), {
      code: FILE_GONE,
    })
  if (/timeout/i.test(text))
    return new ApiError(
      localText(['上传超时，请检查网络后重试', 'The upload timed out. Check your network and try again']),
      { code: STANDSTILL },
    )
  const words = localText(['图片上传失败，请检查网络或域名配置', 'Upload failed. Check your network'])
  return new ApiError(words, { code: NOT_REACHED, raw: failure })
}

/** The server was not reached, or something in between answered in its place. Another try may get through at once. */
export function isConnectionFailure(error: unknown): boolean {
  return errorCodeOf(error) === NOT_REACHED
}

const MEDIA_NAMES = { image: ['图片', 'photo'], video: ['视频', 'video'], audio: ['语音', 'voice'] } as const

/** Several files can be on their way. When the network fails, the message names the one that didn't get through. */
export async function tellingWhich<Answer>(
  medium: keyof typeof MEDIA_NAMES,
  upload: () => Promise<Answer>,
): Promise<Answer> {
  try {
    return await upload()
  } catch (error) {
    // With a status, something has answered, and its words say more.
    if (!isConnectionFailure(error) || (error as ApiError).statusCode) throw error
    const [zh, en] = MEDIA_NAMES[medium]
    const words = localText([
      `${zh}上传失败，请检查网络后重试`,
      `The ${en} could not be uploaded. Check your network and try again`,
    ])
    throw new ApiError(words, { raw: error })
  }
}

function parseUploadResponse(answer: string, statusCode: number): LooseRecord {
  const text = answer.trim()
  const body = text ? readJson(text) : {}
  if (!body) throw new ApiError(wordsOf(text), { code: NOT_REACHED, statusCode })
  return body
}

/** The record in an answer, also when a proxy has put something around it. */
function readJson(text: string): LooseRecord | null {
  for (const json of [text, text.slice(text.indexOf('{'), text.lastIndexOf('}') + 1)]) {
    try {
      return toRecord(JSON.parse(json))
    } catch {
      // The other form may be readable.
    }
  }
  return null
}

function wordsOf(text: string): string {
  if (text.startsWith('<'))
    return localText(['上传服务暂不可用，请稍后重试', 'Uploads are not possible right now. Please try again later'])
  if (/请上传|不能超过|上传失败|视频/.test(text)) return text.slice(0, 200)
  return localText(['服务器返回非 JSON：', 'Unreadable answer: ']) + text.replace(/\s+/g, ' ').slice(0, 80)
}

// --- small things ----------------------------------------------------------------------------------------------------

/** ".jpg". Servers know only the usual endings, not "quicktime". */
export function uploadExtFromPath(path: string, fallback = '.jpg'): string {
  const extension = extensionOf(path)
  return extension && extension.length < 8 ? `.${extension}` : fallback
}

/** Never reports less than before, so that the progress bar doesn't jump back when an upload starts over. */
export function risingProgress(report?: OnProgress): OnProgress {
  let last = 0
  return percent => {
    if (percent > last) report?.((last = percent))
  }
}
