/*
 * Checks that answers built from kept results follow every change made here to the records beneath
 * them. It first collects the page calls that use `keepUntilChange`, then changes one kind of
 * record after another. After each change some answers have to differ, and making them all afresh
 * must give the same again. The changes add up, as nothing is put back in between.
 */
import { expect, test, vi } from 'vitest'
import { Users } from '../account/records'
import { Conversations } from '../chat/records'
import { HubItems } from '../hub/records'
import { InstitutionContents, Institutions, markChanged } from '../institutions/records'
import { ReviewFollowups, Reviews } from '../reviews/records'
import { Documents, type Collection } from './documents'
import { pageCalls } from './page-calls'
import { openTestServer } from './test-server'

const { api, as, services } = await openTestServer()
const { db } = services

function changeAll<T extends object>(collection: Collection<T>, change: (document: T) => void): void {
  db.transaction(() => collection.findIds().forEach(id => collection.update(id, change)))
}

test('what is kept of an answer goes when anything in it changes', { timeout: 60_000 }, async () => {
  // Without an implementation of its own the spy passes calls on, so keeping works as usual while
  // its use is recorded.
  const keep = vi.spyOn(Documents.prototype, 'keepUntilChange')
  const answers = new Map<string, string>()
  const headers = new Map<string, ReturnType<typeof as> | undefined>()
  async function answerOf([caller, url]: ReturnType<typeof pageCalls>[number]): Promise<string> {
    // Asks `has` rather than looking at the value, because `undefined` is the right entry for a
    // guest.
    if (!headers.has(caller)) headers.set(caller, caller === 'guest' ? undefined : as(caller))
    return (await api.inject({ url: encodeURI(url), headers: headers.get(caller) })).payload
  }
  async function changedAnswers(): Promise<string[]> {
    const changed: string[] = []
    for (const call of calls) {
      const [name, answer] = [call.join(' '), await answerOf(call)]
      if (answers.get(name) !== answer) changed.push(name)
      // Stores the new answer at once, so that the next round compares with the latest state and
      // not with the first one.
      answers.set(name, answer)
    }
    return changed
  }

  const calls: ReturnType<typeof pageCalls> = []
  for (const call of pageCalls(db)) {
    keep.mockClear()
    answers.set(call.join(' '), await answerOf(call))
    // Pages that keep nothing are left out; they could not show anything outdated.
    if (keep.mock.calls.length > 0) calls.push(call)
  }

  const changes = {
    users: () => changeAll(db.collection(Users), user => (user.nickName += '!')),
    reviews: () => changeAll(db.collection(Reviews), review => (review.rating = 2)),
    followups: () => changeAll(db.collection(ReviewFollowups), followup => (followup.content += '!')),
    schools: () => changeAll(db.collection(Institutions), school => (school.updatedAt += 60_000)),
    contents: () => {
      changeAll(db.collection(InstitutionContents), ({ content }) => (content.name += '!'))
      changeAll(db.collection(Institutions), markChanged)
    },
    services: () => changeAll(db.collection(HubItems), item => (item.title += '!')),
    chats: () => changeAll(db.collection(Conversations), chat => (chat.status = 'suspended')),
    'a review less': () => db.collection(Reviews).delete({ institutionId: 101 }),
  }
  for (const [name, change] of Object.entries(changes)) {
    change()
    // At least one answer has to change, or the comparison after it would pass without having
    // tested anything.
    expect((await changedAnswers()).length, name).toBeGreaterThan(0)
    // Nothing kept from here on: the answers have to be the same.
    keep.mockImplementation((_specs, make, ...input) => make(db, ...input))
    expect(await changedAnswers(), name).toEqual([])
    // Takes the substitute away again, so that the next change does not meet answers that are made
    // afresh.
    keep.mockReset()
  }
})
