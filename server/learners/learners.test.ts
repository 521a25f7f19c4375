/*
 * Plays families, spouses and administrators against one test server, to check who may see, change
 * or take over a child's profile. `newFamily` makes an account with its profiles, and the `Caller`
 * it gives sends requests under its own session. What has no route here, such as an expired code
 * or an unproven phone, is set straight in the database. Accounts are new in each test but the
 * database is shared, so an ID-card number once given to a child stays taken in later tests unless
 * its holder is deleted.
 */
import jsQR from 'jsqr'
import sharp from 'sharp'
import { expect, test, vi } from 'vitest'
import { createBlankLearnerProfile } from '@/model/learners/profiles'
import { newUser, Users } from '../account/records'
import { DAY_MS } from '../core/limits'
import { formOf, openTestServer } from '../core/test-server'
import { demoAccounts } from '../demo/accounts'
import { SystemMessages } from '../notices/records'
import { keepAppealPhoto } from './appeals'
import { AppealPhotos, IdCardAppeals, LearnerProfiles, SpouseInvites } from './records'

const { api, services } = await openTestServer()
const { db } = services

/**
 * The session is begun without a login. `send` gives only the body, so a refusal shows as its
 * `error` and not as a status.
 */
function callerOf(uid: number) {
  const headers = { authorization: `Bearer ${services.sessions.begin(uid, { id: '', label: '' }).token}` }
  const send = async (method: 'GET' | 'POST' | 'PATCH' | 'DELETE', url: string, payload?: object) =>
    (await api.inject({ method, url, payload, headers })).json()
  return { uid, headers, send, profiles: async () => (await send('GET', '/cefr/profiles')).list }
}
type Caller = ReturnType<typeof callerOf>
/**
 * Texts are pairs with the Chinese one first, and that is what the tests compare.
 */
const toldTo = ({ uid }: Caller) =>
  db
    .collection(SystemMessages)
    .find({ uid })
    .map(({ body }) => body[0])

const admin = callerOf(demoAccounts.admin.id)
const PERSON = { nameZh: '张三', birthDate: '2016-04-12', gender: '女', nationality: '中国' }
/**
 * Each child has the same name and birth date, and by default no ID number. A test that needs a
 * second, different child has to change the name.
 */
const child = (idCardNo = '') => ({ ...createBlankLearnerProfile('child'), ...PERSON, relation: '母亲', idCardNo })
const adult = (gender: string) => ({ ...createBlankLearnerProfile('adult'), ...PERSON, gender })

let families = 0

/**
 * The counter gives every account its own phone: 13700000000, then 13700000001. Profiles are sent
 * one after another because tests pick them by position. Refusals go unnoticed here.
 */
async function newFamily(...profiles: object[]): Promise<Caller> {
  const phone = String(13700000000 + families++)
  const caller = callerOf(db.collection(Users).insert(newUser({ phone, nickName: '某家' })).id)
  for (const profile of profiles) await caller.send('POST', '/cefr/profiles', profile)
  return caller
}

const invite = async (from: Caller): Promise<string> => (await from.send('POST', '/user/spouse/invite')).code
/**
 * Gives only the error, so `undefined` means that the code was accepted.
 */
const redeem = async (by: Caller, code: string) => (await by.send('POST', '/user/spouse/redeem', { code })).error

