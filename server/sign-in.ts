import type { FastifyRequest } from 'fastify'
import { deviceOf } from './access'
import type { Stored } from './documents'
import { sessionUserOf, type User } from './records/users'
import type { Services } from './services'

/** Signs the user in on the device that asks: the answer of every way to sign in. */
export function signIn({ db, sessions }: Services, user: Stored<User>, request: FastifyRequest) {
  return { ...sessions.begin(user.id, deviceOf(request)), user: sessionUserOf(db, user) }
}
