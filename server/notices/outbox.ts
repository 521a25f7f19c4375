import type { WebSocket } from 'ws'
import type { SocketHub } from '../core/web/sockets'

/** What the phone's push client hands to the app. */
interface PushMessage {
  readonly title: string
  readonly content: string
  /** `type` tells the app what the push is about: "cs", "system", "force_logout". */
  readonly payload?: Readonly<Record<string, unknown>>
  /** The unread total for the app's icon. */
  readonly badge?: number
  readonly messageId?: string
  /** A phone that shall not show it. */
  readonly excludeDeviceId?: string
}

type Sent = { readonly at: number } & (
  | { readonly kind: 'code'; readonly phone: string; readonly code: string; readonly purpose: string }
  | { readonly kind: 'push'; readonly clientId: string; readonly message: PushMessage; readonly arrived: boolean }
)

const MAX_LISTED = 200
const PHONE = 'phone:'

/** Text messages and pushes. There is nobody to carry them, so they go to the console and to "/dev/outbox". */
export class Outbox {
  /** Newest first. */
  readonly sent: Sent[] = []

  constructor(
    private readonly sockets: SocketHub,
    private readonly log: (line: string) => void,
    /** Codes, names and messages of families stand in the log only where "/dev/" shows them anyway. */
    private readonly logsContents: boolean,
  ) {}

  sendCode(phone: string, code: string, purpose: string): void {
    this.keep({ kind: 'code', at: Date.now(), phone, code, purpose })
    this.log(`[code] ${this.logsContents ? `${phone}: ${code} ` : ''}(${purpose})`)
  }

  /** `clientId` is the one that the phone has registered. False when that phone is not connected now. */
  sendPush(clientId: string, message: PushMessage): boolean {
    const arrived = this.sockets.publish(PHONE + clientId, message)
    this.keep({ kind: 'push', at: Date.now(), clientId, message, arrived })
    const { title, content, payload } = message
    const said = this.logsContents ? `${title} / ${content}` : String(payload?.type ?? 'push')
    this.log(`[push] ${clientId}${arrived ? '' : ' (not connected)'}: ${said}`)
    return arrived
  }

  /** From now on, until the socket closes, the phone receives its pushes through it. */
  connectPhone(clientId: string, socket: WebSocket): void {
    this.sockets.subscribe(socket, PHONE + clientId)
  }

  get connectedPhones(): string[] {
    return this.sockets.topicsAfter(PHONE)
  }

  private keep(sent: Sent): void {
    this.sent.unshift(sent)
    this.sent.splice(MAX_LISTED)
  }
}
