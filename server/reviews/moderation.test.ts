import { expect, test } from 'vitest'
import { openTestServer } from '../core/test-server'
import { demoAccounts } from '../demo/accounts'
import { scene } from '../demo/schools/pictures'
import { SystemMessages } from '../notices/records'
import { newReview, ReviewFollowups, Reviews, type Review } from './records'
import { SAMPLE_TEXTS } from '../translation/review-samples'

const { api, services, as } = await openTestServer()
const { db } = services
const reviews = db.collection(Reviews)
const { parent, merchant } = demoAccounts
type Account = Parameters<typeof as>[0]

async function call(line: string, payload?: object, by: Account = 'admin') {
  const [method, url] = line.split(' ') as ['POST', string]
  const answer = await api.inject({ method, url, headers: as(by), payload })
  return { status: answer.statusCode, ...answer.json() }
}

function written(fields: Partial<Review> = {}, institutionId = 102) {
  const review = newReview({ uid: parent.id, content: '很好', ...fields })
  const { id } = reviews.insert({ ...review, institutionId, hubItemId: null })
  const tail = `institutions/${institutionId}/reviews/${id}`
  return { id, path: `/admin/${tail}`, reply: `/merchant/${tail}/reply` }
}

const lastNotice = (uid: number) => db.collection(SystemMessages).first({ uid }, '-id')
const listed = async (query: string) => (await call(`GET /admin/institution-user-reviews?${query}`)).list
const weighed = { adminWeight: 2, rating: 1, isStudentReview: true }

test('the counts are those of the lists, and leave out reviews of services, which no list shows', async () => {
  reviews.insert({ ...newReview({ uid: parent.id }), institutionId: null, hubItemId: 511 })
  const counts = await call('GET /admin/institution-user-reviews/pending-counts')
  expect(counts).toMatchObject({
    institutionPending: (await call('GET /admin/institutions/pending')).list.length,
    reviewPending: (await listed('filter=pending')).length,
    merchantReplyPending: (await listed('filter=replyPending')).length,
    followupPending: 1,
  })
  expect(Object.values<number>(counts.hubPendingByKey).reduce((sum, count) => sum + count)).toBe(counts.hubPending)
})

test('an approval gives the projected rating, keeps only files of the review, and happens once', async () => {
  const images = [scene('lesson-art'), scene('lesson-lunch')]
  const { id, path } = written({ images, content: SAMPLE_TEXTS.library[0] })
  const { current, projected } = await call(`POST ${path}/preview-weight`, weighed)
  expect(projected.displayRating).toBeLessThan(current.displayRating)

  const approve = (key: string) => call(`POST ${path}/approve`, { ...weighed, mediaEdited: true, images: [key] })
  expect(await approve(scene('lesson-music').key)).toMatchObject({ status: 400, error: 'UNKNOWN_FILE' })
  expect(await approve(images[1]!.key)).toMatchObject(projected)
  expect(reviews.get(id)).toMatchObject({ images: [images[1]], contentTranslated: SAMPLE_TEXTS.library[1] })
  expect(await approve(images[1]!.key)).toMatchObject({ status: 409, error: 'ALREADY_DECIDED' })
  expect(await call(`POST ${path}/reject`, { reasonCode: 1 })).toMatchObject({ status: 409 })
})

test('weight 0 pulls no rating down, not even as the only review', async () => {
  const { path } = written({}, 125)
  const answer = await call(`POST ${path}/approve`, { ...weighed, adminWeight: 0 })
  expect(answer).toMatchObject({ reviewCount: 1, displayRating: 5 })
})

test('a rejection needs its reason, tells the author, and is final the second time', async () => {
  const { id, path } = written({ userResubmitCount: 1 })
  expect(await call(`POST ${path}/reject`, { reasonCode: 8, reasonCustom: ' ' })).toMatchObject({ status: 400 })
  await call(`POST ${path}/reject`, { reasonCode: 8, reasonCustom: '请删去电话', permanent: false })
  expect(reviews.get(id)).toMatchObject({ auditStatus: 'rejected', permanentRejected: true })
  expect(lastNotice(parent.id)?.body[0]).toContain('请删去电话')
})

