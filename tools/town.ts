/** Fills a server that has the demo content with ten times as much, or with a whole town (3.9 GB, two minutes). */
import { randomUUID } from 'node:crypto'
import { newUser, Users } from '../server/account/records'
import { Travelers } from '../server/arrival-card/records'
import { Conversations, Messages } from '../server/chat/records'
import type { Collection, Stored } from '../server/core/documents'
import { DAY_MS, HOUR_MS } from '../server/core/limits'
import type { Services } from '../server/core/services'
import { Orders } from '../server/enrollment/records'
import { HubItems } from '../server/hub/records'
import { InstitutionContents, Institutions, markVersion } from '../server/institutions/records'
import { LearnerProfiles } from '../server/learners/records'
import { AssessmentResults } from '../server/level-test/result-records'
import { SystemMessages } from '../server/notices/records'
import { Reviews } from '../server/reviews/records'

const SIZES = {
  ten: {
    users: 510,
    schools: 290,
    services: 500,
    orders: 130,
    reviews: 1590,
    conversations: 110,
    messages: 6260,
    travelers: 30,
    results: 60,
    notices: 30,
  },
  large: {
    users: 50_000,
    schools: 2000,
    services: 3000,
    orders: 100_000,
    reviews: 100_000,
    conversations: 20_000,
    messages: 1_000_000,
    travelers: 100_000,
    results: 50_000,
    notices: 200_000,
  },
} as const

export type TownSize = keyof typeof SIZES

/** The same numbers in each run. */
let seed = 7
const below = (end: number) => {
  seed = (seed * 1103515245 + 12345) & 0x7fffffff
  return Math.floor((end * seed) / 0x80000000)
}
/** A few schools have most of the reviews. */
const popular = <T>(list: readonly T[]) => list[Math.floor(list.length * (below(1e6) / 1e6) ** 2.2)]!

