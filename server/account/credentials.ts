/** Passwords of accounts: set by the rule, and not to be guessed. */
import type { FastifyRequest } from 'fastify'
import { addressOf, callerOf, deviceOf, requireUser } from '../core/access'
import { Background } from '../core/background'
import { isDevelopmentCall } from '../core/web/development'
import type { Documents, Stored } from '../core/documents'
import { text } from '../core/input'
import { countEvent, forgetEvents, HOUR_MS, tooOften, waitFor } from '../core/limits'
import { ApiProblem } from '../core/problem'
import type { Services } from '../core/services'
import { Credentials, Users, type User } from './records'

export const passwordInput = text({ min: 1, max: 200, trim: false })

/** From one device or address. */
const WRONG_TRIES = 10
/** From all of them together, so that a stranger can't easily lock the owner out. */
const WRONG_TRIES_IN_ALL = 200
const RIGHT_ONES = 20
const TRIES_MS = 15 * 60_000
/** An hour, from one address: many people may share it. */
const WRONG_GUESSES = 300

const hashing = new Background<typeof import('./passwords')>(new URL('./passwords.ts', import.meta.url))

export function hasPassword(db: Documents, uid: number): boolean {
  return db.collection(Credentials).get(uid) !== undefined
}

/** Whoever tries too often is refused for a while. The devices of the account's owner are counted by themselves. */
export async function isPasswordOf(
  { db, sessions, development }: Services,
  uid: number,
  password: string,
  request: FastifyRequest,
): Promise<boolean> {
  const credentials = db.collection(Credentials)
  const credential = credentials.get(uid)
  const device = sessions.knownDevice(uid, deviceOf(request))
  const wrong = `wrong-password ${uid}`
  const wrongHere = `${wrong} ${device || addressOf(request)}`
  const right = `right-password ${uid}`
  const wait = Math.max(
    waitFor(db, wrongHere, WRONG_TRIES, TRIES_MS),
    device ? 0 : waitFor(db, wrong, WRONG_TRIES_IN_ALL, TRIES_MS),
  )
  if (wait > 0) throw tooOften('TOO_MANY_WRONG_PASSWORDS', ['密码错误次数过多', 'Too many wrong passwords'], wait)
  // Demo accounts are shared by all who try the app.
  const waitForNext = credential?.isDemo ? 0 : waitFor(db, right, RIGHT_ONES, TRIES_MS)
  if (waitForNext > 0) throw tooOften('TOO_MANY_TRIES', ['登录过于频繁', 'Too many sign-ins'], waitForNext)

  // Counted before the answer is known, else many tries at once would all be let through.
  countEvent(db, wrongHere, TRIES_MS)
  const isRight =
    credential !== undefined &&
    (!credential.isDemo || isDevelopmentCall(development, request)) &&
    (await hashing.run([addressOf(request), String(uid)], 'isPassword', password, credential.passwordHash)) &&
    // It may have been replaced or taken away in the meantime.
    credentials.get(uid)?.passwordHash === credential.passwordHash
  if (isRight) forgetEvents(db, wrongHere)
  countEvent(db, isRight ? right : wrong, TRIES_MS)
  return isRight
}

/** For a change that is sent again because its answer was lost. */
export async function hasThisPassword(db: Documents, password: string, request: FastifyRequest): Promise<boolean> {
  const credential = db.collection(Credentials).get(requireUser(request).id)
  return credential !== undefined && hashing.run(callerOf(request), 'isPassword', password, credential.passwordHash)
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
  countGuess(db, request, user !== null)
  return user
}

/**
 * Who tries one number after the other, to learn who has an account or where a common password fits, has to stop for a
 * while, and then hears nothing about right ones either.
 */
export function countGuess(db: Documents, request: FastifyRequest, isRight: boolean): void {
  const event = `wrong-guess ${addressOf(request)}`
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
export async function hashNewPassword(password: string, request: FastifyRequest): Promise<string> {
  checkNewPassword(password)
  return hashing.run(callerOf(request), 'hashPassword', password)
}

export function setPasswordHash(db: Documents, uid: number, passwordHash: string): void {
  const credentials = db.collection(Credentials)
  credentials.delete({ id: uid })
  credentials.insert({ id: uid, passwordHash, isDemo: false })
  forgetEvents(db, `wrong-password ${uid}`)
  db.collection(Users).update(uid, user => Object.assign(user, { mustChangePassword: false, updatedAt: Date.now() }))
}
