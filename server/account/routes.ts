import type { FastifyRequest } from 'fastify'
import { COOLING_DAYS, IMMEDIATE_WITHIN_DAYS } from '@/model/account/account-answers'
import {
  bindPhone,
  callOffDeletion,
  correctPhone,
  listDevices,
  readDeletionStatus,
  readOwnAccount,
  replacePassword,
  requestDeletion,
  reverifyPhone,
  setFirstPassword,
  signOutDevice,
} from '@/model/account/calls'
import type { CodePurpose } from '@/model/sign-in/calls'
import { accessTokenOf, accountDeleted, deviceOf, requireUser } from '../core/access'
import { on } from '../core/calls'
import type { Stored } from '../core/documents'
import { flag, optional, readInput, text } from '../core/input'
import { DAY_MS, HOUR_MS } from '../core/limits'
import { ApiProblem, textFor, type Texts } from '../core/problem'
import type { Routes } from '../core/services'
import { Orders } from '../enrollment/records'
import { sessionUserOf } from '../sign-in/session-user'
import { REFRESH_LIFE_MS, Sessions, type Session } from '../sign-in/sessions'
import { markPhoneProven } from '../sign-in/sign-in'
import { checkTextCode, codeInput, spendTextCode } from '../sign-in/text-codes'
import { isPhoneProven } from './account-states'
import {
  hashNewPassword,
  hasPassword,
  hasThisPassword,
  isPasswordOf,
  passwordInput,
  setPasswordHash,
} from './credentials'
import { accountPhoneOf, phoneInput } from './phone-numbers'
import { Users, type User } from './records'

const FRESH_SIGN_IN_MS = HOUR_MS / 2

