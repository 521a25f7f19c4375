import type { Documents } from '../core/documents'
import type { Texts } from '../core/problem'
import { Sessions, type Device, type SessionKeeper } from '../sign-in/sessions'
import type { Outbox } from './outbox'
import { PushPhones, SystemMessages, type NoticePayload } from './records'

/** Reaches people whether they have the app open or not. */
export class Notices {
  constructor(
    private readonly db: Documents,
    private readonly sessions: SessionKeeper,
    private readonly outbox: Outbox,
    private readonly signInAlerts: boolean,
  ) {}

  /** Keeps it among the person's system messages, and pushes it to their phones. */
  tell(uid: number, title: Texts, body: Texts, payload: NoticePayload): void {
    const messages = this.db.collection(SystemMessages)
    const { id } = messages.insert({ uid, title, body, payload, isRead: false, createdAt: Date.now() })
    this.push({ uid }, title, body, { ...payload, messageId: id })
  }

  /** To the phones where that person, or that session, is signed in. Tells for each whether it had the app open. */
  push(to: { uid: number } | { sessionId: number }, title: Texts, content: Texts, payload: NoticePayload): boolean[] {
    const sessions = this.db.collection(Sessions)
    return this.db
      .collection(PushPhones)
      .find(to)
      .filter(({ sessionId }) => sessions.get(sessionId)?.endedAt === null)
      .map(({ clientId, speaksEnglish }) => {
        const language = speaksEnglish ? 1 : 0
        return this.outbox.sendPush(clientId, { title: title[language], content: content[language], payload })
      })
  }

  /**
   * Call it before the session begins. A phone where the account is signed in already is no news to the others; one that
   * does not say which it is always is.
   */
  announceSignIn(uid: number, { id: deviceId, label }: Device): void {
    const others = this.db.collection(Sessions).find({ uid, endedAt: null })
    const isKnown = deviceId !== '' && others.some(each => each.deviceId === deviceId)
    if (!this.signInAlerts || !others.length || isKnown) return
    this.tell(
      uid,
      ['其他设备登录提醒', 'New device signed in'],
      [
        `您的账号刚在另一台设备登录：${label || '未知设备'}。如非本人操作，请在账号安全中退出该设备。`,
        `Your account was just used to sign in on another device: ${label || 'unknown'}. If this was not you, sign it out in Account security.`,
      ],
      { type: 'security_login', excludeDeviceId: deviceId, deviceLabel: label },
    )
  }

  /** Ends a session from elsewhere: its phone signs out at once, if it has the app open. */
  signOut(sessionId: number): void {
    const text: Texts = ['该设备已退出登录', 'This device has been signed out']
    this.push({ sessionId }, ['账号安全', 'Account security'], text, { type: 'force_logout' })
    this.sessions.end(sessionId)
  }

  signOutEverywhere(uid: number, { except }: { readonly except?: number } = {}): void {
    for (const { id } of this.db.collection(Sessions).find({ uid, endedAt: null })) {
      if (id !== except) this.signOut(id)
    }
  }

  /** For a phone that keeps a way back into the account: until then it gets no pushes. */
  forgetPhone(sessionId: number): void {
    this.db.collection(PushPhones).delete({ sessionId })
  }
}
