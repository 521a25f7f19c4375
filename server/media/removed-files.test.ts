import { expect, test, vi } from 'vitest'
import { openTestServer } from '../core/test-server'
import { demoAccounts } from '../demo/accounts'
import { InstitutionContents } from '../institutions/records'
import { newReview, Reviews } from '../reviews/records'

const { api, services, as } = await openTestServer()
const { db, media } = services
const reviews = db.collection(Reviews)
const isThere = (key: string) => media.updatedAt(key) > 0
/** All records are searched for it first. */
const isGone = (key: string) => vi.waitFor(() => expect(isThere(key)).toBe(false), 15_000)

function uploaded(folder: string) {
  const key = media.newKey(folder, 'a.jpg')
  media.append(key, Buffer.from('a picture'), demoAccounts.parent.id)
  return { key, updatedAt: 1 }
}

async function call(line: string, payload?: object, by: keyof typeof demoAccounts = 'admin') {
  const [method, url] = line.split(' ') as ['POST', string]
  const answer = await api.inject({ method, url, headers: as(by), payload })
  expect(answer.statusCode, answer.payload).toBe(200)
  return answer.json()
}

test('what is taken out of a review, or away with it, is gone for those too who know its address', async () => {
  const [first, second, shared] = [uploaded('reviews'), uploaded('reviews'), uploaded('reviews')]
  const write = (images: (typeof first)[]) =>
    reviews.insert({ ...newReview({ uid: demoAccounts.parent.id, images }), institutionId: 102, hubItemId: null }).id
  const [id] = [write([first, second, shared]), write([shared])]
  const path = `/admin/institutions/102/reviews/${id}`

  await call(`PATCH ${path}`, { rating: 5, content: '', mediaEdited: true, images: [second.key, shared.key] })
  await isGone(first.key)
  expect(isThere(second.key)).toBe(true)
  await call(`DELETE ${path}`)
  await isGone(second.key)
  expect(isThere(shared.key)).toBe(true)

  // The server was stopped before it came to it.
  const late = uploaded('reviews')
  vi.spyOn(media, 'finishRemovals').mockImplementationOnce(() => {})
  media.deleteRemovedFiles({ images: [late, shared] })
  services.expiry.endOverdue()
  await isGone(late.key)
  expect(isThere(shared.key)).toBe(true)
})

test("a school's deleted picture is gone once that is published, unless another of its versions has it", async () => {
  const [removed, kept] = [uploaded('institutions'), uploaded('institutions')]
  const { draft } = await call('GET /admin/institutions/102')
  const publish = (galleryImages: unknown[]) =>
    call('POST /admin/institutions/102/publish', { content: { ...draft, galleryImages } })
  await publish([removed, kept])
  const ownDraft = db.collection(InstitutionContents).first({ institutionId: 102, version: 'draft' })!
  db.collection(InstitutionContents).update(ownDraft.id, ({ content }) =>
    Object.assign(content, { homeImages: [kept] }),
  )
  await publish([])
  await isGone(removed.key)
  expect(isThere(kept.key)).toBe(true)
})

test('after its account, a review has its words and stars, and no faces or voices', async () => {
  const [photo, voice] = [uploaded('reviews'), uploaded('reviews')]
  const sent = { uid: demoAccounts.parent.id, content: '老师很好', images: [photo], audio: voice, audioDurationSec: 5 }
  const { id } = reviews.insert({
    ...newReview({ ...sent, auditStatus: 'approved' }),
    institutionId: 102,
    hubItemId: null,
  })
  services.deletion.complete(sent.uid)
  expect(reviews.get(id)).toMatchObject({ content: sent.content, images: [], audio: null, audioDurationSec: 0 })
  for (const { key } of [photo, voice]) await isGone(key)
})