const routes: Routes = (app, services) => {
  const { db, sessions, deletion, notices } = services
  const users = db.collection(Users)

  const answerWith = (user: Stored<User>) => ({ user: sessionUserOf(db, user) })

  on(app, readOwnAccount, async request => answerWith(requireUser(request)))

  // --- password ------------------------------------------------------------------------------------------------------

  /** Gives the caller's session, which may have been ended while the password was hashed. */
  async function storePassword(request: FastifyRequest, password: string): Promise<Stored<Session>> {
    const passwordHash = await hashNewPassword(password, request)
    const session = sessions.identify(accessTokenOf(request), deviceOf(request))
    if (!users.get(session.uid)) throw accountDeleted()
    setPasswordHash(db, session.uid, passwordHash)
    return session
  }

  /** The first one. Right after a sign-in it needs no code; later somebody else may hold the phone. */
  on(app, setFirstPassword, async request => {
    const user = requireUser(request)
    const { id, phone } = user
    const { password, code } = readInput(request.body, { password: passwordInput, code: optional(codeInput) })
    if (hasPassword(db, id)) {
      throw new ApiProblem(409, 'PASSWORD_EXISTS', [
        '已设置过密码，请使用修改密码',
        'You have a password. Change it instead',
      ])
    }
    const isFresh = Date.now() - request.session!.createdAt < FRESH_SIGN_IN_MS
    if (code !== null) spendTextCode(db, phone, 'security', code, request)
    else if (isPhoneProven(user) && !isFresh) throw codeNeeded
    await storePassword(request, password)
    return answerWith(users.get(id)!)
  })

  on(app, replacePassword, async request => {
    const { id } = requireUser(request)
    const { oldPassword, newPassword } = readInput(request.body, {
      oldPassword: passwordInput,
      newPassword: passwordInput,
    })
    if (!(await isPasswordOf(services, id, oldPassword, request))) {
      if (await hasThisPassword(db, newPassword, request)) return answerWith(requireUser(request))
      throw new ApiProblem(400, 'WRONG_PASSWORD', ['原密码不正确', 'Your current password is not right'])
    }
    if (newPassword === oldPassword) {
      throw new ApiProblem(400, 'SAME_PASSWORD', [
        '新密码不能与原密码相同',
        'New password must differ from the current one',
      ])
    }
    const session = await storePassword(request, newPassword)
    notices.signOutEverywhere(id, { except: session.id })
    return answerWith(users.get(id)!)
  })

  // --- phone number --------------------------------------------------------------------------------------------------

  function takePhone(request: FastifyRequest, phone: string, code: string, purpose: CodePurpose) {
    const { id } = requireUser(request)
    checkTextCode(db, phone, purpose, code, request)
    const owner = users.first({ phone })
    if (owner && owner.id !== id) {
      throw new ApiProblem(409, 'PHONE_IN_USE', ['该手机号已绑定其他账号', 'This number is linked to another account'])
    }
    spendTextCode(db, phone, purpose, code, request)
    return answerWith(markPhoneProven(db, id, { phone, phoneVerifySource: 'sms' }))
  }

  /** A proven number stays: else whoever finds an unlocked phone could take the account along to their own number. */
  on(app, bindPhone, async request => {
    const user = requireUser(request)
    const { code, ...input } = readInput(request.body, { ...phoneInput, code: codeInput })
    if (user.phone && user.phoneVerifySource) throw phoneIsFixed
    return takePhone(request, accountPhoneOf(input), code, 'bind')
  })

  on(app, correctPhone, async request => {
    const user = requireUser(request)
    const { code, countryCode, newPhone } = readInput(request.body, {
      countryCode: phoneInput.countryCode,
      newPhone: phoneInput.phone,
      code: codeInput,
    })
    if (!user.phoneCorrectionAvailable) throw phoneIsFixed
    return takePhone(request, accountPhoneOf({ countryCode, phone: newPhone }), code, 'bind')
  })

  on(app, reverifyPhone, async request => {
    const user = requireUser(request)
    return takePhone(request, user.phone, readInput(request.body, { code: codeInput }).code, 'verify')
  })

  // --- devices -------------------------------------------------------------------------------------------------------

  const liveSessionsOf = (uid: number) =>
    db
      .collection(Sessions)
      .find({ uid, endedAt: null, lastUsedAt: { gt: Date.now() - REFRESH_LIFE_MS } }, { order: '-lastUsedAt' })

  on(app, listDevices, async request => {
    const list = liveSessionsOf(requireUser(request).id).map(session => ({
      deviceId: deviceIdOf(session),
      deviceLabel: session.deviceLabel,
      isCurrent: session.id === request.session?.id,
      lastUsedAt: session.lastUsedAt,
    }))
    return { list }
  })

  on(app, signOutDevice, async request => {
    const { deviceId } = readInput(request.params, { deviceId: text({ min: 1, max: 64 }) })
    for (const session of liveSessionsOf(requireUser(request).id)) {
      if (deviceIdOf(session) !== deviceId) continue
      if (session.id === request.session?.id) {
        throw new ApiProblem(400, 'CURRENT_DEVICE', [
          '不能移除本机，请退出登录',
          'This is your own device. Sign out instead',
        ])
      }
      notices.signOut(session.id)
    }
    return { ok: true }
  })

  // --- deletion ------------------------------------------------------------------------------------------------------

  /** Why the caller can't delete their own account now. */
  function blockersOf(request: FastifyRequest) {
    const user = requireUser(request)
    const { role, isCsAgent, isSportCsAgent, isInstitutionCsMerchant } = user
    const worksHere = role !== 'user' || isCsAgent || isSportCsAgent || isInstitutionCsMerchant
    const obstacles = [...(worksHere ? [worksForOthers] : []), ...deletion.obstaclesFor(user)]
    return obstacles.map(texts => ({ message: textFor(request, texts) }))
  }

  /** What a family has paid for takes as long to lose as an old account. */
  const canDeleteAtOnce = ({ id: uid, createdAt }: Stored<User>) =>
    Date.now() - createdAt < IMMEDIATE_WITHIN_DAYS * DAY_MS && !db.collection(Orders).count({ uid, status: 'paid' })

  on(app, readDeletionStatus, async request => {
    const user = requireUser(request)
    const canDeleteImmediately = canDeleteAtOnce(user)
    return {
      coolingDays: COOLING_DAYS,
      immediateWithinDays: IMMEDIATE_WITHIN_DAYS,
      canDeleteImmediately,
      requiresSms: !canDeleteImmediately && user.phone !== '',
      blockers: blockersOf(request),
      pendingDeletion: Boolean(user.deletionDueAt),
      deletionDueAt: dueText(user),
    }
  })

  on(app, requestDeletion, async request => {
    const user = requireUser(request)
    const { code, immediate } = readInput(request.body, { code: optional(codeInput), immediate: optional(flag()) })
    const blockers = blockersOf(request)
    if (blockers.length) {
      throw new ApiProblem(409, 'DELETION_BLOCKED', ['当前无法注销', 'Deletion is not available'], { blockers })
    }
    if (immediate && canDeleteAtOnce(user)) {
      deletion.complete(user.id)
      return { immediate: true, accountDeleted: true }
    }
    if (!user.deletionDueAt) {
      if (user.phone) spendTextCode(db, user.phone, 'security', code ?? '', request)
      users.update(user.id, each => (each.deletionDueAt = Date.now() + COOLING_DAYS * DAY_MS))
      sessions.disconnect(user.id)
    }
    return { immediate: false, deletionDueAt: dueText(users.get(user.id)!) }
  })

  on(app, callOffDeletion, async request => {
    users.update(requireUser(request).id, user => (user.deletionDueAt = null))
    return { ok: true }
  })
}

/** Some callers don't name their device, but they must be seen and can be signed out like all others. */
function deviceIdOf({ id, deviceId }: Stored<Session>): string {
  return deviceId || `session-${id}`
}

function dueText({ deletionDueAt }: User): string {
  return deletionDueAt ? new Date(deletionDueAt).toISOString() : ''
}

const worksForOthers: Texts = [
  '该账号有机构或平台的管理权限，请先联系管理员解除',
  'This account works for an institution or the platform. Ask an administrator to end that first',
]
const phoneIsFixed = new ApiProblem(403, 'PHONE_CHANGE_NOT_ALLOWED', [
  '请先验证当前手机号；如号码已停用，请联系客服',
  'Verify your current number. If you no longer have it, contact customer service',
])

const codeNeeded = new ApiProblem(403, 'CODE_REQUIRED', [
  '请到「账号安全」用验证码设置密码',
  'Set your password under “Account security”, by a code',
])

export default routes
