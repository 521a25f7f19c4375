/*
 * Sends review requests to a test server and checks both the answers and the stored records. All
 * tests share one server and database. Before each test the parent's reviews and all dismissals
 * are deleted and the phone number is made proven again; what a test changes elsewhere, such as
 * the system settings, stays for the tests after it.
 */
import sharp from 'sharp'
import { beforeEach, expect, test } from 'vitest'
import { STUDENT_WEIGHT } from '@/model/reviews/review-rating'
import { Users } from '../account/records'
import { DAY_MS } from '../core/limits'
import { formOf, openTestServer } from '../core/test-server'
import { demoAccounts } from '../demo/accounts'
import { Orders } from '../enrollment/records'
import { Institutions } from '../institutions/records'
import { SystemSettings } from '../system-settings/records'
import { SAMPLE_TEXTS } from '../translation/review-samples'
import { PendingReviewDismissals, ReviewFollowups, Reviews, type Review } from './records'

const { api, services, as } = await openTestServer()
const { db } = services
const reviews = db.collection(Reviews)
const uid = demoAccounts.parent.id
type Account = Parameters<typeof as>[0]

/**
 * The answer's fields are spread after the status code, so a body with a `status` of its own would
 * hide the code.
 */
async function send(url: string, payload: object = {}, { by = 'parent' as Account, method = 'POST' } = {}) {
  const answer = await api.inject({ method: method as 'POST', url, headers: as(by), payload })
  return { status: answer.statusCode, ...answer.json() }
}
const school = (id: number) => `/institutions/public/${id}/reviews`
const body = (fields: object = {}) => ({ rating: 4, content: '很好', ...fields })
const change = (id: number, fields: Partial<Review>) => reviews.update(id, review => Object.assign(review, fields))
/**
 * The record holds the opposite: verified means that `needsPhoneReverify` is false.
 */
const setVerified = (is: boolean) => db.collection(Users).update(uid, user => (user.needsPhoneReverify = !is))

/**
 * Writes a review through the API, then sets fields directly in the database to reach states that
 * would otherwise take a moderator or time. It picks the parent's first review, so there must be
 * no other.
 */
async function written(fields: Partial<Review>) {
  await send(school(104), body())
  const { id } = reviews.first({ uid })!
  change(id, fields)
  return { id, path: `${school(104)}/${id}` }
}

async function uploadPhoto(by: Account): Promise<string> {
  const form = await formOf(await sharp('server/demo/media/scenes/school-lake.svg').png().toBuffer())
  const url = '/institutions/public/review/image/upload'
  return (await api.inject({ ...form, url, headers: { ...form.headers, ...as(by) } })).json().url
}

beforeEach(() => {
  // Reviews left over would count towards the waiting times and daily limits of the next test.
  reviews.delete({ uid })
  db.collection(PendingReviewDismissals).delete({})
  setVerified(true)
})

test.each([
  { path: school(104), needsAudit: true, error: 'PENDING' },
  { path: '/hub/public/531/reviews', needsAudit: false, error: 'COOLDOWN' },
])('$path takes one review, however often it comes', async ({ path, needsAudit, error }) => {
  // The translator knows this sample sentence, so the service review below can be expected with
  // its translation.
  const sent = body({ images: [await uploadPhoto('parent')], content: SAMPLE_TEXTS.library[0] })
  const startedAt = Date.now()
  expect(await send(path, sent)).toMatchObject({ status: 200, needsAudit, needsConfirmRating: false })
  expect(await send(path, sent)).toMatchObject({ status: 200 })
  // Different words are no repeat, so now the refusal comes through.
  expect(await send(path, body({ content: '再说一句' }))).toMatchObject({ status: 409, error })
  const [review, ...others] = reviews.find({ uid })
  // `needsAudit` serves here as the expected student flag too: the parent has a paid order for
  // school 104, and a service has no students.
  expect(review).toMatchObject({ isStudentReview: needsAudit, images: [{ key: expect.stringMatching(/^reviews/) }] })
  expect(others).toEqual([])

  // Readers everywhere are given the moment, which their phones write in local time.
  const [newest] = (await api.inject(path)).json().list
  // The school's review still waits for a moderator, so the newest public one is another, older
  // than this test. The service's review is public at once.
  if (needsAudit) expect(newest.id).not.toBe(review!.id)
  else expect(newest).toMatchObject({ id: review!.id, contentTranslated: SAMPLE_TEXTS.library[1] })
  expect(newest.createdAt >= startedAt).toBe(!needsAudit)
})

