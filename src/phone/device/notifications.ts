/** Notices of the phone, and the messages that servers push to it. */
import { firstText, toRecord, type LooseRecord } from '@/base/fields'
import { showOverApp } from '../stand-ins/over-app'
import { openPushLine } from '../stand-ins/push-line'
import { storage } from '../storage/storage'
import { isAppInFront, withPrompt } from './app-state'

// --- permission ------------------------------------------------------------------------------------------------------

type NotificationState = 'granted' | 'denied' | 'not_determined' | 'unsupported'

export function notificationState(): NotificationState {
  if (!('Notification' in window)) return 'unsupported'
  return Notification.permission === 'default' ? 'not_determined' : Notification.permission
}

/** Asks the person, unless that was answered before. */
export async function requestNotifications(): Promise<NotificationState> {
  if (notificationState() === 'not_determined') await withPrompt(() => Notification.requestPermission())
  return notificationState()
}

// --- notices ---------------------------------------------------------------------------------------------------------

export interface Notice {
  title: string
  content: string
  /** JSON text for whoever hears of the tap. */
  payload: string
}

/** Shows a notice of the app's own. A tap on it arrives as a push event of the type "click". */
export function showNotice(notice: Notice): void {
  const { title, content } = notice
  const onTap = () => tell({ type: 'click', data: { ...notice } })
  if (!showInBrowser(title, content, onTap)) void showBanner(title, content, onTap)
}

/** False where the browser may or can not: some show notices only on behalf of a service worker. */
function showInBrowser(title: string, body: string, onTap: () => void): boolean {
  if (notificationState() !== 'granted') return false
  try {
    const notification = new Notification(title, { body })
    notification.onclick = () => {
      notification.close()
      window.focus()
      onTap()
    }
    return true
  } catch {
    return false
  }
}

let hideBanner = () => {}

async function showBanner(title: string, content: string, onTap: () => void): Promise<void> {
  const { default: NoticeBanner } = await import('../stand-ins/NoticeBanner.vue')
  hideBanner()
  hideBanner = showOverApp(NoticeBanner, { title, content, onTap, onClose: () => hideBanner() })
}

// --- push ------------------------------------------------------------------------------------------------------------

export interface PushEvent {
  /** "click": a notice was tapped, the phone's own or the app's. */
  type: 'receive' | 'click'
  data: LooseRecord
}

type PushListener = (event: PushEvent) => void

const CLIENT_ID_KEY = 'push_client_id'

const listeners = new Set<PushListener>()
let hangUp = () => {}
let automatic = true

/** Names this installation to the server that sends pushes. */
export function pushClientId(): string {
  const known = storage.get<string>(CLIENT_ID_KEY)
  if (known) return known
  const id = Array.from(crypto.getRandomValues(new Uint8Array(16)), byte => byte.toString(16).padStart(2, '0')).join('')
  storage.set(CLIENT_ID_KEY, id)
  return id
}

/** Pushes reach this phone only while somebody listens. */
export function onPush(listener: PushListener): () => void {
  if (listeners.size === 0) hangUp = openPushLine(pushClientId(), receive)
  listeners.add(listener)
  return () => {
    if (listeners.delete(listener) && listeners.size === 0) hangUp()
  }
}

/**
 * Whether the phone shows a notice by itself when a push comes while the app is in the back; the app then hears only
 * of the tap. On at the start.
 */
export function setAutomaticNotices(on: boolean): void {
  automatic = on
}

function receive(text: string): void {
  const message = toRecord(JSON.parse(text))
  const title = firstText(message, 'title')
  const shown =
    automatic &&
    title !== '' &&
    !isAppInFront() &&
    showInBrowser(title, firstText(message, 'content', 'body'), () => tell({ type: 'click', data: message }))
  if (!shown) tell({ type: 'receive', data: message })
}

function tell(event: PushEvent): void {
  for (const listener of [...listeners]) listener(event)
}
