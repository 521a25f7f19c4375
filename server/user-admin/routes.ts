/** All accounts, for administrators. A role is checked with every call, so a change holds at once. */
import type { Sent } from '@/base/calls'
import { daysSinceMonday } from '@/base/dates'
import { exceedsNicknameWidth } from '@/model/account/nickname'
import { ROLES } from '@/model/account/roles'
import { changeAccount, deleteAccount, listRoles, listUsers, setRole } from '@/model/user-admin/calls'
import type { UserRow } from '@/model/user-admin/user-answers'
import { hashNewPassword, passwordInput, setPasswordHash } from '../account/credentials'
import { accountPhoneOf, phoneInput, searchedNumber } from '../account/phone-numbers'
import { Users, type User } from '../account/records'
import { on } from '../core/calls'
import { startOfToday } from '../core/days'
import type { Stored } from '../core/documents'
import { oneOf, optional, readInput, text, wholeNumber } from '../core/input'
import { DAY_MS } from '../core/limits'
import { ApiProblem, notFound } from '../core/problem'
import type { Routes } from '../core/services'
import { InstitutionWorkflow } from '../institutions/institution-workflow'
import { Institutions } from '../institutions/records'
import { markPhoneProven } from '../sign-in/sign-in'

const MAX_PAGE = 100

function rowOf({ id, nickName, phone, role, isCsAgent }: Stored<User>): UserRow {
  return { uid: id, nickName, phone, role, isCsAgent }
}

function searchFor(keyword: string) {
  const number = searchedNumber(keyword)
  return { containing: { id: number, phone: number, nickName: keyword } }
}

const routes: Routes = (app, { db, deletion, sessions, notices }) => {
  const users = db.collection(Users)

  function userOf({ params }: { params: Sent<{ uid: number }> }): Stored<User> {
    const user = users.get(readInput(params, { uid: wholeNumber() }).uid)
    if (!user) throw notFound()
    return user
  }

  /** Nobody could make a new one. */
  function keepLastAdmin({ role }: User): void {
    if (role !== 'admin' || users.count({ role }) > 1) return
    throw new ApiProblem(409, 'LAST_ADMIN', ['至少需要保留一名管理员', 'There has to be at least one administrator'])
  }

  on(app, listRoles, async () => ({ roles: ROLES }))

  on(app, listUsers, async ({ query }) => {
    const { q, role, ...paging } = readInput(query, {
      q: optional(text({ max: 100 })),
      role: optional(oneOf(ROLES)),
      limit: optional(wholeNumber({ min: 1, max: MAX_PAGE })),
      offset: optional(wholeNumber()),
    })
    const page = { order: '-id', limit: paging.limit ?? MAX_PAGE, offset: paging.offset ?? 0 } as const
    const where = role ? { role } : {}
    const { found, count } = q
      ? await users.findPageInBackground(where, { ...page, ...searchFor(q) })
      : { found: users.find(where, page), count: users.count(where) }
    const today = startOfToday()
    return {
      users: found.map(rowOf),
      total: count,
      roleCounts: Object.fromEntries(ROLES.map(each => [each, users.count({ role: each })])),
      todayNew: users.count({ createdAt: { gte: today } }),
      weekNew: users.count({ createdAt: { gte: today - daysSinceMonday(new Date(today + DAY_MS / 2)) * DAY_MS } }),
    }
  })

  on(app, setRole, async request => {
    const user = userOf(request)
    const { role } = readInput(request.body, { role: oneOf(ROLES) })
    if (role !== user.role) {
      keepLastAdmin(user)
      const isInstitutionCsMerchant = role === 'merchant'
      db.transaction(() => {
        const schools = isInstitutionCsMerchant ? [] : db.collection(Institutions).find({ merchantUid: user.id })
        for (const school of schools) new InstitutionWorkflow(db).setMerchant(school, { merchantUid: null })
        users.update(user.id, each => Object.assign(each, { role, isInstitutionCsMerchant, updatedAt: Date.now() }))
      })
      // An open socket would go on hearing what the old role may hear.
      sessions.disconnect(user.id)
    }
    return { user: rowOf(userOf(request)) }
  })

  on(app, changeAccount, async request => {
    const {
      nickName: typedName,
      password,
      confirmPassword,
      countryCode,
      phone: typed,
      seenPhone,
      seenNickName,
    } = readInput(request.body, {
      ...phoneInput,
      phone: optional(phoneInput.phone),
      nickName: text({ max: 100 }),
      seenPhone: optional(text()),
      seenNickName: optional(text()),
      password: optional(passwordInput),
      confirmPassword: optional(passwordInput),
    })
    if (!typedName) throw new ApiProblem(400, 'INVALID_NICKNAME', ['昵称不能为空', 'Nickname cannot be empty'])
    const given = typed && accountPhoneOf({ countryCode, phone: typed })
    if (password !== null && password !== confirmPassword) {
      throw new ApiProblem(400, 'PASSWORD_MISMATCH', ['两次输入的新密码不一致', 'New passwords do not match'])
    }
    const passwordHash = password && (await hashNewPassword(password, request))

    const { id, ...before } = userOf(request)
    // Whoever came by WeChat or Apple may have none yet.
    const phone = given && given !== seenPhone ? given : before.phone
    const nickName = typedName === seenNickName ? before.nickName : typedName
    if (nickName !== before.nickName && exceedsNicknameWidth(nickName)) {
      throw new ApiProblem(400, 'NICKNAME_TOO_LONG', ['昵称过长', 'This nickname is too long'])
    }
    if (phone !== before.phone && users.count({ phone })) {
      throw new ApiProblem(409, 'PHONE_IN_USE', ['该手机号已绑定其他账号', 'This number is linked to another account'])
    }
    db.transaction(() => {
      users.update(id, user => Object.assign(user, { nickName, updatedAt: Date.now() }))
      if (phone !== before.phone) markPhoneProven(db, id, { phone, phoneVerifySource: 'admin' })
      if (passwordHash) setPasswordHash(db, id, passwordHash)
    })
    // Whoever has the old number by now may have come in by a code. One that nobody has proven has let nobody in.
    const isNumberReplaced = phone !== before.phone && before.phoneVerifySource !== ''
    if (passwordHash || isNumberReplaced) notices.signOutEverywhere(id, { except: request.session?.id })
    return { user: rowOf(userOf(request)) }
  })

  on(app, deleteAccount, async request => {
    const user = userOf(request)
    keepLastAdmin(user)
    const [obstacle] = deletion.obstaclesFor(user)
    if (obstacle) throw new ApiProblem(409, 'DELETION_BLOCKED', obstacle)
    deletion.complete(user.id)
    return { ok: true }
  })
}

export default routes