test('only the author’s own uploads of the right kind can be attached, and only valid stars and words', async () => {
  const [own, foreign] = [await uploadPhoto('parent'), await uploadPhoto('agent')]
  // These cases break one rule each: someone else's upload, a key or address that is no upload,
  // seven images, a photo as video or as voice, six stars, and 501 characters.
  const refused = [
    { images: [foreign] },
    { images: ['private/passports/1.jpg'] },
    { images: ['https://example.com/a.jpg'] },
    { images: Array(7).fill(own) },
    { videos: [own] },
    { audioUrl: own },
    { rating: 6 },
    { content: '字'.repeat(501) },
  ]
  // The fields are given as the message, so a failure shows which case it was.
  for (const fields of refused) expect((await send(school(104), body(fields))).status, JSON.stringify(fields)).toBe(400)
  expect((await send(school(999), body())).status).toBe(404)
})

test('without a proven phone number a review is written and read, and its stars don’t count', async () => {
  setVerified(false)
  const path = '/hub/public/531/reviews'
  const read = async () => (await api.inject(path)).json()
  // Read before sending: a single star that counted would pull the average down.
  const { stats } = await read()
  const sent = await send(path, body({ content: '教练很耐心', rating: 1 }))
  expect(sent).toMatchObject({ status: 200, needsAudit: false, needsConfirmRating: true })
  const { list, stats: after } = await read()
  expect(list[0].content).toBe('教练很耐心')
  expect(after.displayRating).toBe(stats.displayRating)
})

test('a day has room for as many reviews of schools and of services as the system settings say', async () => {
  // Sends one after the other, because each answer depends on the reviews stored before it. An
  // empty string stands for success.
  const errorsOf = async (paths: string[]) => {
    const errors = []
    for (const path of paths) errors.push((await send(path, body())).error ?? '')
    return errors
  }
  const services = [501, 502, 503, 504].map(id => `/hub/public/${id}/reviews`)
  // Three services fit in a day and the fourth is refused. Schools are counted apart, so two of
  // them still fit afterwards.
  expect(await errorsOf(services)).toEqual(['', '', '', 'DAILY_REVIEW_LIMIT'])
  expect(await errorsOf([101, 102, 103].map(school))).toEqual(['', '', 'DAILY_INSTITUTION_LIMIT'])
  // 0 lifts the limit on schools: 103, just refused, now goes through as the third, and 104 meets
  // the general limit of three.
  db.write(SystemSettings, { ...db.read(SystemSettings), reviewMaxInstitutionsPerUserPerDay: 0 })
  expect(await errorsOf([103, 104].map(school))).toEqual(['', 'DAILY_REVIEW_LIMIT'])
})

test('a rejected review is edited once, by its author; then it can be hidden and for a while restored', async () => {
  // `old.jpg` isn't an upload of the parent's, so the edit can keep it only because the review has
  // it already.
  const { id, path } = await written({ auditStatus: 'rejected', images: [{ key: 'old.jpg', updatedAt: 5 }] })
  const edit = (by: Account) => send(path, body({ content: '改好了', images: ['old.jpg'] }), { method: 'PATCH', by })
  // While the edit is still open, the review can't be hidden.
  expect((await send(`${path}/user-hide`)).status).toBe(409)
  // The agent isn't the author and gets 404. The parent's second edit repeats the first, and the
  // count of 1 below shows that it added nothing.
  expect([await edit('agent'), await edit('parent'), await edit('parent')].map(each => each.status)).toEqual([
    404, 200, 200,
  ])
  expect(reviews.get(id)).toMatchObject({ auditStatus: 'pending', userResubmitCount: 1, images: [{ updatedAt: 5 }] })

  // Rejected a second time, the review has no edit left, but now it can be hidden.
  change(id, { auditStatus: 'rejected' })
  expect((await edit('parent')).status).toBe(409)
  await send(`${path}/user-hide`)
  expect(reviews.get(id)!.hiddenAt).toBeGreaterThan(0)
  // 31 days is past the time for restoring, so the overdue run then deletes the review for good.
  change(id, { hiddenAt: Date.now() - 31 * DAY_MS })
  expect(await send(`${path}/user-restore`)).toMatchObject({ status: 409, message: '已超过恢复期限' })
  services.expiry.endOverdue()
  expect(reviews.get(id)).toBeUndefined()
})

