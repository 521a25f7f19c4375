import type { WebSocket } from 'ws'

/** Who listens to what: a topic is any text, such as "conversation:17". */
export class SocketHub {
  private readonly topics = new Map<string, Set<WebSocket>>()
  private readonly known = new WeakSet<WebSocket>()

  /** Until the socket closes. When more than `most` listen, the oldest one has to go. */
  subscribe(socket: WebSocket, topic: string, most = Infinity): void {
    const sockets = this.topics.get(topic) ?? new Set()
    if (sockets.size >= most) [...sockets][0]!.terminate()
    this.topics.set(topic, sockets.add(socket))
    if (!this.known.has(socket)) socket.once('close', () => this.forget(socket))
    this.known.add(socket)
  }

  /** Sends the message as JSON to everybody who listens. Tells whether there was anybody. */
  publish(topic: string, message: object): boolean {
    const open = [...(this.topics.get(topic) ?? [])].filter(socket => socket.readyState === socket.OPEN)
    const frame = JSON.stringify(message)
    for (const socket of open) socket.send(frame)
    return open.length > 0
  }

  /** What stands behind `prefix` in the topics that somebody listens to. */
  topicsAfter(prefix: string): string[] {
    return [...this.topics.keys()].filter(topic => topic.startsWith(prefix)).map(topic => topic.slice(prefix.length))
  }

  /** Closes the sockets of all who listen: their right to it has ended. */
  closeAll(topic: string): void {
    for (const socket of this.topics.get(topic) ?? []) socket.close(1008, 'session ended')
  }

  private forget(socket: WebSocket): void {
    for (const [topic, sockets] of this.topics) {
      sockets.delete(socket)
      if (!sockets.size) this.topics.delete(topic)
    }
  }
}

/** Every socket of a signed-in user listens to this by itself. */
export function sessionTopic(sessionId: number): string {
  return `session:${sessionId}`
}
