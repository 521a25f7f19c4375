import { readGuardianPassport, saveProfile, uploadAvatar, uploadGuardianPassport } from '@/model/account/calls'
import { isValidEmail } from '@/model/account/email'
import { GUARDIAN_RELATIONS } from '@/model/account/enrollment-info'
import { exceedsNicknameWidth } from '@/model/account/nickname'
import { callerOf, requireUser } from '../core/access'
import { on } from '../core/calls'
import { flag, matching, oneOf, optional, readChanges, text } from '../core/input'
import { ApiProblem, notFound } from '../core/problem'
import type { Routes } from '../core/services'
import { cleanFile } from '../media/file-kinds'
import { followFamilyWish } from '../institutions/hidden-pupils'
import { sessionUserOf } from '../sign-in/session-user'
import { emptyFamilyInfo, FamilyInfos, GuardianPassports } from './family-info-records'
import { countProfileChange } from './profile-changes'
import { Users, type User } from './records'

const AVATARS = 'avatars'
const AVATAR_BYTES = 5 * 1024 * 1024
const PASSPORT_BYTES = 15 * 1024 * 1024

const timeOfDay = optional(matching(/^([01]\d|2[0-3]):[0-5]\d$/))

const familyInput = {
  childNameZh: optional(text({ max: 32 })),
  childNameEn: optional(text({ max: 32 })),
  childBirthDate: optional(matching(/^\d{4}-(0[1-9]|1[0-2])-(0[1-9]|[12]\d|3[01])$/)),
  childGender: optional(oneOf(['male', 'female'])),
  childNationality: optional(text({ max: 60 })),
  childProfileVisible: flag(),
  childDisplayNameMode: oneOf(['zh', 'en']),
  city: optional(text({ max: 100 })),
  guardianName: optional(text({ max: 32 })),
  guardianRelation: optional(oneOf(GUARDIAN_RELATIONS)),
  classStartTime: timeOfDay,
  classEndTime: timeOfDay,
  lunchOrdered: optional(flag()),
  childEnglishLevel: optional(text({ max: 2000 })),
}

const routes: Routes = (app, { db, media, deletion }) => {
  const users = db.collection(Users)
  const families = db.collection(FamilyInfos)
  const passports = db.collection(GuardianPassports)

  // Earlier versions only noted the wish.
  for (const { id } of families.find({ childProfileVisible: false })) followFamilyWish(db, id)

  function changeUser(uid: number, change: Partial<User>) {
    return users.update(uid, user => Object.assign(user, change, { updatedAt: Date.now() }))!
  }

  on(app, saveProfile, async request => {
    const { id, nickName, email } = requireUser(request)
    const change = readChanges(request.body, { nickName: text({ max: 100 }), email: text({ max: 254 }) })
    const family = readChanges(request.body, familyInput)
    if (change.nickName !== undefined) checkNickname(change.nickName)
    if (change.email !== undefined) checkEmail(change.email)
    const user = db.transaction(() => {
      if ((change.nickName ?? nickName) !== nickName) countProfileChange(db, id, 'nickname')
      if ((change.email ?? email) !== email) countProfileChange(db, id, 'email')
      if (Object.keys(family).length) {
        families.update(id, info => Object.assign(info, family)) ??
          families.insert({ ...emptyFamilyInfo, ...family, id })
        followFamilyWish(db, id)
      }
      return changeUser(id, change)
    })
    return { user: sessionUserOf(db, user) }
  })

  on(app, uploadAvatar, async (request, reply) => {
    const { id, avatarUrl } = requireUser(request)
    const { path } = await media.receive(request, reply, { maxBytes: AVATAR_BYTES })
    const extension = await cleanFile(path, 'image', callerOf(request))
    countProfileChange(db, id, 'avatar')
    // Under its old key the new picture also stands where the old one was noted: beside reviews and messages.
    const oldKey = uploadedKeyOf(avatarUrl)
    const key = oldKey?.endsWith(extension) ? oldKey : media.newKey(AVATARS, `avatar${extension}`)
    media.take(key, path, id)
    if (oldKey && oldKey !== key) media.delete(oldKey)
    return { user: sessionUserOf(db, changeUser(id, { avatarUrl: { key, updatedAt: Date.now() } })) }
  })

  on(app, uploadGuardianPassport, async (request, reply) => {
    const { id } = requireUser(request)
    const { path } = await media.receive(request, reply, { maxBytes: PASSPORT_BYTES })
    const key = media.newKey('private/passports', `passport${await cleanFile(path, 'image', callerOf(request))}`)
    media.take(key, path, id)
    deletePassport(id)
    passports.insert({ id, key })
    return { user: sessionUserOf(db, changeUser(id, {})) }
  })

  on(app, readGuardianPassport, async (request, reply) => {
    const passport = passports.get(requireUser(request).id)
    if (!passport) throw notFound()
    return media.send(passport.key, reply)
  })

  function deletePassport(uid: number): void {
    const old = passports.get(uid)
    if (old) media.delete(old.key)
    passports.delete({ id: uid })
  }

  deletion.cleanUpBy(uid => {
    const avatarKey = uploadedKeyOf(users.get(uid)?.avatarUrl)
    if (avatarKey) media.delete(avatarKey)
    deletePassport(uid)
    followFamilyWish(db, uid, { isLeaving: true })
    families.delete({ id: uid })
  })
}

/** Undefined for a picture that is not the user's own. */
function uploadedKeyOf(avatar: User['avatarUrl'] | undefined): string | undefined {
  return typeof avatar === 'object' && avatar.key.startsWith(`${AVATARS}/`) ? avatar.key : undefined
}

function checkNickname(name: string): void {
  if (!name) throw new ApiProblem(400, 'INVALID_NICKNAME', ['昵称不能为空', 'Nickname cannot be empty'])
  if (!exceedsNicknameWidth(name)) return
  throw new ApiProblem(400, 'INVALID_NICKNAME', [
    '昵称最多16个汉字或32个字符',
    'Nickname: max 16 CJK characters or 32 letters',
  ])
}

function checkEmail(email: string): void {
  if (isValidEmail(email)) return
  throw new ApiProblem(400, 'INVALID_EMAIL', ['请输入正确的邮箱地址', 'Enter a valid email address'])
}

export default routes
