/*
 * Sends requests to a test server on behalf of people who do not own the records, and checks that
 * nothing comes out or changes. While the module loads, one word is planted in records of a family
 * and its school, and the ids of these records fill the addresses and fields of the requests. The
 * first test searches the answers for that word and compares the owners' pages before and after.
 * The second sends right and wrong numbers and looks for a difference between the answers. Both
 * share one database, so the second starts from what the first has left.
 */
import type { InjectOptions } from 'fastify'
import { expect, test } from 'vitest'
import { emptyMdacForm } from '@/model/arrival-card/form'
import { createBlankLearnerProfile } from '@/model/learners/profiles'
import { newUser, Users } from '../account/records'
import { addTraveler, timedForm } from '../arrival-card/travelers'
import { Conversations, Messages } from '../chat/records'
import { demoAccounts } from '../demo/accounts'
import { writeConversation } from '../demo/conversations'
import { demoMerchants, familyUid } from '../demo/families'
import { demoLearners } from '../demo/learners'
import { demoOrder, school } from '../demo/orders'
import { Orders } from '../enrollment/records'
import { keepAppealPhoto } from '../learners/appeals'
import { CoViewRequests, LearnerProfiles, SpouseInvites } from '../learners/records'
import { AssessmentResults } from '../level-test/result-records'
import { SystemMessages } from '../notices/records'
import { newReview, Reviews } from '../reviews/records'
import { collectRoutes, formOf, openTestServer, type Route } from './test-server'

const everyRoute = collectRoutes()
const { api, services } = await openTestServer()
const { db, media } = services
/** The others are for administrators, for this machine, or for whoever is not signed in yet. */
const routes = everyRoute.filter(({ url }) => !/^\/(admin|dev|auth|captcha)\/|^\/cs\/ws$/.test(url))

const family = familyUid('小满妈妈')
const merchant = demoMerchants.twinPalms
const schoolId = 101
/**
 * The guest has no account: `null` ends up as a call without an id, and so without an
 * authorization header.
 */
const outsiders = Object.entries({ guest: null, ...demoAccounts }).filter(([name]) => name !== 'admin')

// --- what the family and its school keep to themselves -------------------------------------------------------------------

const SECRET = 'Zephyrine'
const { id: profileId, idCardNo } = demoLearners.otherChild
/**
 * Runs as the module loads, so `db`, `media`, `SECRET` and `profileId` have to stand above it, and
 * `subjects` and `parameters`, which read its result, below.
 */
const ids = addSecrets()

