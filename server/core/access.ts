import type { FastifyInstance, FastifyRequest } from 'fastify'
import { firstText } from '@/base/fields'
import { findRestriction, isClosedDemo } from '../account/account-states'
import type { UserRole } from '@/model/account/roles'
import { Users, type User } from '../account/records'
import { signedOut, type Device, type Session } from '../sign-in/sessions'
import { isDevelopmentCall, refuseSilentProxy } from './web/development'
import type { Caller } from './background'
import type { Stored } from './documents'
import { ApiProblem, forbidden, notFound } from './problem'
import type { Services } from './services'
import { sessionTopic } from './web/sockets'

/** Who may call a route: everybody, everybody who is signed in, or these roles. */
export type Access = 'anyone' | 'user' | readonly UserRole[]

declare module 'fastify' {
  interface FastifyContextConfig {
    /** By default only for those who are signed in, see `accessOf`. What guests may call says `openToAnyone`. */
    access?: Access
  }
  interface FastifyRequest {
    /** Null without a good access token, or when the account's state forbids this call; `requireUser` tells the caller why. */
    user: Stored<User> | null
    session: Stored<Session> | null
    /** Why the caller counts as a guest in spite of an access token. */
    refusal: ApiProblem | null
  }
}

/** A phone needs one, and another one while it comes back from a tunnel. */
const SOCKETS_OF_A_SESSION = 5

export const openToAnyone = { config: { access: 'anyone' } } as const

export const staffRoles: readonly UserRole[] = ['admin', 'supervisor', 'sport_supervisor']

export function requireUser({ user, refusal }: FastifyRequest): Stored<User> {
  if (user) return user
  throw refusal ?? new ApiProblem(401, 'UNAUTHORIZED', ['请先登录', 'Please sign in first'])
}

export function requireRole(request: FastifyRequest, ...roles: readonly UserRole[]): Stored<User> {
  const user = requireUser(request)
  if (!roles.includes(user.role)) throw forbidden()
  return user
}

export function requireAdmin(request: FastifyRequest): Stored<User> {
  return requireRole(request, 'admin')
}

export function accountDeleted(): ApiProblem {
  return new ApiProblem(401, 'ACCOUNT_DELETED', ['账号已注销', 'This account has been deleted'])
}

/** Where the caller is. Whoever has one address of the newer kind has its whole network. */
export function addressOf({ ip }: FastifyRequest): string {
  if (!ip.includes(':') || ip.includes('.')) return ip
  const [before = [], after = []] = ip.split('::').map(part => (part ? part.split(':') : []))
  const zeros = Array.from({ length: 8 - before.length - after.length }, () => '0')
  return [...before, ...(ip.includes('::') ? zeros : []), ...after].slice(0, 4).join(':')
}

/** Whose turn it is in `Background`: people behind one address take turns too. */
export function callerOf(request: FastifyRequest): Caller {
  return [addressOf(request), String(request.user?.id ?? deviceOf(request).id)]
}

/** What the phone says about itself, in headers or, where it can't set them, in the body. */
export function deviceOf({ headers, body }: FastifyRequest): Device {
  const label = headers['x-device-label']
  return {
    id: String(headers['x-device-id'] ?? firstText(body, 'deviceId')).slice(0, 64),
    label: (typeof label === 'string' ? decode(label) : firstText(body, 'deviceLabel')).slice(0, 100),
  }
}

/** Before each request: finds out who calls, and refuses whom the route is not for. */
export function checkAccess(app: FastifyInstance, { db, sessions, sockets, deletion, development }: Services): void {
  const users = db.collection(Users)
  const socketSessions = new WeakMap<object, Stored<Session>>()

  app.decorateRequest('user', null)
  app.decorateRequest('session', null)
  app.decorateRequest('refusal', null)

  app.addHook('onRequest', async request => {
    if (development !== true) refuseSilentProxy(request)
    if (request.routeOptions.url?.startsWith('/dev/') && !isDevelopmentCall(development, request)) throw notFound()
    deletion.completeDue()
    const token = accessTokenOf(request)
    if (token) {
      try {
        const session = sessions.identify(token, deviceOf(request))
        const user = users.get(session.uid)
        const refusal = user ? findRestriction(db, user, request) : accountDeleted()
        if (refusal) throw refusal
        if (isClosedDemo(db, development, session.uid, request)) throw signedOut()
        Object.assign(request, { user, session })
        if (request.ws) socketSessions.set(request.raw, session)
      } catch (problem) {
        if (!(problem instanceof ApiProblem)) throw problem
        request.refusal = problem
      }
    }
    const access = accessOf(request)
    if (access === 'user') requireUser(request)
    else if (access !== 'anyone') requireRole(request, ...access)
  })

  app.websocketServer.on('connection', (socket, request) => {
    const session = socketSessions.get(request)
    if (session) sockets.subscribe(socket, sessionTopic(session.id), SOCKETS_OF_A_SESSION)
  })
}

function accessOf({ is404, routeOptions: { url = '', config } }: FastifyRequest): Access {
  if (config.access) return config.access
  if (is404) return 'anyone'
  if (url.startsWith('/admin/')) return ['admin']
  if (url.startsWith('/merchant/')) return ['merchant', 'supervisor', 'admin']
  return 'user'
}

/** A browser can't send headers with a socket, so there the token stands in the address. */
export function accessTokenOf({ headers, query, ws }: FastifyRequest): string {
  return ws ? firstText(query, 'token') : (headers.authorization ?? '').replace(/^Bearer\s+/i, '')
}

function decode(text: string): string {
  try {
    return decodeURIComponent(text)
  } catch {
    return text
  }
}
