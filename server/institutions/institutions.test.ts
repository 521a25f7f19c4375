/*
 * Checks over HTTP what families, owners, supervisors and administrators see of institutions and
 * may do with them, from drafts and reviews to the cards of the home page. The tests share one
 * server and one database, and nothing is reset between them, so they depend on their order: a
 * school that one test puts online is in the lists of those after it. Most steps go through the
 * API as a demo account; where a state is hard to reach that way, records are changed directly in
 * the database and the API is asked again.
 */
import { expect, test } from 'vitest'
import { buildEnrollmentDisplay } from '@/model/classes/class-views'
import { buildHomeInstitutionCard } from '@/model/institution/home/home-card'
import { sortInstitutions } from '@/model/institution/home/home-order'
import { computeHomeRankingScore } from '@/model/institution/home/home-ranking'
import type { InstitutionRecord } from '@/model/institution/institution'
import { readInstitution } from '@/model/institution/read-institution'
import { openTestServer } from '../core/test-server'
import type { demoAccounts } from '../demo/accounts'
import { demoMerchants, familyUid } from '../demo/families'
import { newReview, ReviewFollowups, Reviews, type Review } from '../reviews/records'
import { InstitutionContents, Institutions, markChanged } from './records'

/**
 * Opened once for the whole file. `db` is the database behind the API, so a direct change shows in
 * the next request.
 */
const { api, services, as } = await openTestServer()
const { db } = services

type Caller = keyof typeof demoAccounts

/**
 * Takes a line such as "GET /institutions/public" and splits it at the space. Without a caller the
 * request is anonymous. The fields of the answer are spread last, so a body with its own `status`
 * or `text` would replace the ones set here, and a body that is not JSON makes the call throw.
 */
async function call(line: string, caller?: Caller, payload?: object) {
  const [method = '', url = ''] = line.split(' ')
  const answer = await api.inject({ method: method as 'GET', url, headers: caller && as(caller), payload })
  return { status: answer.statusCode, text: answer.body, ...answer.json() }
}

test('families see what is online, and nothing that belongs to the back office', async () => {
  const { list, text } = await call('GET /institutions/public')
  // The count holds because this test comes first: 125 and 128 go online further down.
  expect(list).toHaveLength(24)
  // Matched against the raw body, so a forbidden field is found at whatever depth it sits.
  expect(text).not.toMatch(/_auditSubmit|"merchantUid"|"csConfig"|1380/)
  expect(list.find(({ id }: { id: number }) => id === 101)).toMatchObject({
    coverRef: { key: 'demo/scenes/school-city-tower.svg' },
    reviewCount: 13,
    rating: 4.9,
    hasGalleryIntroVideo: true,
    institutionCsEnabled: true,
  })
  for (const id of [125, 126, 127, 128, 129, 999])
    expect((await call(`GET /institutions/public/${id}`)).status).toBe(404)

  // Nobody is told who sits in a class that shows nothing of its students.
  const qiming = await call('GET /institutions/public/102')
  // The three seats are still counted, though the names are gone from the text.
  expect(qiming.institution.enrollmentConfig.classes.teens.students).toHaveLength(3)
  expect(qiming.text).not.toMatch(/Takahashi|Cao Lingyi/)
})

test('a light record announces the faculty that it leaves out', async () => {
  const core = (await call('GET /institutions/public/101?scope=core')).institution
  // With `teachers` left out, `hasTeachersContent` is how a phone knows that there is a faculty to
  // ask for. School 118 below shows the flag can also be false.
  expect([core.teachers, core.hasTeachersContent, core.introImages.length]).toEqual([undefined, true, 3])
  const faculty = (await call('GET /institutions/public/101?scope=faculty')).institution
  expect([faculty.teachers.length, faculty.intro]).toEqual([4, undefined])
  const closed = (await call('GET /institutions/public/118?scope=core')).institution
  expect(closed.hasTeachersContent).toBe(false)
})