test('an account holds one adult and two children, and no number of another family’s child', async () => {
  const number = '110099201604120011'
  const family = await newFamily(adult('女'), child(number), child())
  // An identical form counts as the same request sent twice: it gives back the third profile
  // instead of hitting the limit.
  expect((await family.send('POST', '/cefr/profiles', child())).id, 'sent again').toBe((await family.profiles())[2].id)
  // The changed name matters, as the form would otherwise pass for a repeat.
  for (const form of [adult('男'), { ...child(), nameZh: '张四' }]) {
    expect((await family.send('POST', '/cefr/profiles', form)).error).toBe('PROFILE_LIMIT')
  }
  const other = await newFamily(child())
  const [{ id }] = await other.profiles()
  expect(await other.send('PATCH', `/cefr/profiles/${id}`, child(number))).toMatchObject({
    error: 'ID_CARD_CONFLICT',
    conflict: { ownerNick: '某家', childName: '张三' },
  })
  // Type and owner in the form are ignored. Only the gender changes, and the profile is still a
  // child in the same account.
  await other.send('PATCH', `/cefr/profiles/${id}`, { ...adult('男'), relation: '其他', uid: family.uid })
  expect(await other.profiles()).toMatchObject([{ type: 'child', gender: '男' }])
  expect((await family.send('PATCH', `/cefr/profiles/${id}`, child())).error).toBe('NOT_FOUND')
  expect((await family.send('GET', `/admin/users/${other.uid}/learner-profiles`)).error).toBe('FORBIDDEN')
  // Even an administrator must name the account that holds the profile, and this one belongs to
  // `other`.
  expect((await admin.send('DELETE', `/admin/users/${family.uid}/learner-profiles/${id}`)).error).toBe('NOT_FOUND')
})

test('neither numbers of children nor invitations are to be had by a crowd of accounts', async () => {
  const family = await newFamily(child())
  const [{ id }] = await family.profiles()
  // Fourteen fixed digits and four counted ones make a new 18-digit number each time: 3 gives
  // 110099201604131003. Nobody holds them, so the refusal of the eleventh comes from the count
  // alone.
  const save = (number: number) => family.send('PATCH', `/cefr/profiles/${id}`, child(`11009920160413${1000 + number}`))
  for (let tries = 0; tries < 10; tries++) expect((await save(tries)).id).toBe(id)
  expect((await save(10)).error).toBe('TOO_MANY_TRIES')

  const unproven = await newFamily(child())
  db.collection(Users).update(unproven.uid, user => (user.phoneVerifySource = ''))
  // The number belongs to a child from the first test, but an account with an unproven phone hears
  // only that the phone must be verified, not that the number is taken.
  for (const [url, asked] of [
    ['/cefr/profiles', child('110099201604120011')],
    ['/user/spouse/invite', {}],
  ] as const) {
    expect((await unproven.send('POST', url, asked)).error).toBe('PHONE_REVERIFY_REQUIRED')
  }
  // Without an ID number the unproven account may still add a child.
  expect((await unproven.send('POST', '/cefr/profiles', { ...child(), nameZh: '张四' })).type).toBe('child')
})

test('a code binds once; the spouse then reads the children, changes nothing, and loses them with the binding', async () => {
  // The third account is a woman like the wife, to get the mismatch. The husband starts without an
  // adult profile, to be refused for that first.
  const [wife, husband, third] = [
    await newFamily(adult('女'), child()),
    await newFamily(),
    await newFamily(adult('女')),
  ]
  const code = await invite(wife)
  expect((await wife.send('POST', '/user/spouse/invite')).error).toBe('INVITE_REGEN_TOO_SOON')
  const qrUrl = `/user/spouse/invite-qrcode?code=${code}`
  const { rawPayload } = await api.inject({ url: qrUrl, headers: wife.headers })
  // The picture is decoded as a phone would do it. jsQR wants four bytes for each pixel, hence the
  // added alpha channel.
  const { data, info } = await sharp(rawPayload).ensureAlpha().raw().toBuffer({ resolveWithObject: true })
  expect(jsQR(new Uint8ClampedArray(data), info.width, info.height)?.data).toContain(`?bindCode=${code}`)
  expect((await third.send('GET', qrUrl)).error).toBe('INVITE_NOT_FOUND')

  // The refusals come first and must not use up the code, since the husband redeems the same one
  // afterwards.
  expect(await redeem(wife, code)).toBe('SELF_BIND')
  expect(await redeem(third, code)).toBe('GENDER_MISMATCH')
  expect(await redeem(husband, code)).toBe('NEED_ADULT_PROFILE')
  await husband.send('POST', '/cefr/profiles', adult('男'))
  expect(await redeem(husband, code)).toBeUndefined()
  expect(await redeem(husband, code), 'sent again').toBeUndefined()

  // The first profile is his own adult one. Exactly one more may follow, the child: the wife's
  // adult profile is not shared.
  const [, shared, ...more] = await husband.profiles()
  expect([shared, ...more]).toMatchObject([{ type: 'child', sharedFromSpouse: true, readOnly: true }])
  expect((await husband.send('PATCH', `/cefr/profiles/${shared.id}`, child())).error).toBe('READ_ONLY')
  expect(await redeem(husband, await invite(third))).toBe('SPOUSE_ALREADY_BOUND')
  await wife.send('DELETE', '/user/spouse/unbind')
  expect(await husband.profiles()).toHaveLength(1)
  // Ending the binding does not bring the code back to life.
  expect(await redeem(husband, code)).toBe('INVITE_USED')
})

