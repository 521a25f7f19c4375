/*
 * Drives the drafts, submissions and reviews of institutions through a running test server, as a
 * merchant, an admin and a supervisor who all write to the same school. Requests go through
 * `call`, while `deskOf` wraps the routes of one school and reads the current draft and revision
 * before it writes. The server is opened once and its data lives on from test to test. School 102
 * serves in several of them, so they depend on their order: a slogan published or a draft left
 * behind by one is what the next starts from.
 */
import { expect, test } from 'vitest'
import type { InstitutionRecord } from '@/model/institution/institution'
import { openTestServer } from '../core/test-server'
import { demoAccounts } from '../demo/accounts'
import { demoMerchants } from '../demo/families'
import { readContent } from './institution-contents'

const { api, as, services } = await openTestServer()

type Caller = 'merchant' | 'admin' | 'supervisor'

/**
 * `line` is method and path in one, such as `GET /admin/institutions/102`. Refusals do not throw:
 * they come back with `status` and the `error` of the body. The body is spread last, so a `status`
 * at its top level would hide the HTTP status.
 */
async function call(caller: Caller, line: string, payload?: object) {
  const [method = '', url = ''] = line.split(' ')
  const answer = await api.inject({ method: method as 'GET', url, headers: as(caller), payload })
  return { status: answer.statusCode, ...answer.json() }
}

/** One school and the editor of each of its people. */
function deskOf(id: number) {
  // Admin and supervisor share the admin routes and differ only in the headers from `as`. For
  // school 102 the merchant gets `/merchant/institutions/102` and both others
  // `/admin/institutions/102`.
  const pathFor = (caller: Caller) => `/${caller === 'merchant' ? 'merchant' : 'admin'}/institutions/${id}`
  const open = (caller: Caller) => call(caller, `GET ${pathFor(caller)}`)

  // The whole content goes back, with `changes` laid over the draft that this caller sees. The
  // revision is read just before, so a stale one has to be sent by hand, as a later test does.
  async function save(caller: Caller, changes: InstitutionRecord) {
    const { draft, revision } = await open(caller)
    return call(caller, `PUT ${pathFor(caller)}/draft`, { content: { ...draft, ...changes }, revision })
  }

  return {
    open,
    save,
    shown: async (caller: Caller): Promise<InstitutionRecord> => (await open(caller)).draft,
    published: async () => (await open('admin')).item.published,
    // The draft is opened a second time because the revision from before the save may be out of
    // date by then. The merchant sends only the revision, staff send the content as well. The
    // answer to the save is dropped, so only the last answer reaches the test.
    async submit(caller: Caller, changes: InstitutionRecord = {}) {
      await save(caller, changes)
      const { draft, revision } = await open(caller)
      if (caller === 'merchant') return call(caller, `POST ${pathFor(caller)}/submit`, { revision })
      return call(caller, `POST ${pathFor(caller)}/publish`, { content: draft, revision })
    },
    approve: () => call('admin', `POST ${pathFor('admin')}/approve`),
    reject: () => call('admin', `POST ${pathFor('admin')}/reject`, { reason: '请补充照片' }),
    own: (merchantUid: number | null) => call('admin', `PATCH ${pathFor('admin')}/merchant`, { merchantUid }),
  }
}