test('reviews come by the page and never tell who an anonymous author is', async () => {
  const first = await call('GET /institutions/public/101/reviews?sort=latest&limit=10&offset=0')
  const rest = await call('GET /institutions/public/101/reviews?sort=latest&limit=10&offset=10')
  // Thirteen reviews in pages of ten: ten with more to come, then three and the end. `stats.count`
  // gives the thirteen on the first page already.
  expect([first.list.length, first.hasMore, rest.list.length, rest.hasMore]).toEqual([10, true, 3, false])
  expect(first.stats).toMatchObject({ count: 13, recommendPct: 100, displayRating: 4.9 })
  expect(first.text + rest.text).not.toMatch(/"(phone|userPhone)"|1380/)
  const anonymous = [...first.list, ...rest.list].filter(review => review.isAnonymous)
  // The list has one entry because one of the thirteen reviews is anonymous. It still says that it
  // is, but the fields that point to its author are absent.
  expect(anonymous.map(({ userUid, nickname, avatar }) => [userUid, nickname, avatar])).toEqual([
    [undefined, undefined, undefined],
  ])

  const bad = await call('GET /institutions/public/112/reviews?sort=bad')
  expect(bad.list.map(({ rating }: Review) => rating)).toEqual([3, 2])
  expect((await call('GET /institutions/public/113/reviews?sort=with_followup')).list[0].followups).toHaveLength(1)
})

test('what a family may do with its reviews follows from their state', async () => {
  const reviews = db.collection(Reviews)
  const followups = db.collection(ReviewFollowups)
  const { id } = reviews.insert({ ...newReview({ uid: 1001 }), institutionId: 103, hubItemId: null })
  const day = 24 * 3_600_000
  // Changes pile up on one review: each call keeps what the earlier ones have set. The first thing
  // that applies is returned, so a reason hides the two permissions, and `true` means that a new
  // review may be written.
  const reasonAfter = async (changes: Partial<Review>) => {
    reviews.update(id, review => Object.assign(review, changes))
    const { ok, reason, canFollowup, canEditReview } = await call(
      'GET /institutions/public/103/reviews/eligibility',
      'parent',
    )
    return ok || reason || (canFollowup && 'can follow up') || (canEditReview && 'can edit')
  }
  expect(await reasonAfter({})).toBe('PENDING')
  expect(await reasonAfter({ auditStatus: 'rejected', rejectReasonCode: 1 })).toBe('can edit')
  // The rejection from the step before still stands; one resubmission is enough to turn "can edit"
  // into a cooldown.
  expect(await reasonAfter({ userResubmitCount: 1 })).toBe('COOLDOWN')
  // The approval counts for more than the reject code and the resubmission that are still in the
  // record.
  expect(await reasonAfter({ auditStatus: 'approved', approvedAt: Date.now() - 89 * day })).toBe('can follow up')
  const words = { content: '还不错', contentLang: 'zh', contentTranslated: '', translationStatus: 'pending' } as const
  const followup = followups.insert({
    ...words,
    reviewId: id,
    auditStatus: 'pending',
    rejectReasonCode: null,
    rejectReasonCustom: '',
    createdAt: Date.now(),
  })
  expect(await reasonAfter({})).toBe('FOLLOWUP_PENDING')
  followups.update(followup.id, each => (each.auditStatus = 'approved'))
  expect(await reasonAfter({})).toBe('FOLLOWUP_DONE')
  // The follow-up is the same as a line earlier, so the age alone makes the difference: at 89 days
  // the family is told it is done, at 91 days it may review again.
  expect(await reasonAfter({ approvedAt: Date.now() - 91 * day, createdAt: Date.now() - 92 * day })).toBe(true)

  const mine = await call('GET /institutions/public/my-reviews', 'parent')
  expect(mine).toMatchObject({ totalCount: 5, actionRequiredCount: 1, deletedRejectedCount: 1, restoreDays: 30 })
  expect((await call('GET /institutions/public/my-reviews')).status).toBe(401)
})

test('an owner sees the rating that families see', async () => {
  const { rating, reviewCount } = (await call('GET /institutions/public/102')).institution
  expect(reviewCount).toBeGreaterThan(0)
  // Compared with what the public page gives instead of fixed numbers, so the test holds whatever
  // reviews the demo data has.
  const { list } = await call('GET /merchant/institutions', 'merchant')
  expect(list.find(({ id }: { id: number }) => id === 102).published).toMatchObject({ rating, reviewCount })
})

