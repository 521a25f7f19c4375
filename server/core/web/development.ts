import type { FastifyRequest } from 'fastify'
import { ApiProblem } from '../problem'

/** Who gets "/dev/", the demo passwords and the simulated phone's people: everybody, nobody, or only this machine. */
export type Development = boolean | 'local'

const LOCAL_ADDRESS = /^(::1|(::ffff:)?127(\.\d+){3})$/
const LOCAL_NAME = /^(([\w-]+\.)*localhost|127(\.\d+){3}|\[::1\])(:\d+)?$/i
const PROXY_HEADER = /^(forwarded|via|x-real-ip|x-forwarded-.*)$/

/** Servers that have had a call through a proxy. From then on nobody can tell a caller from this machine by the headers. */
const behindProxy = new WeakSet<object>()

export function isDevelopmentCall(development: Development, request: FastifyRequest): boolean {
  return development === 'local' ? comesFromThisMachine(request) : development
}

/** A proxy or tunnel connects from here too, and so does a foreign web page whose name points at 127.0.0.1. */
function comesFromThisMachine({ socket, headers, server }: FastifyRequest): boolean {
  return (
    !behindProxy.has(server.server) &&
    LOCAL_ADDRESS.test(socket.remoteAddress ?? '') &&
    LOCAL_NAME.test(headers.host ?? '')
  )
}

/**
 * Behind a proxy that doesn't say who calls, callers could pass for this machine, or for anybody else. So nobody can sign
 * in or write there until it is set up. Only a page tells under which name it was opened.
 */
export function refuseSilentProxy({ socket, headers, server }: FastifyRequest): void {
  if (Object.keys(headers).some(header => PROXY_HEADER.test(header))) behindProxy.add(server.server)
  const [, name = '', port = ''] = /^https?:\/\/(.+?)(?::(\d+))?$/.exec(headers.origin ?? '') ?? []
  // This machine may have a name of its own. Then its browser names the port of this server, too.
  if (!name || LOCAL_NAME.test(name) || Number(port) === socket.localPort) return
  if (!LOCAL_ADDRESS.test(socket.remoteAddress ?? '') || headers['x-forwarded-for']) return
  behindProxy.add(server.server)
  throw silentProxy
}

const silentProxy = new ApiProblem(403, 'PROXY_NOT_SET_UP', [
  '网站尚未设置完成：代理服务器须传递 X-Forwarded-For',
  'This site is not set up yet: its proxy has to send X-Forwarded-For',
])
