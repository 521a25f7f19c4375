/** What an account can't do until its owner has settled something: its deletion, its password, its phone number. */
import type { FastifyRequest } from 'fastify'
import type { Documents, Stored } from '../core/documents'
import { DAY_MS } from '../core/limits'
import { ApiProblem } from '../core/problem'
import { isDevelopmentCall, type Development } from '../core/web/development'
import { SystemSettings } from '../system-settings/records'
import { Credentials, type User } from './records'

/** Everything else is refused while an account waits for its deletion. */
const openWhileDeletionWaits = /^\/(auth\/.*|user\/me|user\/account\/deletion(\/cancel)?)$/

type Action = 'order' | 'message' | 'review' | 'profile'

const actions: readonly (readonly [Action, RegExp])[] = [
  ['order', /^POST \/user\/enrollment-orders\/pay$/],
  ['message', /^POST \/cs\/conversations\/[^/]+\/(messages|smart-reply)/],
  ['review', /^(POST|PATCH) \/(institutions|hub)\/public\/([^/]+\/reviews|review\/)/],
  ['profile', /^(PATCH \/user\/profile|POST \/user\/(avatar|passport)\/upload)$/],
]

/** Without a proven number. Reviews can be written all the same, and their stars count once there is one. */
const restrictedActions: Record<'soft' | 'hard', readonly Action[]> = {
  soft: ['order', 'message'],
  hard: ['order', 'message', 'profile'],
}

const SOFT_DAYS = 30

/** Why the account's state does not allow this call, or null. */
export function findRestriction(
  db: Documents,
  user: Stored<User>,
  { method, routeOptions: { url = '' } }: FastifyRequest,
): ApiProblem | null {
  if (user.deletionDueAt) return openWhileDeletionWaits.test(url) ? null : deletionWaits
  const action = actions.find(([, pattern]) => pattern.test(`${method} ${url}`))?.[0]
  if (!action) return null
  if (user.mustChangePassword && action !== 'profile') return passwordIsInitial
  const state = phoneStateOf(db, user)
  const restricted = state.phoneRestrictionLevel ? restrictedActions[state.phoneRestrictionLevel] : []
  if (!restricted.includes(action)) return null
  const { phoneCorrectionAvailable } = user
  return phoneNotProven(user, { ...state, phoneCorrectionAvailable, restrictedActions: restricted })
}

function phoneNotProven({ phone }: User, details: object): ApiProblem {
  return new ApiProblem(
    403,
    'PHONE_REVERIFY_REQUIRED',
    phone
      ? ['请先验证手机号', 'Please verify your phone number first']
      : ['请先绑定手机号', 'Please add your phone number first'],
    { ...details },
  )
}

export function isPhoneProven({ phone, phoneVerifySource, needsPhoneReverify }: User): boolean {
  return phone !== '' && phoneVerifySource !== '' && !needsPhoneReverify
}

/** For what a crowd of accounts could find out by trying: they are free, and phone numbers are not. */
export function requireProvenPhone(user: User): void {
  if (!isPhoneProven(user)) throw phoneNotProven(user, {})
}

/** An unproven number is only mentioned until the deadline. An account without any number never gets that far. */
export function phoneStateOf(db: Documents, { phone, needsPhoneReverify, reverifyDeadlineAt }: User) {
  if (!phone) return { phoneRestrictionLevel: 'soft', reverifyDeadlineAt: null } as const
  const deadline = needsPhoneReverify ? (reverifyDeadlineAt ?? commonDeadline(db)) : null
  if (deadline === null) return { phoneRestrictionLevel: null, reverifyDeadlineAt: null }
  const daysOver = (Date.now() - deadline) / DAY_MS
  return {
    phoneRestrictionLevel: daysOver <= 0 ? null : daysOver <= SOFT_DAYS ? ('soft' as const) : ('hard' as const),
    reverifyDeadlineAt: new Date(deadline).toISOString(),
  }
}

function commonDeadline(db: Documents): number | null {
  return Date.parse(`${db.read(SystemSettings).phoneReverifyDeadlineDate}T23:59:59`) || null
}

const deletionWaits = new ApiProblem(403, 'ACCOUNT_PENDING_DELETION', [
  '账号处于注销冷静期',
  'This account is waiting for its deletion',
])

const passwordIsInitial = new ApiProblem(403, 'PASSWORD_CHANGE_REQUIRED', [
  '请先修改初始登录密码',
  'Please change your initial password first',
])

/** Demo accounts with a password: everybody knows it, and their phone numbers may be somebody's. */
export function isClosedDemo(db: Documents, development: Development, uid: number, request: FastifyRequest): boolean {
  return db.collection(Credentials).get(uid)?.isDemo === true && !isDevelopmentCall(development, request)
}