test('families see the rating that staff have set until a review is rated', async () => {
  const { draft } = await call('GET /admin/institutions/103', 'admin')
  // Takes away the review that an earlier test has added to this school as well, so that nothing
  // but the rating set by staff is left.
  db.collection(Reviews).delete({ institutionId: 103 })
  // An administrator's publish goes online at once. The rest of the draft is sent along because
  // the content is replaced as a whole.
  await call('POST /admin/institutions/103/publish', 'admin', { content: { ...draft, rating: 4.2 } })
  const inList = ({ id }: { id: number }) => id === 103
  // The page of the school, the list and the statistics of the reviews are asked separately, and
  // have to agree.
  const seen = async () => [
    (await call('GET /institutions/public/103')).institution.rating,
    (await call('GET /institutions/public')).list.find(inList).rating,
    (await call('GET /institutions/public/103/reviews')).stats.displayRating,
  ]
  expect(await seen()).toEqual([4.2, 4.2, 4.2])
  db.collection(Reviews).insert({
    ...newReview({ uid: familyUid('小满妈妈'), rating: 3, auditStatus: 'approved' }),
    institutionId: 103,
    hubItemId: null,
  })
  // One review of 3 replaces the 4.2 altogether; a mean of the two would be 3.6.
  expect(await seen()).toEqual([3, 3, 3])
})

test('an owner hands in changes, which families see once an administrator has approved them', async () => {
  const { draft } = await call('GET /merchant/institutions/125', 'merchant')
  // `rating` and `homeRecommended` are for staff to decide, so `withStaffFields` puts the stored
  // values in their place when the owner saves or submits.
  const wish = { ...draft, intro: '湖边的新校区', rating: 5, homeRecommended: true, homeSloganTags: ['含午餐'] }
  expect((await call('PUT /merchant/institutions/125/draft', 'merchant', { content: wish })).status).toBe(200)
  const submitted = await call('POST /merchant/institutions/125/submit', 'merchant', { note: '首次上线' })
  expect(submitted.item).toMatchObject({ status: 'pending', reviewOpenedAt: null })
  // Withdrawing brings back the status from before the submission, which for a school that was
  // never online is "draft".
  expect((await call('POST /merchant/institutions/125/withdraw-review', 'merchant')).item.status).toBe('draft')

  await call('POST /merchant/institutions/125/submit', 'merchant', { note: '首次上线' })
  // This is the time of the submission that was withdrawn, not of the one that waits now. A
  // decision on the old one must not fall on the new one.
  const seenSubmission = submitted.item.submittedAt
  for (const decision of ['approve', 'reject']) {
    const answer = await call(`POST /admin/institutions/125/${decision}`, 'admin', { seenSubmission })
    expect(answer.error).toBe('SUBMITTED_ANEW')
  }
  // What a reviewer corrects is there when the editor opens again, and goes online with the rest.
  const tried = { ...wish, intro: '湖边的新校区，明年开放' }
  // While a submission waits, an administrator's save goes into "review" and leaves the owner's
  // text in "pending" alone.
  await call('PUT /admin/institutions/125/draft', 'admin', { content: tried })
  expect((await call('GET /admin/institutions/125', 'admin')).item.pending.intro).toBe(tried.intro)
  expect((await call('POST /admin/institutions/125/review-open', 'admin')).item.reviewOpenedAt).toBeTruthy()
  expect((await call('POST /merchant/institutions/125/withdraw-review', 'merchant')).error).toBe('REVIEW_STARTED')
  // Neither the correction nor the opened review puts anything online.
  expect((await call('GET /institutions/public/125')).status).toBe(404)
  // Read after the correction, since an approval with an older revision would be refused. The same
  // revision is used for both approvals below.
  const { revision } = await call('GET /admin/institutions/125', 'admin')
  const approve = () => call('POST /admin/institutions/125/approve', 'admin', { revision })
  expect((await approve()).item.status).toBe('approved')
  // A colleague who was a moment later hears that it is decided.
  expect((await approve()).error).toBe('ALREADY_DECIDED')
  const { institution } = await call('GET /institutions/public/125')
  // `homeRecommended` is online because the administrator's correction was sent with it, and
  // administrators' fields are taken as they come.
  expect(institution).toMatchObject({ intro: tried.intro, homeRecommended: true, homeSloganTags: ['含午餐'] })
  // The owner had not touched the intro since submitting, so the draft takes over the corrected
  // one.
  expect((await call('GET /merchant/institutions/125', 'merchant')).draft.intro).toBe(tried.intro)

  // The same route is a submission when a supervisor calls it: the school stays "approved" with an
  // update waiting, and families go on seeing the former intro.
  const update = await call('POST /admin/institutions/125/publish', 'supervisor', {
    content: { ...wish, intro: '改过的简介' },
    submitNote: '改简介',
  })
  expect(update.item).toMatchObject({ status: 'approved', hasPendingUpdate: true })
  expect((await call('GET /institutions/public/125')).institution.intro).toBe(tried.intro)
  const rejected = await call('POST /admin/institutions/125/reject', 'admin', { reason: '请写完整' })
  // A refused update leaves a school online that was online before. Only one that was never seen
  // becomes "rejected".
  expect(rejected.item).toMatchObject({ status: 'approved', hasPendingUpdate: false, rejectReason: '请写完整' })
})

