import type { FastifyRequest } from 'fastify'
import {
  checkResetCode,
  CODE_PURPOSES,
  lookUpAccount,
  register,
  requestTextCode,
  resetPassword,
  signInWithCode,
  verifyOwner,
} from '@/model/sign-in/calls'
import {
  checkNewPassword,
  countGuess,
  findByPassword,
  hashNewPassword,
  hasPassword,
  passwordInput,
  setPasswordHash,
} from '../account/credentials'
import { accountPhoneOf, phoneInput } from '../account/phone-numbers'
import { Users, type User } from '../account/records'
import { addressOf, deviceOf, openToAnyone, requireUser } from '../core/access'
import { on } from '../core/calls'
import type { Stored } from '../core/documents'
import { oneOf, optional, readInput, text, wholeNumber } from '../core/input'
import { countEvent, HOUR_MS, tooOften, waitFor } from '../core/limits'
import { ApiProblem } from '../core/problem'
import type { Routes } from '../core/services'
import { spendCaptchaPass } from './captcha'
import { markPhoneProven, openAccount, shutOutStrangers, signIn, signInByPhone } from './sign-in'
import { checkTextCode, codeInput, sendTextCode, spendTextCode } from './text-codes'

/** An hour, from one address: all parents of a school may register on one morning. */
const MOST_REGISTERED = 100

const routes: Routes = (app, services) => {
  const { db, notices, sessions } = services
  const users = db.collection(Users)

  function findAccount(phone: string, request: FastifyRequest): Stored<User> | undefined {
    const user = users.first({ phone })
    countGuess(db, request, user !== undefined)
    return user
  }

  function requireAccount(phone: string, request: FastifyRequest): Stored<User> {
    const user = findAccount(phone, request)
    if (!user) throw new ApiProblem(404, 'NOT_REGISTERED', ['该手机号未注册', 'This number is not registered'])
    return user
  }

  on(app, lookUpAccount, openToAnyone, async request => {
    // A phone on which the account was signed in asks whether it is gone. Its number may have changed since.
    const { uid } = readInput(request.body, { uid: optional(wholeNumber()) })
    if (uid && sessions.knownDevice(uid, deviceOf(request))) return { exists: users.get(uid) !== undefined }

    const user = findAccount(accountPhoneOf(readInput(request.body, phoneInput)), request)
    return {
      exists: user !== undefined,
      hasPassword: user !== undefined && hasPassword(db, user.id),
      mustChangePassword: user?.mustChangePassword ?? false,
    }
  })

  on(app, requestTextCode, openToAnyone, async request => {
    const { purpose, captchaVerifyParam, ...input } = readInput(request.body, {
      ...phoneInput,
      purpose: oneOf(CODE_PURPOSES),
      captchaVerifyParam: text({ max: 1000 }),
    })
    const phone = accountPhoneOf(input)
    if (purpose === 'bind' || purpose === 'verify') requireUser(request)
    spendCaptchaPass(db, captchaVerifyParam)
    if (purpose === 'reset' || purpose === 'security') requireAccount(phone, request)
    sendTextCode(services, phone, purpose, request)
    return { ok: true }
  })

  on(app, signInWithCode, openToAnyone, async request => {
    const { code, ...input } = readInput(request.body, { ...phoneInput, code: codeInput })
    const phone = accountPhoneOf(input)
    spendTextCode(db, phone, 'login', code, request)
    return signInByPhone(services, phone, 'sms', request)
  })

  /** The code stays valid: the new password comes with it once more. */
  on(app, checkResetCode, openToAnyone, async request => {
    const { code, ...input } = readInput(request.body, { ...phoneInput, code: codeInput })
    checkTextCode(db, accountPhoneOf(input), 'reset', code, request)
    return { ok: true }
  })

  on(app, resetPassword, openToAnyone, async request => {
    const { session } = request
    const { code, password, ...input } = readInput(request.body, {
      ...phoneInput,
      code: codeInput,
      password: passwordInput,
    })
    const phone = accountPhoneOf(input)
    requireAccount(phone, request)
    checkNewPassword(password)
    spendTextCode(db, phone, 'reset', code, request)
    const passwordHash = await hashNewPassword(password, request)
    const user = requireAccount(phone, request)
    const { id } = user
    shutOutStrangers(services, user, request)
    // Whoever is signed in and only didn't know the password stays where they are.
    notices.signOutEverywhere(id, { except: session?.uid === id ? session.id : undefined })
    markPhoneProven(db, id, { phoneVerifySource: 'sms' })
    setPasswordHash(db, id, passwordHash)
    return { ok: true }
  })

  /** Nobody has proven yet that the number is theirs, so the account has to do so before long. */
  on(app, register, openToAnyone, async request => {
    const { password, confirmPassword, ...input } = readInput(request.body, {
      ...phoneInput,
      password: passwordInput,
      confirmPassword: passwordInput,
    })
    const phone = accountPhoneOf(input)
    if (findAccount(phone, request)) throw alreadyRegistered
    if (password !== confirmPassword) {
      throw new ApiProblem(400, 'PASSWORD_MISMATCH', ['两次输入的密码不一致', 'Passwords do not match'])
    }
    const passwordHash = await hashNewPassword(password, request)
    if (users.first({ phone })) throw alreadyRegistered
    const registration = `registration ${addressOf(request)}`
    const wait = waitFor(db, registration, MOST_REGISTERED, HOUR_MS)
    if (wait > 0)
      throw tooOften('TOO_MANY_ACCOUNTS', ['此网络注册的账号过多', 'Too many new accounts from this network'], wait)
    countEvent(db, registration, HOUR_MS)
    const user = openAccount(db, request, {
      phone,
      phoneVerifySource: '',
      needsPhoneReverify: true,
      phoneCorrectionAvailable: true,
    })
    setPasswordHash(db, user.id, passwordHash)
    return signIn(services, user, request)
  })

  /** Asked before a phone forgets an account. */
  on(app, verifyOwner, openToAnyone, async request => {
    const { body } = request
    const { method, ...input } = readInput(body, { ...phoneInput, method: oneOf(['sms', 'password']) })
    const phone = accountPhoneOf(input)
    if (method === 'sms') {
      spendTextCode(db, phone, 'security', readInput(body, { code: codeInput }).code, request)
    } else if (
      !(await findByPassword(services, phone, readInput(body, { password: passwordInput }).password, request))
    ) {
      throw new ApiProblem(400, 'WRONG_PASSWORD', ['密码不正确', 'The password is not right'])
    }
    return { ok: true }
  })
}

const alreadyRegistered = new ApiProblem(409, 'ALREADY_REGISTERED', [
  '该手机号已注册，请直接登录',
  'This number is already registered. Please sign in',
])

export default routes
