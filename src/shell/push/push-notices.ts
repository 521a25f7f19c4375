/** What a push shows: a notice, a question when it's about the account's safety, or nothing when its chat is in sight. */
import { getDeviceId } from '@/api/device'
import { firstText, toNumber, toText, type LooseRecord } from '@/base/fields'
import { firstCodePoints } from '@/base/text'
import { t } from '@/locale/lookup'
import { setAutomaticNotices, showNotice } from '@/phone/device/notifications'
import { showDialog } from '@/phone/layers/feedback'
import { routePathOf, topPage } from '@/phone/pages'
import { storage } from '@/phone/storage/storage'
import { MSG_HUB_TAB } from '@/session/message-hub'
import { parsePushPayload, pushKindOf } from './push-payload'
import { routePushPayload } from './push-routing'

// --- what is in sight --------------------------------------------------------------------------------------------------

export interface CsChatContext {
  kind?: 'platform' | 'institution' | 'hub' | 'agent' | ''
  conversationId?: unknown
  institutionId?: unknown
  hubItemId?: unknown
}

let isCsPageInFront = false
let openChat: CsChatContext | null = null

/** The messages page tells when it shows, hides and closes. */
export function setCsPageForeground(inFront: boolean): void {
  isCsPageInFront = inFront
  setAutomaticNotices(!inFront)
  if (!inFront) openChat = null
}

/** The messages page tells which chat is open; without a kind and a conversation it's none. */
export function setActiveCsChatContext(chat: CsChatContext | null): void {
  openChat = chat?.kind || idOf(chat?.conversationId) ? chat : null
}

/** For whenever the app comes to the front or leaves it. */
export function restorePushAutoNotification(): void {
  setAutomaticNotices(true)
}

/** Whoever reads the list of messages or this very chat already sees it. */
export function shouldSuppressPushBanner(message: unknown): boolean {
  const payload = parsePushPayload(message)
  if (['security_login', 'force_logout'].includes(pushKindOf(payload))) return false
  if (!isCsPageInFront && topPage()?.route.path !== routePathOf(MSG_HUB_TAB)) return false
  return !openChat || isAbout(openChat, payload)
}

function isAbout(chat: CsChatContext, payload: LooseRecord): boolean {
  const isSame = (a: unknown, b: unknown) => idOf(a) !== 0 && idOf(a) === idOf(b)
  const { institutionId, hubItemId } = payload
  if (isSame(chat.conversationId, payload.conversationId ?? payload.convId)) return true
  if (chat.kind === 'platform') return !idOf(institutionId) && !idOf(hubItemId)
  if (chat.kind === 'institution') return isSame(chat.institutionId, institutionId)
  return chat.kind === 'hub' && isSame(chat.hubItemId, hubItemId)
}

const idOf = (value: unknown) => toNumber(value) ?? 0

// --- what is shown -----------------------------------------------------------------------------------------------------

interface LocalPush {
  title?: string
  content: string
  payload: LooseRecord
}

export function showLocalPushNotification({ title, content, payload }: LocalPush): void {
  if (shouldSuppressPushBanner(payload)) return
  showNotice({
    title: firstCodePoints(title || t('push.newMessage'), 50),
    content: firstCodePoints(content, 200),
    payload: JSON.stringify(payload),
  })
}

const LAST_ALERT_KEY = 'app_last_security_login_alert_v1'

/** Somebody has signed in elsewhere. False when it was on this phone, or when it was told before. */
export function showSecurityLoginAlert(message: LooseRecord): boolean {
  const payload = parsePushPayload(message)
  const either = (...names: string[]) => firstText(message, ...names) || firstText(payload, ...names)
  const deviceId = firstText(payload, 'excludeDeviceId') || firstText(message, 'excludeDeviceId')
  if (deviceId && deviceId !== 'unknown' && deviceId === getDeviceId()) return false
  const title = either('title') || t('push.newDeviceSigned')
  const text = firstText(message, 'content', 'body') || firstText(payload, 'body') || t('push.yourAccountWasJustUsed')
  const key = either('messageId') || `${either('deviceLabel')}:${title}:${firstCodePoints(text, 40)}`
  if (toText(storage.get(LAST_ALERT_KEY)) === key) return false
  storage.set(LAST_ALERT_KEY, key)
  void askToLook(title, text)
  return true
}

async function askToLook(title: string, text: string): Promise<void> {
  const looks = await showDialog({
    title: firstCodePoints(title, 24),
    text: firstCodePoints(text, 200),
    confirmText: t('push.view'),
    cancelText: t('push.gotIt'),
  })
  if (looks) routePushPayload({ type: 'security_login' })
}