function addSecrets() {
  const createdAt = Date.now()
  writeConversation(db, family, { kind: 'institution', subjectId: schoolId }, merchant, createdAt, [
    ['user', SECRET],
    ['agent', { type: 'image', mediaKey: 'chat/secret.png' }],
  ])
  const conversation = db.collection(Conversations).first({ userUid: family, kind: 'institution' })!.id
  const form = { ...emptyMdacForm(), name: SECRET }
  // The key has to stay the same as `parameters.key`, or no address would name this traveler.
  addTraveler(db, { uid: family, label: '', ...timedForm(form), source: 'self', expiresAt: null }, 'cloud_secret')
  db.collection(LearnerProfiles).update(profileId, profile => (profile.nameEn = SECRET))
  db.collection(AssessmentResults).insert({ profileId, finishedAt: createdAt, result: { advice: SECRET } })
  const review = { ...newReview({ uid: family, content: SECRET }), institutionId: schoolId, hubItemId: null }
  const texts = [SECRET, SECRET] as const
  const notice = { uid: family, title: texts, body: texts, payload: { type: 'system' }, isRead: false, createdAt }
  const order = demoOrder(family, { ...school(schoolId), title: SECRET }, 'pending', 0)
  // The file holds the word itself, so an answer that hands out the photo shows it in its body. Of
  // the address only what follows the last slash is returned, to stand for `:name`.
  const photo = keepAppealPhoto(services, family, '.png', key => media.put(key, Buffer.from(SECRET)))
  return {
    conversation,
    message: db.collection(Messages).first({ conversationId: conversation })!.id,
    review: db.collection(Reviews).insert(review).id,
    notice: db.collection(SystemMessages).insert(notice).id,
    order: db.collection(Orders).insert(order).clientId,
    request: db.collection(CoViewRequests).insert({ requesterUid: demoAccounts.parent.id, holderUid: family, idCardNo })
      .id,
    photo: photo.replace(/.*\//, ''),
  }
}

// --- requests that name it -------------------------------------------------------------------------------------------------

/** What ":id" stands for. */
const subjects: readonly [path: RegExp, id: number][] = [
  [/^\/cs\/conversations\//, ids.conversation],
  [/^\/user\/spouse\/co-view-request\//, ids.request],
  [/^\/(cs\/hub|cs\/sport\/hub|hub\/public)\//, 531],
  [/^\/(cs\/institution|merchant\/institutions|institutions\/public)\//, schoolId],
]
/**
 * Values for the parameters with other names. The one for `*` is the media key of the picture in
 * the planted conversation, so the two have to agree.
 */
const parameters: Readonly<Record<string, string | number>> = {
  profileId,
  reviewId: ids.review,
  replyId: 1,
  deviceId: 'phone',
  key: 'cloud_secret',
  name: ids.photo,
  token: 'unknown',
  bankKey: '3-4',
  '*': 'chat/secret.png',
}

function addressOf(url: string): string {
  // For `*` nothing is captured, so the default makes the sign itself the name. With a planted
  // conversation 7, `/cs/conversations/:id/messages` becomes `/cs/conversations/7/messages`.
  return url.replace(/:(\w+)|\*/g, (parameter, name = parameter) => {
    const id = name === 'id' ? subjects.find(([path]) => path.test(url))?.[1] : parameters[name]
    // Without this a new parameter would be sent as "undefined", and the refusal of that would
    // look like protection.
    if (id === undefined) throw new Error(`Say above which record of another family "${parameter}" of ${url} may name`)
    return String(id)
  })
}

/** Starts like a picture, a voice and a video. */
const file = Buffer.from('\xff\xd8\xff\0ftypmp42', 'latin1')

/** Right for every route, so that nobody is refused for the form of a request. */
function fieldsFor(url: string) {
  // `q` lacks the first letter: "ephyrine" still occurs within the planted word, but an answer
  // that merely repeats the query does not contain "Zephyrine" and raises no false alarm.
  return {
    ...{ profileId, userUid: family, ids: [ids.notice], clientIds: [ids.order] },
    ...{ lastMessageId: ids.message, replyToId: ids.message, mediaKey: 'chat/secret.png', keys: ['chat/secret.png'] },
    ...{ type: url.endsWith('/media-reuse') ? 'image' : 'text', smartReplyId: 1, duration: '1d', q: SECRET.slice(1) },
    ...{ content: url.endsWith('/draft') ? { name: 'Changed' } : 'Changed', rating: 1, finishedAt: 1, score: 1 },
    ...{ nameZh: '周小满', birthDate: '2016-05-21', gender: '女', nationality: '中国', relation: '母亲' },
    ...{ fileSize: file.length, contentHash: '', writeRegion: 'cn', uploadId: 1, chunkOffset: 0, posterRef: {} },
    ...{ imageBase64: file.toString('base64'), csConfig: {} },
  }
}

const tokens = new Map<number, string>()

function tokenOf(uid: number): string {
  // One session for each uid, begun at its first call and kept for the whole run. If a route ends
  // it, later calls get 401, which the first test reports.
  const token = tokens.get(uid) ?? services.sessions.begin(uid, { id: '', label: '' }).token
  tokens.set(uid, token)
  return `Bearer ${token}`
}

async function call({ method, url }: Route, uid: number | undefined, asAgent: boolean, others = {}) {
  const fields = { ...fieldsFor(url), ...others }
  // Queries and forms carry only text: a list `[5]` turns into "5", and `asAgent` into "1" or "0".
  // JSON bodies get the fields as they are.
  const texts = Object.fromEntries(Object.entries(fields).map(([name, value]) => [name, String(value)]))
  texts.asAgent = asAgent ? '1' : '0'
  const isForm = /\/(upload-whole|upload-chunk|messages\/(image|audio|video))$/.test(url)
  const request: InjectOptions =
    method === 'GET' ? { query: texts } : isForm ? await formOf(file, texts) : { payload: { ...fields, asAgent } }
  // What `formOf` gives as headers has to be kept beside the token. Without a uid the spread adds
  // nothing.
  const headers = { ...request.headers, ...(uid && { authorization: tokenOf(uid) }) }
  return api.inject({ ...request, method, url: addressOf(url), headers })
}

/** Without what changes by itself, or shows the pictures of other people. */
const ownPages = routes.filter(
  ({ method, url }) =>
    method === 'GET' &&
    /^\/(user|merchant|cefr\/profiles|cs\/conversations)\b/.test(url) &&
    !/\/devices$|:id\/reviews$/.test(url),
)

async function readOwnPages(): Promise<string[]> {
  const pages: string[] = []
  for (const route of ownPages) {
    for (const uid of [family, merchant]) {
      // The uid and the route stand in front, so that a failed comparison tells whose page has
      // changed.
      pages.push(`${uid} ${route.url} ${(await call(route, uid, uid === merchant)).body}`)
    }
  }
  return pages
}

test('nobody reads or changes what belongs to another family or school', { timeout: 60_000 }, async () => {
  const before = await readOwnPages()
  // At least nine pages have to show the word to its owners. Otherwise its absence from the
  // answers below would prove nothing.
  expect(before.filter(page => page.includes(SECRET)).length).toBeGreaterThan(8)

  const leaks: string[] = []
  for (const [name, account] of outsiders) {
    for (const route of routes) {
      // Under `/cs/` a caller can speak as a customer or as an agent, so these routes are called
      // both ways.
      for (const asAgent of route.url.startsWith('/cs/') ? [false, true] : [false]) {
        const { statusCode, body } = await call(route, account?.id, asAgent)
        // A caller who had been signed out would prove nothing from then on.
        const isWrong = statusCode >= 500 || (account && statusCode === 401) || body.includes(SECRET)
        if (isWrong) leaks.push(`${name} ${route.method} ${route.url}: ${statusCode}`)
      }
    }
  }
  expect(leaks).toEqual([])
  // The calls above include those that write and delete, so this catches a change even where the
  // answer itself gave nothing away.
  expect(await readOwnPages()).toEqual(before)

  const malformed: string[] = []
  // Now the owners send the same requests. If both get 400, the form of the request is wrong, and
  // the refusals of outsiders say nothing about ownership. This has to come after the comparison,
  // since owners may really change their records.
  for (const route of routes.filter(({ url }) => /[:*]/.test(url))) {
    const answers = [await call(route, family, false), await call(route, merchant, true)]
    if (answers.every(({ statusCode }) => statusCode === 400)) malformed.push(`${route.url}: ${answers[0]!.body}`)
  }
  expect(malformed, 'fields that are missing above').toEqual([])
})

// --- numbers that can be tried one after the other --------------------------------------------------------------------

/** What somebody could come upon by trying: a right one, and any number of wrong ones. */
const guesses: Readonly<Record<string, { right: string; wrong: (index: number) => string }>> = {
  idCardNo: { right: idCardNo, wrong: index => `3300992016052${10_000 + index}` },
  phone: { right: demoAccounts.admin.phone, wrong: index => String(13_700_000_000 + index) },
  code: { right: 'SPOUSE', wrong: index => String(100_000 + index) },
}
/**
 * Ends the search on a route that never answers 429. Up to here the wrong card numbers keep their
 * 18 digits: index 319 gives 10319 as the last five.
 */
const MOST_TRIES = 320

test('nobody learns by trying which numbers other people have', { timeout: 120_000 }, async () => {
  db.collection(LearnerProfiles).update(profileId, profile => (profile.idCardNo = idCardNo))
  // Valid for 1e9 ms, over eleven days, so that it cannot run out during the test.
  db.collection(SpouseInvites).insert({ id: family, code: 'SPOUSE', expiresAt: Date.now() + 1e9, isUsed: false })
  const told: string[] = []
  let accounts = 0
  // Begins with `everyRoute`, so that addresses under `/auth/` and `/captcha/` stay in, unlike in
  // the first test.
  for (const route of everyRoute.filter(({ url }) => !/^\/(admin|dev|merchant)\//.test(url))) {
    for (const [field, { right, wrong }] of Object.entries(guesses)) {
      // Somebody new each time, so that no other route has used up their tries.
      const phone = String(13_600_000_000 + accounts++)
      // These phone numbers begin at 13600000000 and the wrong guesses at 13700000000, so a guess
      // does not hit a guesser's own account.
      const { id: uid } = db.collection(Users).insert(newUser({ phone, nickName: 'guesser' }))
      const learner = (type: 'adult' | 'child') => ({ ...createBlankLearnerProfile(type), gender: '女', uid })
      db.collection(LearnerProfiles).insert(learner('adult'))
      const own = db.collection(LearnerProfiles).insert(learner('child'))
      const target = /^\/cefr\/profiles\/:id$/.test(route.url) ? { ...route, url: `/cefr/profiles/${own.id}` } : route
      const answerTo = async (guess: string) => {
        const { statusCode, body } = await call(target, uid, false, { type: 'child', [field]: guess })
        // Below 400 just the status counts, as in "200 true"; from 400 on the body is compared
        // too, since its code or message may tell the numbers apart.
        return { isRefused: statusCode === 429, said: `${statusCode} ${statusCode < 400 || body}` }
      }
      let index = 0
      // Each comparison uses up one right and one new wrong number.
      const tells = async () => (await answerTo(right)).said !== (await answerTo(wrong(index++))).said
      // Right and wrong already get the same answer, so there is nothing to learn here.
      if (!(await tells())) continue
      // Uses up the tries with wrong numbers until the first 429 or the maximum.
      while (index < MOST_TRIES && !(await answerTo(wrong(index++))).isRefused);
      // A limit is enough only if it also covers the right number: when both are refused alike,
      // nothing is told. If they still differ, the route is listed.
      if (await tells()) told.push(`${route.method} ${route.url} ${field}`)
    }
  }
  expect(told).toEqual([])
})