export function fillTown({ db }: Services, size: TownSize): void {
  const sizes = SIZES[size]
  const now = Date.now()
  const ago = (days: number) => now - below(days * 24) * HOUR_MS

  /** Copies what is there until there are `count`; `change` makes each copy a document of its own. */
  function grow<T extends object>(documents: Collection<T>, count: number, change: (at: number) => Partial<T>) {
    const models = documents.find({}, { limit: 400 })
    const added: Stored<T>[] = []
    db.transaction(() => {
      for (let at = documents.count(); at < count; at++) {
        added.push(documents.insert({ ...models[at % models.length]!, ...change(at), id: undefined }))
      }
    })
    return added
  }

  const families = grow(db.collection(Users), sizes.users, at => ({
    ...newUser({ phone: `139${String(at).padStart(8, '0')}`, nickName: `${'林陈周许吴王李张'[at % 8]}女士${at}` }),
    isCsAgent: at % 2000 === 5,
    createdAt: ago(700),
  })).map(({ id }) => id)

  const contents = db.collection(InstitutionContents)
  const online = db.collection(Institutions).find({ status: 'approved' })
  const schools = online.map(({ id }) => id)
  db.transaction(() => {
    for (let at = db.collection(Institutions).count(); at < sizes.schools; at++) {
      const model = online[at % online.length]!
      const { content } = contents.first({ institutionId: model.id, version: 'published' })!
      const school = { ...model, id: undefined, merchantUid: null, updatedAt: ago(300) }
      markVersion(school, 'published', null)
      const { id } = db.collection(Institutions).insert(school)
      const [name, nameZh] = [`${content.name} ${id}`, `${content.nameZh}${id}`]
      contents.insert({ institutionId: id, version: 'published', content: { ...ownTexts(content), name, nameZh } })
      schools.push(id)
    }
  })

  grow(db.collection(HubItems), sizes.services, at => ({ title: `服务 ${at}`, title_en: `Service ${at}` }))
  const classes = db.collection(HubItems).findIds({ sub_category: 'swim', status: 'online' })

  grow(db.collection(Orders), sizes.orders, at => {
    const isOpen = at % 50 === 0
    const updatedAt = isOpen ? now - below(20) * HOUR_MS : ago(600)
    const times = { updatedAt, expiresAt: updatedAt + DAY_MS, paidAt: isOpen ? null : updatedAt }
    return {
      uid: popular(families),
      clientId: `town:${at}`,
      status: isOpen ? ('pending' as const) : ('paid' as const),
      ...times,
    }
  })

  grow(db.collection(Reviews), sizes.reviews, at => {
    const createdAt = ago(600)
    const target =
      at % 4
        ? { institutionId: popular(schools), hubItemId: null }
        : { institutionId: null, hubItemId: popular(classes) }
    const auditStatus = at % 4 && at % 25 === 1 ? ('pending' as const) : ('approved' as const)
    return { ...target, uid: popular(families), auditStatus, createdAt, updatedAt: createdAt, approvedAt: createdAt }
  })

  growChats()
  grow(db.collection(Travelers), sizes.travelers, at => ({ uid: popular(families), key: `town-${at}` }))
  grow(db.collection(SystemMessages), sizes.notices, at => ({ uid: popular(families), isRead: at % 5 > 0 }))
  const children = grow(db.collection(LearnerProfiles), sizes.results / 2, at => ({
    uid: popular(families),
    idCardNo: `town-${at}`,
  }))
  grow(db.collection(AssessmentResults), sizes.results, at => ({
    profileId: children[at % children.length]!.id,
    finishedAt: ago(300),
  }))

  function growChats(): void {
    const messages = db.collection(Messages)
    const texts = messages.find({ type: 'text' }, { limit: 400 })
    const conversations = db.collection(Conversations)
    const missing = sizes.conversations - conversations.count()
    const length = Math.floor((sizes.messages - messages.count()) / missing)
    db.transaction(() => {
      for (let at = 0; at < missing; at++) {
        // Each twentieth waits for an answer.
        const isWaiting = at % 20 === 0
        const desk =
          at % 3
            ? { kind: 'platform' as const, subjectId: 0 }
            : { kind: 'institution' as const, subjectId: popular(schools) }
        const begunAt = ago(500)
        const last = { lastMessageId: 0, lastMessageAt: 0, lastUserMsgAt: 0 }
        const { id } = conversations.insert({
          ...desk,
          ...last,
          userUid: families[at % families.length]!,
          status: isWaiting ? 'new' : 'replied',
          blockedUntil: null,
          closeNote: '',
          agentLastReadMsgId: 0,
          userLastReadMsgId: 0,
          isWelcomed: true,
          createdAt: begunAt,
        })
        let before = 0
        for (let number = 0; number < length; number++) {
          const isFamily = (length - number) % 2 === (isWaiting ? 1 : 0)
          const createdAt = begunAt + number * 600_000
          before = last.lastMessageId
          last.lastMessageId = messages.insert({
            ...texts[(at + number) % texts.length]!,
            id: undefined,
            clientMsgId: randomUUID(),
            conversationId: id,
            senderRole: isFamily ? 'user' : 'agent',
            createdAt,
          }).id
          last.lastMessageAt = createdAt
          if (isFamily) last.lastUserMsgAt = createdAt
        }
        const read = {
          agentLastReadMsgId: isWaiting ? before : last.lastMessageId,
          userLastReadMsgId: last.lastMessageId,
        }
        conversations.update(id, each => Object.assign(each, last, read))
      }
    })
  }
}

/** Other words in each school, or their list could be packed better than that of real ones. */
function ownTexts<T>(value: T, name = ''): T {
  if (Array.isArray(value)) return value.map(each => ownTexts<unknown>(each, name)) as T
  if (typeof value === 'object' && value) {
    return Object.fromEntries(Object.entries(value).map(([key, each]) => [key, ownTexts<unknown>(each, key)])) as T
  }
  if (typeof value !== 'string' || !/intro|slogan|description|note|bio/i.test(name)) return value
  const letters = [...value]
  for (let at = letters.length - 1; at > 0; at--) {
    const other = below(at + 1)
    ;[letters[at], letters[other]] = [letters[other]!, letters[at]!]
  }
  return letters.join('') as T
}