// Each row gives the state, the answers to a first follow-up, its repeat and a different one, and
// how many are stored. 89 days after approval is still in time, 91 is too late.
test.each([
  [{ auditStatus: 'approved', approvedAt: Date.now() - 89 * DAY_MS }, [200, 200, 409], 1],
  [{ auditStatus: 'approved', approvedAt: Date.now() - 91 * DAY_MS }, [409, 409, 409], 0],
  [{ auditStatus: 'pending' }, [409, 409, 409], 0],
] as const)('follow-ups to a review with %j', async (fields, statuses, kept) => {
  const { id, path } = await written(fields)
  const answers = []
  for (const content of ['一', '一', '二']) answers.push((await send(`${path}/followup`, { content })).status)
  expect([answers, db.collection(ReviewFollowups).count({ reviewId: id })]).toEqual([statuses, kept])
})

test('stars given without a verified phone count once they are confirmed with one', async () => {
  setVerified(false)
  const { path } = await written({ auditStatus: 'approved' })
  const before = (await api.inject(school(104))).json().stats
  expect((await send(`${path}/confirm-rating`)).status).toBe(409)
  setVerified(true)
  // The single star sent along is ignored: the sum grows by the four stored stars, weighted as a
  // student's, while the count grows by one.
  const { stats } = await send(`${path}/confirm-rating`, { rating: 1 })
  expect(stats).toMatchObject({ ratedCount: before.ratedCount + 1, sumRating: before.sumRating + 4 * STUDENT_WEIGHT })
})

test('moderators see that a review is a student’s, also when staff confirm the payment only after it came', async () => {
  const orders = db.collection(Orders)
  const { id } = orders.first({ uid, productId: '104', status: 'paid' })!
  async function isStudent(isPaymentConfirmed: boolean): Promise<boolean> {
    orders.update(id, order => (order.isPaymentConfirmed = isPaymentConfirmed))
    // The second time this is a repeat that stores no new review, so the changed flag must come
    // from the payment confirmed since.
    await send(school(104), body())
    const url = '/admin/institution-user-reviews?filter=pending'
    const { list } = (await api.inject({ url, headers: as('admin') })).json()
    return list.find((review: { userUid?: number }) => review.userUid === uid).isStudentReview
  }
  // The order matters: the review has to be written while the payment is unconfirmed.
  expect([await isStudent(false), await isStudent(true)]).toEqual([false, true])
})

test('paid schools wait for a review until there is one or they are dismissed', async () => {
  async function waiting(payload: object = {}) {
    const { items } = await send('/user/pending-reviews/sync', payload)
    return items.map((item: { institutionId: number }) => item.institutionId)
  }
  const setStatus = (status: 'offline' | 'approved') =>
    db.collection(Institutions).update(104, institution => (institution.status = status))
  setStatus('offline')
  // A paid school waits even while it is offline. 110, which the phone sends, is not taken over.
  expect(await waiting({ items: [{ institutionId: 110 }] })).toEqual([104, 101])
  setStatus('approved')
  // A rejected review is enough to take 104 off the list.
  await written({ auditStatus: 'rejected' })
  expect(await waiting()).toEqual([101])
  expect(await waiting({ removed: [101, 101, 9999].map(institutionId => ({ institutionId, removedAt: 5 })) })).toEqual(
    [],
  )
  // Of the three removals sent, the repeated 101 is kept once and 9999 not at all.
  expect(db.collection(PendingReviewDismissals).count()).toBe(1)
})