test('a school that staff have prepared goes to its owner, through a refusal, and to the families', async () => {
  const { item } = await call('admin', 'POST /admin/institutions', { nameZh: '珊瑚湾学堂' })
  const school = deskOf(item.id)
  // The supervisor saves before the admin does. The later check thus shows that `courses` stays in
  // the supervisor's view while the admin's newer fields appear beside it.
  await school.save('supervisor', { courses: '主管的课程' })
  await school.save('admin', { intro: '平台的简介', address: '1 Jalan Laut' })
  await school.own(demoAccounts.merchant.id)
  const prepared = { nameZh: '珊瑚湾学堂', intro: '平台的简介', address: '1 Jalan Laut' }
  expect([await school.shown('merchant'), await school.shown('admin')]).toMatchObject([prepared, prepared])
  expect(await school.shown('supervisor')).toMatchObject({ ...prepared, courses: '主管的课程' })

  // What is corrected stays, until the owner writes it anew.
  await school.submit('merchant', { homeSlogan: '海边的课' })
  // The admin edits what the owner has handed in: a full stop after the intro and a longer slogan.
  // After the refusal the owner finds the slogan as they wrote it themselves.
  await school.save('admin', { intro: '平台的简介。', homeSlogan: '海边的课堂' })
  await school.reject()
  const refused = await school.open('merchant')
  expect([refused.item.status, refused.item.rejectReason, refused.draft.homeSlogan]).toEqual([
    'rejected',
    '请补充照片',
    '海边的课',
  ])
  await school.submit('merchant', { homeSlogan: '每天看海' })
  // The full stop outlives the refusal, since the owner's second submission changes only the
  // slogan.
  const approved = { intro: '平台的简介。', homeSlogan: '每天看海' }
  expect(await school.shown('admin')).toMatchObject(approved)
  await school.approve()
  expect([await school.published(), await school.shown('merchant')]).toMatchObject([approved, approved])
  expect(await school.shown('supervisor')).toMatchObject({ ...approved, courses: '主管的课程' })
})

test('while changes by a supervisor wait, the owner goes on writing, and each side learns only its own refusal', async () => {
  const school = deskOf(102)
  await school.approve()
  const { address } = await school.published()
  // Taken before the owner writes anything, to tell at the end which slogan must still be
  // published.
  const typing = await school.open('merchant')
  await school.save('admin', { phone: '+60 3-0000 0000' })
  await school.submit('supervisor', { intro: '主管的简介' })

  expect((await school.save('merchant', { homeSlogan: '还没写完' })).status).toBe(200)
  // Even this refused `submit` saves first, with no changes, so the unfinished slogan stays in the
  // owner's draft.
  expect((await school.submit('merchant')).error).toBe('REVIEW_PENDING')
  expect((await call('merchant', 'POST /merchant/institutions/102/withdraw-review')).error).toBe('NOT_YOUR_SUBMISSION')
  expect(await school.shown('admin')).toMatchObject({ intro: '主管的简介', phone: '+60 3-0000 0000' })
  await school.reject()
  const [owner, supervisor] = [await school.open('merchant'), await school.open('supervisor')]
  expect([owner.item.rejectReason, supervisor.item.rejectReason]).toEqual(['', '请补充照片'])
  expect([owner.draft.homeSlogan, supervisor.draft.intro]).toEqual(['还没写完', '主管的简介'])

  await school.submit('merchant')
  await school.reject()
  await school.submit('supervisor')
  await school.approve()
  // The approval of the supervisor's changes does not wipe the reason for which the owner's own
  // submission was refused.
  expect((await school.open('merchant')).item.rejectReason).toBe('请补充照片')
  // Only the supervisor's intro went online. The slogan is the one from before the owner's typing,
  // which the owner alone still sees as a draft.
  const published = { intro: '主管的简介', address, homeSlogan: typing.draft.homeSlogan }
  expect(await school.published()).toMatchObject(published)
  expect(await school.shown('merchant')).toMatchObject({ ...published, homeSlogan: '还没写完' })
})

test('a supervisor who corrects the owner’s submission leaves it the owner’s', async () => {
  const school = deskOf(102)
  const typing = await school.open('supervisor')
  await school.submit('merchant', { homeSlogan: '新标语' })
  // This revision was read before the owner handed in, so the save must be refused instead of
  // writing over the submission.
  const late = { content: typing.draft, revision: typing.revision }
  expect((await call('supervisor', 'PUT /admin/institutions/102/draft', late)).error).toBe('NEWER_VERSION')
  // The helper reads a fresh revision, so the same supervisor now gets through. The submission
  // still counts as the owner's, which is why the supervisor cannot withdraw it.
  await school.submit('supervisor', { homeSlogan: '新标语。' })
  expect((await call('supervisor', 'POST /admin/institutions/102/withdraw-review')).error).toBe('NOT_YOUR_SUBMISSION')
  await school.approve()
  expect([await school.published(), await school.shown('merchant')]).toMatchObject([
    { homeSlogan: '新标语。' },
    { homeSlogan: '新标语。' },
  ])
})

