/** Speech needs an account or, for a guest, a short-lived ticket. */
import { buildApiUrl } from '@/api/base-url'
import { bearer, isSuccess } from '@/api/request'
import { readAccessToken } from '@/api/tokens'
import { firstText, toNumber, toRecord, toText, type LooseRecord } from '@/base/fields'
import { requestGuestTicket } from '@/model/level-test/calls'
import { sendRequest } from '@/phone/network/http'
import { storage } from '@/phone/storage/storage'
import { renewExpiringToken } from '@/session/auth-request'

const STORAGE_KEY = 'cefr_guest_ticket_v1'
/**
 * A stored ticket is used only with more than this left: one that lasts 7200 seconds is handed out
 * for the first 6900.
 */
const RENEW_BEFORE_MS = 5 * 60_000
const DEFAULT_LIFE_SEC = 7200
const SHORTEST_LIFE_SEC = 60

/**
 * The request under way, shared by callers that need a ticket at the same time.
 */
let running: Promise<string> | undefined

function readStoredTicket(): LooseRecord {
  const stored = storage.get(STORAGE_KEY)
  // The entry may be text or an object. Unreadable text counts as no ticket, so a new one is
  // requested.
  try {
    return toRecord(typeof stored === 'string' ? JSON.parse(stored) : stored)
  } catch {
    return {}
  }
}

export async function getCefrGuestTicket(): Promise<string> {
  const { ticket, expiresAt } = readStoredTicket()
  if (toText(ticket) && (toNumber(expiresAt) ?? 0) > Date.now() + RENEW_BEFORE_MS) return toText(ticket)
  // Cleared after success and failure alike; otherwise one failed request would be handed to every
  // later caller.
  running ??= requestCefrGuestTicket().finally(() => (running = undefined))
  return running
}

async function requestCefrGuestTicket(): Promise<string> {
  const { statusCode, data } = await sendRequest({
    url: buildApiUrl(requestGuestTicket.path),
    method: 'POST',
    headers: { 'Content-Type': 'application/json' },
    timeout: 12_000,
  })
  const ticket = firstText(data, 'ticket')
  // A success status without a ticket is a failure too, and nothing is stored then.
  if (!isSuccess(statusCode) || !ticket) throw new Error(firstText(data, 'message', 'error') || '游客票据获取失败')
  // A missing life or one of 0 becomes 7200 seconds, and one of 30 is raised to 60.
  const lifeSec = Math.max(SHORTEST_LIFE_SEC, toNumber(toRecord(data).expiresInSec) || DEFAULT_LIFE_SEC)
  storage.set(STORAGE_KEY, JSON.stringify({ ticket, expiresAt: Date.now() + lifeSec * 1000 }))
  return ticket
}

export async function cefrAuthHeaders(): Promise<Record<string, string>> {
  // These calls are not repeated after a 401, and a test may outlast the token.
  if (readAccessToken()) await renewExpiringToken()
  // Read again after the renewal, so that the headers carry the token that stands now. Without one
  // the guest ticket takes its place.
  const token = readAccessToken()
  return token ? bearer(token) : { 'X-Cefr-Guest-Ticket': await getCefrGuestTicket() }
}

/** For an address that a player fetches by itself, without headers. */
export async function withGuestTicketQuery(url: string): Promise<string> {
  if (readAccessToken()) return url
  // The ticket is encoded and joined with "&" if the address already has a query, else with "?".
  return `${url}${url.includes('?') ? '&' : '?'}guestTicket=${encodeURIComponent(await getCefrGuestTicket())}`
}