test('nobody decides on a review that its author or a colleague has changed unseen', async () => {
  const { id, path } = written({ content: '很好，电话 13900001111' })
  const seen = () => {
    const { content, rating, adminWeight, userResubmitCount } = reviews.get(id)!
    return { seenReview: { content, rating, adminWeight, userResubmitCount } }
  }
  const changed = { status: 409, error: 'TEXT_CHANGED' }
  const first = seen()
  const cut = { content: '很好', rating: 5 }
  expect(await call(`PATCH ${path}`, { ...cut, ...first })).toMatchObject({ status: 200 })
  const older = { rating: 4, content: first.seenReview.content, ...first }
  expect(await call(`PATCH ${path}`, older)).toMatchObject({ ...changed, newest: cut })
  expect(await call(`POST ${path}/approve`, { ...weighed, ...first })).toMatchObject(changed)

  const second = seen()
  await call(`POST ${path}/reject`, { ...second, reasonCode: 1 })
  const rewritten = { ...cut, images: [] }
  expect(
    await call(`PATCH /institutions/public/102/reviews/${id}`, { ...rewritten, rating: 4 }, 'parent'),
  ).toMatchObject({
    status: 200,
  })
  expect(await call(`POST ${path}/reject`, { ...second, reasonCode: 1 })).toMatchObject(changed)
  const third = seen()
  expect(await call(`POST ${path}/approve`, { ...weighed, ...third })).toMatchObject({ status: 200 })
  expect(await call(`POST ${path}/approve`, { ...weighed, ...third })).toMatchObject({ error: 'ALREADY_DECIDED' })
  expect(await call(`POST ${path}/weight`, { ...weighed, ...third })).toMatchObject(changed)
})

test('a correction goes over no newer text that this moderator has not seen', async () => {
  const { id, path } = written({ auditStatus: 'approved', merchantReply: '谢谢', merchantReplyTranslated: 'Thanks' })
  const followups = db.collection(ReviewFollowups)
  const { id: _, ...demo } = followups.first({})!
  const followup = followups.insert({ ...demo, reviewId: id, content: '一年后', contentTranslated: 'Later' })
  const cases = [
    ['PUT', `${path}/translation`, 'contentTranslated', ''],
    ['PUT', `${path}/merchant-reply/translation`, 'contentTranslated', 'Thanks'],
    ['PUT', `${path}/merchant-reply`, 'content', '谢谢'],
    ['PUT', `/admin/review-followups/${followup.id}/translation`, 'contentTranslated', 'Later'],
    ['PATCH', `/admin/review-followups/${followup.id}`, 'content', '一年后'],
  ] as const
  for (const [method, address, field, seenText] of cases) {
    const correct = (text: string) => call(`${method} ${address}`, { [field]: text, seenText })
    expect(await correct('改过的'), address).toMatchObject({ status: 200 })
    expect(await correct('旧的'), address).toMatchObject({ error: 'TEXT_CHANGED', newest: { text: '改过的' } })
  }
})

test('a follow-up is decided once, and goes with its review', async () => {
  const { id, reviewId } = db.collection(ReviewFollowups).first({ auditStatus: 'pending' })!
  expect(await call(`POST /admin/review-followups/${id}/approve`)).toMatchObject({ status: 200 })
  expect(await call(`POST /admin/review-followups/${id}/reject`, { reasonCode: 1 })).toMatchObject({ status: 409 })
  expect(await call(`DELETE /admin/institutions/102/reviews/${reviewId}`)).toMatchObject({ status: 404 })
  await call(`DELETE /admin/institutions/101/reviews/${reviewId}`)
  expect(db.collection(ReviewFollowups).count({ reviewId })).toBe(0)
})

