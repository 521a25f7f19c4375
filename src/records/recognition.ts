/**
 * Photos of documents, read by the server. Each call gives the fields that were found, or rejects with a message for a
 * toast. A cancelled pick is known by `isMediaPickCancelled`.
 */
import { ApiError } from '@/api/api-error'
import { buildApiUrl, getApiBaseUrl } from '@/api/base-url'
import { requestOf } from '@/api/calls'
import { bearer, isSuccess } from '@/api/request'
import { readAccessToken } from '@/api/tokens'
import { firstText, isRecord, toRecord, toText, type LooseRecord } from '@/base/fields'
import { getAppLocale, localText, t } from '@/locale/lookup'
import { askingToRetry } from '@/media/upload/ask-to-retry'
import { pickImageFromCameraOrAlbum } from '@/media/upload/pick'
import { sendPhotoToRead, uploadPhotoToRead, type RecognitionKind } from '@/model/arrival-card/calls'
import { sendRequest, uploadFile, type HttpAnswer } from '@/phone/network/http'
import { readFileBase64 } from '@/phone/storage/files'
import { renewExpiringToken } from '@/session/auth-request'

/**
 * Milliseconds, so two minutes for each request. The upload and the plain request after it each
 * get the full time.
 */
const TIMEOUT_MS = 120_000

/** The server was not reached, or something in between answered in its place. */
class NotReached extends ApiError {}

/**
 * Tries two ways in turn: the photo as a file upload, then as base64 text inside a plain request.
 * Both answers go through `resultOf`, and only a `NotReached` from the first leads to the second.
 */
export async function recognizeImageWithOcr(filePath: string, kind: RecognitionKind): Promise<LooseRecord> {
  if (!filePath) throw new Error(t('common.noPhotoSelected'))
  // The renewal has to finish before `options` is built, because the token is read again there and
  // the same header serves both requests. Without a token the photo is sent all the same, and a
  // 401 then asks the person to sign in.
  if (readAccessToken()) await renewExpiringToken()
  const options = { timeout: TIMEOUT_MS, headers: { 'Accept-Language': getAppLocale(), ...bearer(readAccessToken()) } }
  try {
    return await resultOf(uploadFile({ url: buildApiUrl(uploadPhotoToRead(kind).path), filePath, ...options }))
  } catch (error) {
    // A refusal in the server's own words, a 401 or a timeout is final here. Sending the photo
    // again would only repeat the answer or the wait.
    if (!(error instanceof NotReached)) throw error
  }
  // Some networks refuse uploads and let plain requests through.
  const imageBase64 = await readFileBase64(filePath).catch(() => '')
  // A file that can't be read and one that is empty both come here as "".
  if (!imageBase64) throw new Error(t('common.photoUnreadable'))
  const { path, method, data } = requestOf(sendPhotoToRead(kind), { imageBase64 })
  return resultOf(sendRequest({ url: buildApiUrl(path), method, data, ...options }))
}

export const recognizePassportImage = (filePath: string) => recognizeImageWithOcr(filePath, 'passport-ocr')

function scanOf(kind: RecognitionKind) {
  return async (source?: { cameraOnly?: boolean; albumOnly?: boolean }) => {
    // The pick stays outside `askingToRetry`, so a retry sends the same photo again, and a pick
    // that rejects never leads to the question.
    const photo = await pickImageFromCameraOrAlbum(source)
    return askingToRetry(() => recognizeImageWithOcr(photo, kind))
  }
}

export const scanPassportPhoto = scanOf('passport-ocr')
export const scanAddressPhoto = scanOf('address-ocr')
export const scanFlightTicketPhoto = scanOf('flight-ticket-ocr')

async function resultOf(request: Promise<HttpAnswer>): Promise<LooseRecord> {
  // Only a request that gave no answer at all is mapped here. Answers with an error status go on
  // to the checks below.
  const { statusCode, data } = await request.catch(failure => {
    throw mapRecognitionNetworkError(failure)
  })
  // Parsed before the status is looked at: an HTML page with status 401 or 502 thus becomes
  // `NotReached` and gives the second way its chance, instead of being taken for the server's own
  // word.
  const reply = parseRecognitionReply(data)
  if (statusCode === 401) throw new Error(t('common.signInToScan'))
  const result = reply.data ?? reply.result
  // A good status is not enough. A 200 with only a `message` has no record, so it falls through
  // and rejects with that message.
  if (isSuccess(statusCode) && isRecord(result)) return result
  const fallback =
    statusCode === 404
      ? (['识别接口不存在，请更新服务端', 'This server can’t read photos yet'] as const)
      : ([`识别失败 HTTP ${statusCode}`, `Recognition failed: HTTP ${statusCode}`] as const)
  throw new Error(firstText(reply, 'message', 'error') || localText(fallback))
}

/** Also finds a record that a proxy has put something around. */
function parseRecognitionReply(body: unknown): LooseRecord {
  // A body that is not text counts as parsed already. From text, the part between the first `{`
  // and the last `}` is taken: `x{"data":{}}y` gives `{"data":{}}`. Without braces the part is
  // empty, which `JSON.parse` refuses, so that case ends in the catch too.
  const text = toText(body)
  if (!text) return toRecord(body)
  try {
    return toRecord(JSON.parse(text.slice(text.indexOf('{'), text.lastIndexOf('}') + 1)))
  } catch {
    const start = text.slice(0, 80).replace(/\s+/g, ' ')
    throw new NotReached(
      localText(
        text.startsWith('<')
          ? ['识别服务暂不可用，请稍后重试或手动填写', 'Photos can’t be read right now. Try again later or type it in']
          : [`服务器返回非 JSON：${start}`, `The server’s answer is not JSON: ${start}`],
      ),
    )
  }
}

function mapRecognitionNetworkError(failure: unknown): Error {
  const text = firstText(failure, 'errMsg', 'message') || t('common.recognitionFailed')
  // Has to come before the network test: a text such as "request:fail timeout" also matches
  // `fail`, and would then start a second long attempt.
  if (/timeout|timed out/i.test(text)) return new Error(t('common.recognitionTimedOut'))
  const isNetwork = /fail|connect|refused|abort|network|ssl|证书/i.test(text)
  if (!isNetwork) return new Error(text)
  const address = getApiBaseUrl()
  return new NotReached(t('common.noConnection', { address }))
}
