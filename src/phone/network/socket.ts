import { PhoneFailure } from '../failure'

export interface SocketEvents {
  onOpen?: () => void
  onMessage?: (text: string) => void
  /** Comes once for every socket, also after its own `close` and when it never opened. */
  onClose?: (code: number, reason: string) => void
  /** A close follows. */
  onError?: (failure: PhoneFailure) => void
}

export interface PhoneSocket {
  /** Throws while the socket is not open. */
  send(text: string): void
  close(code?: number, reason?: string): void
}

/** Opens a socket of its own with each call. Throws when the browser refuses the address. */
export function openSocket(url: string, events: SocketEvents): PhoneSocket {
  const socket = connect(url)
  socket.onopen = () => events.onOpen?.()
  socket.onmessage = ({ data }) => typeof data === 'string' && events.onMessage?.(data)
  socket.onclose = ({ code, reason }) => events.onClose?.(code, reason)
  socket.onerror = () => events.onError?.(new PhoneFailure('connectSocket:fail network error'))
  return {
    send(text) {
      if (socket.readyState !== WebSocket.OPEN) throw new PhoneFailure('sendSocketMessage:fail socket is not open')
      socket.send(text)
    },
    close: (code, reason) => socket.close(code, reason),
  }
}

function connect(url: string): WebSocket {
  try {
    return new WebSocket(url)
  } catch (error) {
    throw new PhoneFailure(`connectSocket:fail ${(error as Error).message}`)
  }
}