test('clearing all reviews leaves what was handed in with its author', async () => {
  const school = deskOf(103)
  await school.submit('supervisor', { intro: '等待审核的简介' })
  await call('admin', 'POST /admin/clear-all-audit-records', { confirm: true })
  const { item, draft } = await school.open('supervisor')
  expect([item.hasPendingUpdate, draft.intro]).toEqual([false, '等待审核的简介'])
})

test('a draft waits for its owner while the school is unbound or bound to somebody else, who never sees it', async () => {
  const school = deskOf(102)
  const { homeSlogan } = await school.published()
  await school.save('merchant', { homeSlogan: '还没写完' })
  await school.own(null)
  expect(await school.shown('admin')).toMatchObject({ homeSlogan })
  await school.submit('admin', { address: '1 Jalan Baru' })

  await school.own(demoMerchants.kopiCorner)
  // `as` knows only the three demo callers, so this second merchant gets a session straight from
  // the service.
  const { token } = services.sessions.begin(demoMerchants.kopiCorner, { id: '', label: '' })
  const byOther = (method: 'GET' | 'PUT', url: string, payload?: object) =>
    api.inject({ method, url, payload, headers: { authorization: `Bearer ${token}` } })
  const { draft: content, revision } = (await byOther('GET', '/merchant/institutions/102')).json()
  const listed = (await byOther('GET', '/merchant/institutions')).json().list
  // Both the single school and the list have to show the published slogan, as either could give
  // away the absent owner's draft.
  expect([content, listed.find(({ id }: { id: number }) => id === 102).draft]).toMatchObject([
    { homeSlogan },
    { homeSlogan },
  ])
  await school.own(demoAccounts.merchant.id)
  expect(await school.shown('merchant')).toMatchObject({ homeSlogan: '还没写完', address: '1 Jalan Baru' })

  await school.own(demoMerchants.kopiCorner)
  // Reading left the first owner's draft alone, but a save by the other merchant replaces it:
  // afterwards the owner finds the published slogan.
  await byOther('PUT', '/merchant/institutions/102/draft', { content, revision })
  await school.own(demoAccounts.merchant.id)
  expect(await school.shown('merchant')).toMatchObject({ homeSlogan })
  services.deletion.complete(demoMerchants.kopiCorner)
  // The school is bound to the demo merchant again, yet the draft goes with the deleted account
  // that wrote it. It is read from the database because the routes show a draft even where only
  // published content is left.
  expect(readContent(services.db, 102, 'draft')).toBeNull()
})

test('what staff prepare while a school that was never online has no owner reaches the owner who comes back', async () => {
  const { item } = await call('admin', 'POST /admin/institutions', { nameZh: '椰林学堂' })
  const school = deskOf(item.id)
  await school.own(demoAccounts.merchant.id)
  await school.save('merchant', { homeSlogan: '还没写完', intro: '旧简介' })
  await school.own(null)
  await school.save('admin', { intro: '平台改过的简介' })
  await school.own(demoAccounts.merchant.id)
  // Field by field, the owner's slogan survives and the intro that staff changed in the meantime
  // wins over the old one.
  expect(await school.shown('merchant')).toMatchObject({ homeSlogan: '还没写完', intro: '平台改过的简介' })

  // What a supervisor has handed in is nothing that the owner must go on with.
  await school.submit('supervisor', { courses: '主管的课程' })
  await school.save('merchant', { homeSlogan: '又写了一点' })
  await school.own(null)
  await school.own(demoAccounts.merchant.id)
  expect(await school.shown('merchant')).toMatchObject({ homeSlogan: '又写了一点' })
})

test('what was corrected in a submission stays corrected for an owner who was away while it was approved', async () => {
  const school = deskOf(102)
  await school.submit('merchant', { homeSlogan: '新票语', phone: '+60 3-2222 1111' })
  await school.own(null)
  // The owner is unbound but the submission still waits, so this save corrects 票 to 标 in it. On
  // return the owner must find the corrected slogan, not the one typed.
  await school.save('admin', { homeSlogan: '新标语' })
  await school.approve()
  await school.own(demoAccounts.merchant.id)
  expect(await school.shown('merchant')).toMatchObject({ homeSlogan: '新标语', phone: '+60 3-2222 1111' })
})