test('a school and the staff work on one page without touching each other’s texts', async () => {
  const open = async (side: 'merchant' | 'admin', caller: Caller = side) => {
    const { draft, item, revision } = await call(`GET /${side}/institutions/102`, caller)
    return { content: draft, item, revision }
  }
  // Opens the page anew before each save, so the revision is current and the save is not taken for
  // an outdated one.
  const saveAs = async (side: 'merchant' | 'admin', changes: object, caller: Caller = side) => {
    const { content, revision } = await open(side, caller)
    return call(`PUT /${side}/institutions/102/draft`, caller, { revision, content: { ...content, ...changes } })
  }
  const shown = async () => (await call('GET /institutions/public/102')).institution
  const { address } = await shown()

  // Unsubmitted texts stay with the school while staff correct and publish what is online.
  await saveAs('merchant', { homeSlogan: '半成品口号', courses: '新课程' })
  // With nothing waiting, this goes into "review" and the supervisor's save below into
  // "staffDraft", while the owner's text above is in "draft". None of the three overwrites
  // another.
  await saveAs('admin', { address: '2 Jalan Baru' })
  await saveAs('admin', { intro: '主管还没写完' }, 'supervisor')
  const seen = await open('admin')
  expect(seen.content).toMatchObject({ address: '2 Jalan Baru', homeSlogan: expect.not.stringContaining('半成品') })
  const publish = { content: seen.content, revision: seen.revision }
  expect((await call('POST /admin/institutions/102/publish', 'admin', publish)).item.status).toBe('approved')
  // The address is online, but the owner's courses are not, as they were never submitted.
  expect(await shown()).toMatchObject({ address: '2 Jalan Baru', courses: expect.not.stringContaining('新课程') })
  const draft = { address: '2 Jalan Baru', homeSlogan: '半成品口号', courses: '新课程' }
  // The owner's draft is merged and not replaced: the address comes from what was published, the
  // slogan and the courses stay the owner's.
  expect((await open('merchant')).content).toMatchObject(draft)
  expect((await open('admin', 'supervisor')).content).toMatchObject({ intro: '主管还没写完', address: '2 Jalan Baru' })

  // Whoever has read an older version is refused, and told who was faster.
  const outdated = await call('PUT /admin/institutions/102/draft', 'admin', { content: {}, revision: 0 })
  // `isOwnChange` is true because the newer version is the administrator's own publish from above.
  expect([outdated.status, outdated.error, outdated.isOwnChange]).toEqual([409, 'NEWER_VERSION', true])

  // A correction of the submission is what the card shows, and what goes online.
  await call('POST /merchant/institutions/102/submit', 'merchant', {})
  // This revision is from before the owner's submission. Publishing would decide on a text that
  // the administrator has not seen.
  expect((await call('POST /admin/institutions/102/publish', 'admin', publish)).error).toBe('NEWER_VERSION')
  await saveAs('admin', { homeSlogan: '成品口号' })
  const card = async () =>
    (await call('GET /admin/institutions/pending', 'admin')).list.find(({ id }: { id: number }) => id === 102)
  const { pending, submitted, revision } = await card()
  // On the card, `submitted` is what the owner has handed in and `pending` is the same with the
  // corrections in it. The courses were not corrected, so they come through unchanged.
  expect([submitted.homeSlogan, pending.homeSlogan, pending.courses]).toEqual(['半成品口号', '成品口号', '新课程'])
  await saveAs('admin', { homeSlogan: '成品口号！' })
  // The card was read before the last correction, so approving with its revision would put online
  // a slogan that the card did not show.
  expect((await call('POST /admin/institutions/102/approve', 'admin', { revision })).error).toBe('NEWER_VERSION')
  await call('POST /admin/institutions/102/approve', 'admin', { revision: (await card()).revision })
  const published = { homeSlogan: '成品口号！', courses: '新课程', address: '2 Jalan Baru' }
  // The owner's slogan was still the submitted one, so the corrected one replaces it in the draft
  // too.
  expect([await shown(), (await open('merchant')).content]).toMatchObject([published, published])
  // Makes sure that the address was a real change; otherwise the checks above could pass on the
  // demo data alone.
  expect(address).not.toBe('2 Jalan Baru')
})

