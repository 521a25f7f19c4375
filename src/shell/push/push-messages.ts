/** What happens when a push arrives or its notice is tapped. */
import { appEventBus } from '@/base/event-bus'
import { firstText, toNumber, type LooseRecord } from '@/base/fields'
import { setIconBadge, vibrate } from '@/phone/device/device'
import { onPush, type PushEvent } from '@/phone/device/notifications'
import { MESSAGES_TAB, setTabBadgeCount, storeLastUnreadTotal } from '@/session/badges'
import { isLoggedIn } from '@/session/session-store'
import {
  restorePushAutoNotification,
  shouldSuppressPushBanner,
  showLocalPushNotification,
  showSecurityLoginAlert,
} from './push-notices'
import { parsePushPayload, pushKindOf } from './push-payload'
import { routePushPayload } from './push-routing'

let isInstalled = false

/** Once, at the start. */
export function initPushHandling(): void {
  // A later call ends here, so `onPush` is given the listener once.
  if (isInstalled) return
  isInstalled = true
  restorePushAutoNotification()
  onPush(receivePush)
}

function receivePush({ type, data }: PushEvent): void {
  // Meant for somebody who has signed out since, which the server may not know yet.
  if (type === 'receive' && !isLoggedIn()) return
  const payload = parsePushPayload(data)
  const kind = pushKindOf(payload)
  // The badge and the bus event come before any routing, so taps and forced sign-outs update them
  // too.
  applyPushBadge(data, payload)
  appEventBus.emit('PUSH_MESSAGE_RECEIVED', { eventType: type, data })
  // A forced sign-out is carried out on arrival, without waiting for a tap.
  if (type === 'click' || kind === 'force_logout') return routePushPayload(data)

  const title = firstText(data, 'title') || firstText(payload, 'title')
  const content = firstText(data, 'content', 'body') || firstText(payload, 'content')
  // The order matters: a sign-in alert is told even while the chats are in sight, and a push about
  // a visible chat only vibrates. Without content there is no notice.
  if (kind === 'security_login') showSecurityLoginAlert({ ...data, title, content, payload })
  else if (shouldSuppressPushBanner(payload)) vibrate('medium')
  else if (content) showLocalPushNotification({ title, content, payload })
}

function applyPushBadge(message: LooseRecord, payload: LooseRecord): void {
  const count = toNumber(message.badge) ?? toNumber(payload.badge)
  // Zero passes and is applied like any other count.
  if (count === null || count < 0) return
  setIconBadge(count)
  // Keeps the next summary refresh from announcing the same items again: after a badge of 5, a
  // total of 5 is no growth.
  storeLastUnreadTotal(count)
  setTabBadgeCount(MESSAGES_TAB, count)
}