test('a code expires, and whoever keeps guessing is not let in even with the right one', async () => {
  const [wife, guesser] = [await newFamily(adult('女')), await newFamily(adult('男'))]
  const old = await invite(wife)
  // Invites are stored under the id of the account that made them. This ends the code without
  // waiting.
  db.collection(SpouseInvites).update(wife.uid, stored => (stored.expiresAt = Date.now()))
  expect(await redeem(guesser, old)).toBe('INVITE_EXPIRED')
  for (let guess = 0; guess < 10; guess++) expect(await redeem(guesser, `00000${guess}`)).toBe('INVITE_NOT_FOUND')
  // The code is a fresh one, but after the ten guesses the limit answers before the code counts.
  expect(await redeem(guesser, await invite(wife))).toBe('TOO_MANY_TRIES')
})

test('only the holder of a child answers a request for it, and a deleted account ends the binding', async () => {
  const idCardNo = '110099201604120022'
  // The holder has no adult profile yet, so there is no gender to compare and the man's request
  // goes through. The woman below is refused only because the holder has added one by then.
  const [holder, asker] = [await newFamily(child(idCardNo)), await newFamily(adult('男'))]
  await asker.send('POST', '/user/spouse/co-view-request', { idCardNo })
  expect(toldTo(holder)).toEqual([expect.stringContaining('「某家」请求共同查看「张三」')])
  await holder.send('POST', '/cefr/profiles', adult('女'))
  const woman = await newFamily(adult('女'))
  const refusal = async (by: Caller) => (await by.send('POST', '/user/spouse/co-view-request', { idCardNo })).error
  expect(await refusal(woman), 'it could never be accepted').toBe('GENDER_MISMATCH')
  const [{ id }] = (await holder.send('GET', '/user/spouse/status')).pendingCoViewRequests
  // The asker knows of the request but cannot accept it in the holder's place.
  expect((await asker.send('POST', `/user/spouse/co-view-request/${id}/accept`)).error).toBe('NOT_FOUND')
  await holder.send('POST', `/user/spouse/co-view-request/${id}/accept`)
  expect(await holder.send('GET', '/user/spouse/status')).toMatchObject({ bound: true, pendingCoViewRequests: [] })
  expect(await refusal(await newFamily(adult('男')))).toBe('SPOUSE_ALREADY_BOUND')
  // The deletion must reach both sides: the asker is no longer bound, and the child's profile is
  // gone.
  services.deletion.complete(holder.uid)
  expect((await asker.send('GET', '/user/spouse/status')).bound).toBe(false)
  expect(db.collection(LearnerProfiles).count({ idCardNo })).toBe(0)
})

