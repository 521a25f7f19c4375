/** The chat's live channel. A socket reconnects by itself until it is closed; polling behind it is its owner's business. */
import { getApiBaseUrl } from '@/api/base-url'
import { readAccessToken } from '@/api/tokens'
import { isRecord, toRecord, type LooseRecord } from '@/base/fields'
import { listenToChats } from '@/model/chat/calls'
import { openSocket, type PhoneSocket } from '@/phone/network/socket'

const CS_SOCKET_BACKOFF_MS = [1000, 2000, 5000, 10_000, 15_000]

/** After `close` nothing more is reported. */
interface SocketListeners {
  onConnected?: () => void
  onDisconnected?: () => void
  /** All chat records were cleared on the server. */
  onCleared?: () => void
}

interface ChatSocket {
  close(): void
}

function csSocketBaseUrl(): string {
  return getApiBaseUrl().replace(/^http/i, 'ws') + listenToChats.path
}

export function connectConversationSocket({
  conversationId,
  asAgent = false,
  onMessage,
  ...listeners
}: SocketListeners & {
  conversationId: number
  asAgent?: boolean
  onMessage: (message: LooseRecord) => void
}): ChatSocket {
  return connect(asAgent, { type: 'subscribe', conversationId }, listeners, ({ type, message }) => {
    if (type === 'message' && isRecord(message)) onMessage(message)
  })
}

/** `onInboxUpdate` also runs when all chats were cleared. */
export function connectAgentInboxSocket({
  onInboxUpdate,
  ...listeners
}: SocketListeners & { onInboxUpdate: () => void }): ChatSocket {
  return connect(true, { type: 'listen_inbox' }, listeners, ({ type }) => {
    if (type === 'inbox_update' || type === 'chat_cleared') onInboxUpdate()
  })
}

function readFrame(text: string): LooseRecord {
  try {
    return toRecord(JSON.parse(text))
  } catch {
    return {}
  }
}

function connect(
  asAgent: boolean,
  greeting: object,
  { onConnected, onDisconnected, onCleared }: SocketListeners,
  onFrame: (frame: LooseRecord) => void,
): ChatSocket {
  let socket: PhoneSocket | undefined
  let timer: ReturnType<typeof setTimeout> | undefined
  let failures = 0
  let isClosed = false

  function open(): void {
    const token = readAccessToken()
    if (!token) return onDisconnected?.()
    try {
      socket = openSocket(`${csSocketBaseUrl()}?token=${encodeURIComponent(token)}&asAgent=${Number(asAgent)}`, {
        onOpen() {
          if (isClosed) return
          failures = 0
          socket?.send(JSON.stringify(greeting))
          onConnected?.()
        },
        onMessage(text) {
          if (isClosed) return
          const frame = readFrame(text)
          if (frame.type === 'chat_cleared') onCleared?.()
          onFrame(frame)
        },
        onClose: reconnectLater,
      })
    } catch {
      reconnectLater()
    }
  }

  function reconnectLater(): void {
    if (isClosed) return
    socket = undefined
    timer = setTimeout(open, CS_SOCKET_BACKOFF_MS[failures++] ?? CS_SOCKET_BACKOFF_MS.at(-1))
    onDisconnected?.()
  }

  open()
  return {
    close() {
      isClosed = true
      clearTimeout(timer)
      socket?.close(1000, 'normal closure')
    },
  }
}
