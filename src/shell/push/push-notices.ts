/** What a push shows: a notice, a question when it's about the account's safety, or nothing when its chat is in sight. */
import { getDeviceId } from '@/api/device'
import { firstText, toNumber, toText, type LooseRecord } from '@/base/fields'
import { firstCodePoints } from '@/base/text'
import { t } from '@/locale/lookup'
import { PLATFORM_DESK, sameDesk, type Desk } from '@/model/chat/desk'
import { setAutomaticNotices, showNotice } from '@/phone/device/notifications'
import { showDialog } from '@/phone/layers/feedback'
import { routePathOf, topPage } from '@/phone/pages'
import { storage } from '@/phone/storage/storage'
import { MSG_HUB_TAB } from '@/session/message-hub'
import { isLoggedIn } from '@/session/session-store'
import { parsePushPayload, pushKindOf } from './push-payload'
import { routePushPayload } from './push-routing'

// --- what is in sight --------------------------------------------------------------------------------------------------

/** An agent's has no desk: it is known by its conversation alone. */
interface ChatInSight {
  conversationId?: number
  desk?: Desk
}

let isCsPageInFront = false
let openChat: ChatInSight | null = null

/** The messages page tells when it shows, hides and closes. */
export function setCsPageForeground(inFront: boolean): void {
  isCsPageInFront = inFront
  setAutomaticNotices(!inFront)
  if (!inFront) openChat = null
}

/** The messages page tells which chat is open. */
export function setActiveCsChatContext(chat: ChatInSight | null): void {
  openChat = chat
}

/** For whenever the app comes to the front or leaves it. What comes for somebody who has signed out is not shown. */
export function restorePushAutoNotification(): void {
  setAutomaticNotices(isLoggedIn())
}

/** Whoever reads the list of messages or this very chat already sees it. */
export function shouldSuppressPushBanner(message: unknown): boolean {
  const payload = parsePushPayload(message)
  if (['security_login', 'force_logout'].includes(pushKindOf(payload))) return false
  if (!isCsPageInFront && topPage()?.route.path !== routePathOf(MSG_HUB_TAB)) return false
  return !openChat || isAbout(openChat, payload)
}

function isAbout({ conversationId, desk }: ChatInSight, payload: LooseRecord): boolean {
  const isSame = conversationId && conversationId === toNumber(payload.conversationId ?? payload.convId)
  return Boolean(isSame || (desk && sameDesk(desk, deskOfPush(payload))))
}

/** A promoter's push names nobody, like one of the platform. */
function deskOfPush({ hubItemId, institutionId }: LooseRecord): Desk {
  if (toNumber(hubItemId)) return { kind: 'hub', subjectId: toNumber(hubItemId)! }
  return toNumber(institutionId) ? { kind: 'institution', subjectId: toNumber(institutionId)! } : PLATFORM_DESK
}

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
  const text = firstText(message, 'content', 'body') || firstText(payload, 'body') || t('push.newDeviceText')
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
