import { randomInt } from 'node:crypto'
import type { FastifyRequest } from 'fastify'
import { Credentials, newUser, Users, type User } from '../account/records'
import { deviceOf } from '../core/access'
import type { Documents, Stored } from '../core/documents'
import { textFor } from '../core/problem'
import type { Services } from '../core/services'
import { sessionUserOf } from './session-user'

/** Signs the user in on the device that asks: the answer of every way to sign in. */
export function signIn({ db, sessions, notices }: Services, user: Stored<User>, request: FastifyRequest) {
  const device = deviceOf(request)
  notices.announceSignIn(user.id, device)
  return { ...sessions.begin(user.id, device), user: sessionUserOf(db, user) }
}

/** Signs in whoever has just proven that the number is theirs; a new number gets an account. */
export function signInByPhone(
  services: Services,
  phone: string,
  source: User['phoneVerifySource'],
  request: FastifyRequest,
) {
  const { db } = services
  const user = db.collection(Users).first({ phone })
  if (!user) return signIn(services, openAccount(db, request, { phone, phoneVerifySource: source }), request)
  const passwordRemoved = shutOutStrangers(services, user, request)
  const answer = signIn(services, markPhoneProven(db, user.id, { phoneVerifySource: source }), request)
  return { ...answer, passwordRemoved }
}

/**
 * For the moment in which somebody proves that the number is theirs. Anybody may have registered it before: what they know
 * must not open the account any more, and whom they have tied to it must not see what the owner keeps there. Whoever
 * registered it on this very device is the owner. Tells whether there was a password.
 */
export function shutOutStrangers(
  { db, sessions, notices, deletion }: Services,
  { id, phoneVerifySource }: Stored<User>,
  request: FastifyRequest,
): boolean {
  if (phoneVerifySource || sessions.knownDevice(id, deviceOf(request))) return false
  notices.signOutEverywhere(id)
  deletion.endTies(id)
  return db.collection(Credentials).delete({ id }) > 0
}

export function openAccount(db: Documents, request: FastifyRequest, fields: Partial<User>): Stored<User> {
  const nickName = fields.nickName || textFor(request, ['用户', 'User ']) + randomInt(100_000, 1_000_000)
  return db.collection(Users).insert(newUser({ phone: '', ...fields, nickName }))
}

export function markPhoneProven(
  db: Documents,
  uid: number,
  change: Pick<User, 'phoneVerifySource'> & Partial<Pick<User, 'phone'>>,
): Stored<User> {
  const proven = { needsPhoneReverify: false, reverifyDeadlineAt: null, phoneCorrectionAvailable: false }
  return db.collection(Users).update(uid, each => Object.assign(each, proven, change, { updatedAt: Date.now() }))!
}
