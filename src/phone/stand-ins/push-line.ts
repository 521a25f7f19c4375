/** The line by which the local server's pushes reach this phone. */
import { API_BASE_SETTING } from '@/base/settings'
import { openSocket, type PhoneSocket } from '../network/socket'

const FIRST_PAUSE_MS = 2_000
const LONGEST_PAUSE_MS = 120_000

/** Stays connected until the returned function is called, with longer and longer pauses while there is no server. */
export function openPushLine(clientId: string, onMessage: (text: string) => void): () => void {
  const url = `${API_BASE_SETTING || location.origin}/dev/push?cid=${clientId}`.replace(/^http/, 'ws')
  let socket: PhoneSocket
  let pause = FIRST_PAUSE_MS
  let timer: ReturnType<typeof setTimeout> | undefined
  let ended = false

  function connect(): void {
    socket = openSocket(url, {
      onOpen: () => (pause = FIRST_PAUSE_MS),
      onMessage,
      onClose: () => {
        if (ended) return
        timer = setTimeout(connect, pause)
        pause = Math.min(pause * 2, LONGEST_PAUSE_MS)
      },
    })
  }

  connect()
  return () => {
    ended = true
    clearTimeout(timer)
    socket.close()
  }
}