test('what is refused stays with whoever has submitted it', async () => {
  const { draft: content, revision } = await call('GET /admin/institutions/103', 'supervisor')
  const submit = (changes: object) =>
    call('POST /admin/institutions/103/publish', 'supervisor', { content: { ...content, ...changes } })
  await submit({ intro: '主管的新简介' })
  expect((await call('GET /admin/institutions/103', 'supervisor')).revision).toBeGreaterThan(revision)
  await call('POST /admin/institutions/103/reject', 'admin', { reason: '太短' })
  const introOf = async (caller: Caller) => (await call('GET /admin/institutions/103', caller)).draft.intro
  // The refused text goes back into the supervisor's draft, while the administrator sees the intro
  // from before the submission.
  expect([await introOf('supervisor'), await introOf('admin')]).toEqual(['主管的新简介', content.intro])
})

test('a school that is created again because the answer was lost is there once', async () => {
  const create = async (nameZh: string) => (await call('POST /admin/institutions', 'admin', { nameZh })).item.id
  const id = await create('珊瑚湾学堂')
  // The repeated call gives the first id, and the next school gets the one right after it, so no
  // record was made in between.
  expect([await create('珊瑚湾学堂'), await create('珊瑚湾二校')]).toEqual([id, id + 1])
})

test('an administrator takes an institution out of sight and back, step by step', async () => {
  // Each step has the request, the error or the new status, and what families get afterwards. The
  // order matters, as each starts from the status that the one before has left: a school has to be
  // offline before it can be deleted, and a restored one comes back offline, not online.
  const steps = [
    ['DELETE /admin/institutions/106', 'NOT_POSSIBLE_NOW', 200],
    ['PATCH /admin/institutions/106/offline', 'offline', 404],
    ['DELETE /admin/institutions/106', 'deleted', 404],
    ['PATCH /admin/institutions/106/online', 'NOT_POSSIBLE_NOW', 404],
    ['PATCH /admin/institutions/106/restore', 'offline', 404],
    ['PATCH /admin/institutions/106/online', 'approved', 200],
  ] as const
  for (const [line, expected, publicStatus] of steps) {
    const { item, error } = await call(line, 'admin')
    const { status } = await call('GET /institutions/public/106')
    // The request is passed as the message, so a failure tells which step it was.
    expect([error ?? item.status, status], line).toEqual([expected, publicStatus])
  }
})

test('an institution that is offline stays that when its changes are refused', async () => {
  const { draft: content } = await call('GET /admin/institutions/128', 'supervisor')
  await call('POST /admin/institutions/128/publish', 'supervisor', { content })
  // "offline" was kept as the previous status when the supervisor submitted, and the refusal
  // returns to it. With "rejected" instead, the request below would fail, because only an offline
  // school can be put online.
  expect((await call('POST /admin/institutions/128/reject', 'admin')).item.status).toBe('offline')
  expect((await call('PATCH /admin/institutions/128/online', 'admin')).item.status).toBe('approved')
})

test('owners reach their own institutions only, and the bound account has to be a school', async () => {
  expect((await call('GET /merchant/institutions/101', 'merchant')).status).toBe(403)
  expect((await call('PUT /merchant/institutions/101/draft', 'merchant', { content: {} })).status).toBe(403)
  // A supervisor may hand in changes but not decide on them, nor see the list of what waits.
  expect((await call('POST /admin/institutions/101/approve', 'supervisor')).status).toBe(403)
  expect((await call('GET /admin/institutions/pending', 'supervisor')).status).toBe(403)
  const bind = (merchantUid: number | null) => call('PATCH /admin/institutions/106/merchant', 'admin', { merchantUid })
  expect((await bind(familyUid('小满妈妈'))).error).toBe('NOT_A_MERCHANT')
  expect((await bind(demoMerchants.kopiCorner)).item.merchantNick).toBe('咖啡角')
  // Null takes the owner away again, which leaves the school without one.
  expect((await bind(null)).item.merchantUid).toBeNull()
})

