import type { FastifyRequest } from 'fastify'

/** Who gets "/dev/", the demo passwords and the simulated phone's people: everybody, nobody, or only this machine. */
export type Development = boolean | 'local'

const LOCAL_ADDRESS = /^(::1|(::ffff:)?127(\.\d+){3})$/
const LOCAL_NAME = /^(([\w-]+\.)*localhost|127(\.\d+){3}|\[::1\])(:\d+)?$/i
const PROXY_HEADER = /^(forwarded|via|x-real-ip|x-forwarded-.*)$/

export function isDevelopmentCall(development: Development, request: FastifyRequest): boolean {
  return development === 'local' ? comesFromThisMachine(request) : development
}

/** A proxy or tunnel connects from here too, and so does a foreign web page whose name points at 127.0.0.1. */
function comesFromThisMachine({ socket, headers }: FastifyRequest): boolean {
  return (
    LOCAL_ADDRESS.test(socket.remoteAddress ?? '') &&
    LOCAL_NAME.test(headers.host ?? '') &&
    !Object.keys(headers).some(name => PROXY_HEADER.test(name))
  )
}