test('an appeal’s photos are private, and its approval moves the child', async () => {
  const idCardNo = '11009920160412003X'
  const [holder, claimant] = [await newFamily(child(idCardNo)), await newFamily()]
  // A real picture, because the upload checks and cleans the file.
  const picture = sharp({ create: { width: 8, height: 8, channels: 3, background: 'red' } })
  const form = await formOf(await picture.png().toBuffer())
  const headers = { ...form.headers, ...claimant.headers }
  const { url } = (await api.inject({ ...form, headers, url: '/user/spouse/appeal/upload' })).json()
  const statusFor = async ({ headers }: Caller) => (await api.inject({ url, headers })).statusCode
  expect(await Promise.all([claimant, admin, holder].map(statusFor))).toEqual([200, 200, 404])

  const appeal = { idCardNo, childPhotoUrl: url, idFrontUrl: url, idBackUrl: url }
  // The photo belongs to the claimant, so another family cannot name it in an appeal of its own.
  expect((await (await newFamily()).send('POST', '/user/spouse/appeal', appeal)).error).toBe('INVALID_INPUT')
  // The first appeal is refused so that the second shows that filing again is allowed, while the
  // third meets the one still waiting.
  const rejected = await claimant.send('POST', '/user/spouse/appeal', appeal)
  await admin.send('POST', `/admin/id-card-appeals/${rejected.id}/reject`, { adminNote: '照片太暗' })
  const { id } = await claimant.send('POST', '/user/spouse/appeal', appeal)
  expect((await claimant.send('POST', '/user/spouse/appeal', appeal)).error).toBe('APPEAL_PENDING')
  const { list } = await admin.send('GET', '/admin/id-card-appeals?filter=pending')
  expect(list[0]).toMatchObject({
    ...appeal,
    id,
    userId: claimant.uid,
    userNick: '某家',
    holder: { userId: holder.uid },
  })
  expect(await admin.send('GET', '/admin/id-card-appeals/pending-count')).toEqual({ pending: list.length })

  const approve = (seenHolder: number) => admin.send('POST', `/admin/id-card-appeals/${id}/approve`, { seenHolder })
  expect((await approve(claimant.uid)).error).toBe('HOLDER_CHANGED')
  await approve(holder.uid)
  expect((await admin.send('POST', `/admin/id-card-appeals/${id}/reject`)).error).toBe('APPEAL_DECIDED')
  const decided = await admin.send('GET', '/admin/id-card-appeals?filter=approved')
  // The child has moved, yet the decided appeal still names the account that held it before.
  expect(decided.list[0]).toMatchObject({ id, holder: { userId: holder.uid } })
  expect([await holder.profiles(), await claimant.profiles()]).toMatchObject([[], [{ idCardNo }]])
  const told = [toldTo(claimant), toldTo(holder)].flat()
  // The exact list also proves that the attempt with the wrong holder sent no notice: two for the
  // claimant, one for the former holder.
  expect(told).toEqual(['照片太暗', '已转到您的账号', '已转到其监护人'].map(part => expect.stringContaining(part)))
  services.deletion.complete(claimant.uid)
  expect(db.collection(AppealPhotos).count({ url })).toBe(0)
})

test('papers go a month after the decision on their appeal, and when they were never sent', async () => {
  const { uid } = await newFamily()
  // Stored without the upload route, so a single byte will do as a file.
  const [decided, waiting, unsent] = [1, 2, 3].map(() =>
    keepAppealPhoto(services, uid, '.png', key => services.media.put(key, Buffer.of(1))),
  )
  for (const [url, status] of [
    [decided, 'approved'],
    [waiting, 'pending'],
  ] as const) {
    const photos = { childPhotoUrl: url!, idFrontUrl: url!, idBackUrl: url! }
    // There is no `decidedAt`, so the time of the approved appeal runs from `createdAt`.
    const filed = { uid, status, createdAt: Date.now(), adminNote: '' }
    db.collection(IdCardAppeals).insert({ ...filed, ...photos, idCardNo: '110099201604120011' })
  }
  const left = () =>
    db
      .collection(AppealPhotos)
      .find({ uid })
      .map(({ url }) => url)
  services.expiry.endOverdue()
  // Nothing is old enough yet. The unsent photo stays because its file is new, although no appeal
  // names it.
  expect(left()).toEqual([decided, waiting, unsent])
  // Only `Date` is faked, so real timers go on running. After 31 days the approved appeal is
  // dropped first, which leaves its photo unnamed, and it goes in the same run. The unsent photo
  // is now old enough to go too, while the pending appeal still holds on to its own.
  vi.useFakeTimers({ now: Date.now() + 31 * DAY_MS, toFake: ['Date'] })
  services.expiry.endOverdue()
  vi.useRealTimers()
  expect(left()).toEqual([waiting])
  expect(db.collection(IdCardAppeals).count({ uid })).toBe(1)
})