test('a region that staff rename has its new name in every record', async () => {
  const change = (payload: object) => call('PATCH /admin/app-options', 'admin', payload)
  const renamed = await change({ action: 'renameRegion', oldLabel: '亚庇', label: '哥打京那巴鲁', labelEn: 'KK' })
  expect(renamed.regionOptions).toContainEqual({ key: '哥打京那巴鲁', zh: '哥打京那巴鲁', en: 'KK' })
  // The rename was sent for the option, yet the published record of a school in that region has
  // the new name too.
  expect((await call('GET /institutions/public/120')).institution.region).toBe('哥打京那巴鲁')
  const moved = await change({ action: 'moveUpHomeSloganTag', label: '教材扎实' })
  expect(moved.homeSloganTagOptions[0]).toMatchObject({ key: '教材扎实', dimension: 'materials' })
  expect((await change({ action: 'addRegion', label: '槟城' })).error).toBe('NAME_IN_USE')
  expect((await change({ action: 'removeRegion', label: '火星' })).status).toBe(404)
})

test('a phone gets the cards of the home page once, and they are sorted and priced like whole rows', async () => {
  // Gives the bare body, unlike `call`, because the check for an unchanged list below compares the
  // whole answer and would stumble over `status` and `text`.
  const get = async (query = '') => (await api.inject({ url: `/institutions/public${query}` })).json()
  const { list: rows } = await get()
  const { list: cards, revision } = await get('?cards=1')
  // Works out the score and the card from whatever row it is given, so a card that lacks a field
  // which either of them needs shows up as a difference.
  const shownOf = (row: object) => [computeHomeRankingScore(row), buildHomeInstitutionCard(row, 0, { locale: 'en' })]
  expect(cards.map(shownOf)).toEqual(rows.map(shownOf))
  expect(JSON.stringify(cards).length).toBeLessThan(JSON.stringify(rows).length / 2)
  // Compares which seats are filled, class by class, since the cards have to keep enough of the
  // enrollment for that.
  const seatsOf = (row: InstitutionRecord) =>
    buildEnrollmentDisplay(readInstitution(row)).classes.map(each => each.seatSlots.map(({ filled }) => filled))
  expect(cards.map(seatsOf)).toEqual(rows.map(seatsOf))

  const { list: top, firstCover } = await get('?cards=1&top=1')
  // The server's first six have to be those that a phone would sort to the top by itself.
  expect(top).toEqual(sortInstitutions(cards, 'smart').slice(0, 6))
  expect((await api.inject({ url: firstCover.shown })).statusCode, 'the first picture').toBe(200)

  // A phone that names the current revision is told that nothing has changed, and gets no list.
  expect(await get(`?cards=1&known=${revision}`)).toEqual({ revision, isUnchanged: true })
  const reviews = services.db.collection(Reviews)
  // Removing a visible review of the first card makes the known revision outdated, so the whole
  // list comes again. The school must have such a review, or the test stops here.
  reviews.delete({ id: reviews.first({ institutionId: cards[0].id, auditStatus: 'approved', hiddenAt: null })!.id })
  expect((await get(`?cards=1&known=${revision}`)).list).toHaveLength(cards.length)
})

test('a damaged record of one school leaves the home list as it is', async () => {
  const contents = db.collection(InstitutionContents)
  const { id } = contents.first({ institutionId: 101, version: 'published' })!
  // Null stands where an object or a text belongs. The cast to `object` keeps the type checker
  // from refusing it.
  const damaged = { teachers: [null], teachingMaterials: [{ text: null }] } as object
  contents.update(id, ({ content }) => Object.assign(content, damaged))
  // The write above goes past the workflow, so the institution has to be marked as changed by
  // hand.
  db.collection(Institutions).update(101, markChanged)
  const { status, list } = await call('GET /institutions/public?cards=1')
  // Compared with the full list and not with 24, because tests above have put more schools online.
  // The damaged school has to be in neither list or in both.
  expect([status, list.length]).toEqual([200, (await call('GET /institutions/public')).list.length])
})