test('an edit drops the translation of the old words, unless a person made it', async () => {
  const { id, path } = written({ auditStatus: 'approved', contentTranslated: 'Good', translationStatus: 'ready' })
  await call(`PATCH ${path}`, { rating: 4, content: '还行' })
  expect(reviews.get(id)).toMatchObject({ contentTranslated: '', translationStatus: 'pending_human' })
  await call(`PUT ${path}/translation`, { contentTranslated: 'All right' })
  await call(`PATCH ${path}`, { rating: 4, content: '还行吧' })
  await call(`POST ${path}/translation/retry`)
  expect(reviews.get(id)).toMatchObject({ contentTranslated: 'All right', translationStatus: 'manual' })
})

test('a reply and its deletion are public only after their approval', async () => {
  const { path, reply } = written({ auditStatus: 'approved' })
  const newest = async () => JSON.stringify((await call('GET /institutions/public/102/reviews')).list[0])
  await call(`POST ${reply}`, { content: '谢谢您' }, 'merchant')
  const unseen = await call(`POST ${path}/merchant-reply/approve`, { seenReply: '先前的回复' })
  expect(unseen).toMatchObject({ status: 409 })
  expect(await newest()).not.toContain('谢谢您')
  await call(`POST ${path}/merchant-reply/approve`, { seenReply: '谢谢您' })
  expect(lastNotice(merchant.id)?.payload.type).toBe('merchant_reply_audit')
  expect(await call(`POST ${path}/merchant-reply/approve`)).toMatchObject({ status: 409 })

  await call(`DELETE ${reply}`, undefined, 'merchant')
  await call(`POST ${path}/merchant-reply/reject`)
  expect(await newest()).toContain('谢谢您')
  expect(await listed('filter=replyRejected')).toHaveLength(1)
  await call(`DELETE ${reply}`, undefined, 'merchant')
  await call(`POST ${path}/merchant-reply/approve`, { seenReply: '' })
  expect(await newest()).not.toContain('谢谢您')
})

test('of two people who answer for a school, the later one sees the other’s reply first', async () => {
  const { id, reply } = written({ auditStatus: 'approved' })
  const answer = (content: string, seenReply: string) => call(`POST ${reply}`, { content, seenReply }, 'merchant')
  expect(await answer('谢谢您，校车明年再加一班。', '')).toMatchObject({ status: 200 })
  const newest = { merchantReplyPending: '谢谢您，校车明年再加一班。' }
  expect(await answer('好的', '')).toMatchObject({ status: 409, error: 'TEXT_CHANGED', newest })
  // The same once more, because its answer was lost.
  expect(await answer(newest.merchantReplyPending, '')).toMatchObject({ status: 200 })
  expect(await answer('好的', newest.merchantReplyPending)).toMatchObject({ status: 200 })
  expect(reviews.get(id)?.merchantReplyPending).toBe('好的')
})

test('a review outlives the account of its author, as an anonymous one', async () => {
  const { id } = written({ uid: 999_999, auditStatus: 'approved' })
  const [newest] = (await call('GET /institutions/public/102/reviews')).list
  expect(newest).toMatchObject({ id, isAnonymous: true })
})

test('the search does not give away an anonymous author', async () => {
  const found: { isAnonymous: boolean }[] = await listed(`filter=all&q=${encodeURIComponent('晚风')}`)
  expect(found.filter(({ isAnonymous }) => isAnonymous)).toEqual([])
})

test.each<[Account, string, number]>([
  ['supervisor', 'GET /admin/institution-user-reviews', 403],
  ['merchant', `POST ${written().path}/approve`, 403],
  ['agent', 'GET /admin/cs/conversations?scope=institution', 403],
  ['merchant', 'GET /merchant/institutions/101/reviews', 403],
  ['merchant', `POST ${written({ auditStatus: 'approved' }, 101).reply}`, 403],
  ['merchant', `POST ${written().reply}`, 404],
  ['parent', 'GET /cs/sport/hub-items', 403],
])('%s: %s is refused', async (account, line, status) => {
  expect(await call(line, line.startsWith('POST') ? { content: '谢谢' } : undefined, account)).toMatchObject({ status })
})
