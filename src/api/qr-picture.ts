import type { Call } from '@/base/calls'
import { requestBytes } from '@/phone/network/http'
import { buildApiUrl } from './base-url'
import { requestOf } from './calls'
import { bearer, isSuccess, REQUEST_TIMEOUT_MS } from './request'
import { readAccessToken } from './tokens'

/** A QR code that the server draws for the signed-in person, as a data URL; "" after any failure. */
export async function fetchQrPicture<Fields>(call: Call<Fields, unknown>, fields: Fields): Promise<string> {
  const { path } = requestOf(call, fields)
  const request = { url: buildApiUrl(path), headers: bearer(readAccessToken()), timeout: REQUEST_TIMEOUT_MS }
  const answer = await requestBytes(request).catch(() => null)
  if (!answer || !isSuccess(answer.statusCode) || !answer.data.byteLength) return ''
  const bytes = Array.from(new Uint8Array(answer.data), byte => String.fromCharCode(byte))
  return `data:image/png;base64,${btoa(bytes.join(''))}`
}
