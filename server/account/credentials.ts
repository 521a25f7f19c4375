/** Passwords of accounts: set by the rule, and not to be guessed. */
import type { FastifyRequest } from 'fastify'
import { isDevelopmentCall } from '../core/web/development'
import type { Documents, Stored } from '../core/documents'
import { text } from '../core/input'
import { countEvent, forgetEvents, HOUR_MS, tooOften, waitFor } from '../core/limits'
import { oneAtATime } from '../core/one-at-a-time'
import { ApiProblem } from '../core/problem'
import type { Services } from '../core/services'
import { hashPassword, isPassword } from './passwords'
import { Credentials, Users, type User } from './records'

export const passwordInput = text({ min: 1, max: 200, trim: false })

const WRONG_TRIES = 10
const WRONG_TRIES_MS = 15 * 60_000
/** An hour, from one address: many people may share it. */
const WRONG_GUESSES = 300

/**
 * Hashing shares a few threads with files and pictures, and must leave them some. Taking turns also counts each wrong
 * password before the next is tried.
 */
const inTurn = oneAtATime()

export function hasPassword(db: Documents, uid: number): boolean {
  return db.collection(Credentials).get(uid) !== undefined
}

/** Counts wrong ones, and refuses all of them for a while after too many. */
export function isPasswordOf(
  { db, development }: Services,
  uid: number,
  password: string,
  request: FastifyRequest,
): Promise<boolean> {
  return inTurn(async () => {
    const event = `wrong-password ${uid}`
    const wait = waitFor(db, event, WRONG_TRIES, WRONG_TRIES_MS)
    if (wait > 0) throw tooOften('TOO_MANY_WRONG_PASSWORDS', ['密码错误次数过多', 'Too many wrong passwords'], wait)
    const credentials = db.collection(Credentials)
    const credential = credentials.get(uid)
    const isRight =
      credential !== undefined &&
      (!credential.isDemo || isDevelopmentCall(development, request)) &&
      (await isPassword(password, credential.passwordHash)) &&
      // It may have been replaced or taken away in the meantime.
      credentials.get(uid)?.passwordHash === credential.passwordHash
    if (isRight) forgetEvents(db, event)
    else countEvent(db, event, WRONG_TRIES_MS)
    return isRight
  })
}

/** For a change that is sent again because its answer was lost. */
export function hasThisPassword(db: Documents, uid: number, password: string): Promise<boolean> {
  return inTurn(async () => {
    const credential = db.collection(Credentials).get(uid)
    return credential !== undefined && isPassword(password, credential.passwordHash)
  })
}

/** Whose number and password these are. */
export async function findByPassword(
  services: Services,
  phone: string,
  password: string,
  request: FastifyRequest,
): Promise<Stored<User> | null> {
  const { db } = services
  const owner = db.collection(Users).first({ phone })
  const user = owner && (await isPasswordOf(services, owner.id, password, request)) ? owner : null
  countGuess(db, request.ip, user !== null)
  return user
}

/**
 * Who tries one number after the other, to learn who has an account or where a common password fits, has to stop for a
 * while, and then hears nothing about right ones either.
 */
export function countGuess(db: Documents, ip: string, isRight: boolean): void {
  const event = `wrong-guess ${ip}`
  const wait = waitFor(db, event, WRONG_GUESSES, HOUR_MS)
  if (wait > 0) throw tooOften('TOO_MANY_TRIES', ['尝试次数过多', 'Too many tries'], wait)
  if (!isRight) countEvent(db, event, HOUR_MS)
}

export function checkNewPassword(password: string): void {
  if (password.length >= 8 && password.length <= 64 && /[A-Za-z]/.test(password) && /\d/.test(password)) return
  throw new ApiProblem(400, 'WEAK_PASSWORD', [
    '密码 8-64 位，需同时含字母和数字',
    '8-64 chars, must include letters and numbers',
  ])
}

/** Other requests run while this one waits, so check again afterwards whatever must still hold. */
export async function hashNewPassword(password: string): Promise<string> {
  checkNewPassword(password)
  return inTurn(() => hashPassword(password))
}

export function setPasswordHash(db: Documents, uid: number, passwordHash: string): void {
  const credentials = db.collection(Credentials)
  credentials.delete({ id: uid })
  credentials.insert({ id: uid, passwordHash, isDemo: false })
  forgetEvents(db, `wrong-password ${uid}`)
  db.collection(Users).update(uid, user => Object.assign(user, { mustChangePassword: false, updatedAt: Date.now() }))
}
