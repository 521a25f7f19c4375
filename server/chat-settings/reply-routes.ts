/** What the chat panel offers ready-made: service hours, smart replies for families, quick replies for agents. */
import type { FastifyRequest } from 'fastify'
import type { NoFields, Sent } from '@/base/calls'
import type { AgentQuickRepliesAnswer, AgentQuickReply } from '@/model/chat/chat-answers'
import { normalizeCsConfig, type QuickReplyBundle, type QuickReplyCategory } from '@/model/chat/cs-config'
import { PLATFORM_DESK } from '@/model/chat/desk'
import {
  listSmartQuestions,
  platformQuickReplies,
  promoterQuickReplies,
  readServiceHours,
  schoolQuickReplies,
  type QuickReplyCalls,
} from '@/model/chat/settings-calls'
import { openToAnyone, requireUser } from '../core/access'
import { on } from '../core/calls'
import { readInput, text, wholeNumber } from '../core/input'
import { forbidden, localeOf, notFound } from '../core/problem'
import type { Routes } from '../core/services'
import { HubItems } from '../hub/records'
import { Institutions } from '../institutions/records'
import { AffiliateAgents } from '../promotion/records'
import { affiliateConfigOf, describeDesk, isAgentOf } from '../chat/desks'
import { serviceHoursOf } from './service-hours'
import {
  AffiliateCsConfigs,
  HubCsConfigs,
  QuickReplies,
  QuickReplyCategories,
  QuickReplyUses,
  SmartReplies,
} from './records'

/**
 * Limits the replies taken by count; the agent's own replies come on top and aren't cut.
 */
const MOST_FREQUENT = 10

/** The quick replies of the caller's desk, and how to keep a change of their counts. */
type OwnReplies<Whose> = (request: FastifyRequest & { params: Sent<Whose> }) => {
  /**
   * A use is counted by changing this object in place, after which save writes it. Each
   * implementation must therefore hand out the same usage object that its save keeps.
   */
  bundle: QuickReplyBundle
  save(): void
}

const replyIdOf = ({ params }: { params: Sent<{ replyId: number | string }> }) =>
  readInput(params, { replyId: text({ min: 1, max: 100 }) }).replyId

/**
 * Sorts a copy, as sort would otherwise rearrange the caller's array.
 */
const inOrder = <T extends { sortOrder: number }>(list: readonly T[]) =>
  [...list].sort((a, b) => a.sortOrder - b.sortOrder)
const categorized = ({ categories }: QuickReplyBundle) => categories.flatMap(({ replies }) => replies)

/** "Common" holds the agent's own replies, then those that they have sent most. */
function quickRepliesAnswer(bundle: QuickReplyBundle): AgentQuickRepliesAnswer {
  // A reply without an entry has 0 uses, which the filter below treats as false and drops. Counts
  // of 3, 0 and 5 give the replies with 5 and 3, in that order.
  const usesOf = ({ id }: AgentQuickReply) => bundle.usage[id]?.count ?? 0
  const used = categorized(bundle)
    .filter(usesOf)
    .sort((a, b) => usesOf(b) - usesOf(a))
  return {
    categories: inOrder(bundle.categories),
    frequentReplies: [...inOrder(bundle.customReplies), ...used.slice(0, MOST_FREQUENT)],
  }
}

const routes: Routes = (app, { db }) => {
  on(app, readServiceHours, openToAnyone, async request =>
    serviceHoursOf(describeDesk(db, PLATFORM_DESK).shifts, localeOf(request)),
  )

  on(app, listSmartQuestions, openToAnyone, async () => {
    const replies = db.collection(SmartReplies).find()
    // The answers are left out on purpose of the list: just the id and the question in both
    // languages are sent.
    const list = replies.map(({ id, question, questionEn }) => ({ id, question, questionEn }))
    return { list }
  })

  /** Those of the sport hubs, where the platform's agents answer. They come after the platform's own. */
  function hubCategories(): QuickReplyCategory[] {
    const configs = db.collection(HubCsConfigs).find()
    return configs.flatMap(({ id, csConfig }) => {
      // Configs are filed under the id of their hub item, so the same id finds the hub. One that
      // is missing or not online offers nothing.
      const hub = db.collection(HubItems).get(id)
      if (hub?.status !== 'online') return []
      const { categories, customReplies } = normalizeCsConfig(csConfig).quickReplies
      // The largest place sorts these categories behind the platform's own. As they all share it,
      // the stable sort in quickRepliesAnswer leaves them in the order built here, which is why
      // inOrder has to run before the place is overwritten.
      const sortOrder = Number.MAX_SAFE_INTEGER
      const named = inOrder(categories).map(each => ({ ...each, title: `${hub.title} · ${each.title}`, sortOrder }))
      // Custom replies belong to no category, so they get one of their own with a made-up id, such
      // as hub_531 for hub 531. Categories without replies are dropped below.
      const all = [{ id: `hub_${id}`, title: hub.title, sortOrder, replies: customReplies }, ...named]
      return all.filter(({ replies }) => replies.length)
    })
  }

  const ofPlatform: OwnReplies<NoFields> = request => {
    const { id: uid, role, isCsAgent, isSportCsAgent } = requireUser(request)
    if (!isCsAgent && !isSportCsAgent && role !== 'admin') throw forbidden()
    // Stored ids are numbers, while the reply id from the path and the keys of usage are text.
    // Without this step the strict comparison in countUse would find no platform reply.
    const withTextId = <T extends { id: number }>(record: T) => ({ ...record, id: String(record.id) })
    const categories = db
      .collection(QuickReplyCategories)
      .find()
      .map(category => {
        const replies = db.collection(QuickReplies).find({ categoryId: category.id }, { order: 'sortOrder' })
        return { ...withTextId(category), replies: replies.map(withTextId) }
      })
    // The counts are the agent's own, under their uid, also for replies that come from a sport
    // hub. Using one of those here doesn't touch the hub's config.
    const usage = db.collection(QuickReplyUses).get(uid)?.usage ?? {}
    return {
      bundle: { categories: [...categories, ...hubCategories()], customReplies: [], usage },
      // usage is the object handed out in the bundle, so the raised count is in it by now.
      save: () => db.collection(QuickReplyUses).merge(uid, { usage }),
    }
  }

  const ofInstitution: OwnReplies<{ id: number }> = request => {
    const { id } = readInput(request.params, { id: wholeNumber() })
    // Decided before the school's settings are read, so others get 403 whether or not it has any.
    if (!isAgentOf(db, requireUser(request), { kind: 'institution', subjectId: id })) throw forbidden()
    const institutions = db.collection(Institutions)
    const { quickReplies } = normalizeCsConfig(institutions.get(id)?.csConfig)
    // The spread is taken from the record at the time of saving, so the other settings stay and
    // just the quick replies are replaced.
    const save = () => institutions.update(id, each => (each.csConfig = { ...each.csConfig, quickReplies }))
    return { bundle: quickReplies, save }
  }

  const ofPromoter: OwnReplies<NoFields> = request => {
    // The desk is found through the signed-in user, not through an id in the request, so promoters
    // reach their own alone, and only while active.
    const promoter = db.collection(AffiliateAgents).first({ userUid: requireUser(request).id, status: 'active' })
    if (!promoter) throw forbidden()
    const csConfig = affiliateConfigOf(db, promoter.id)
    return {
      bundle: csConfig.quickReplies,
      save: () => db.collection(AffiliateCsConfigs).merge(promoter.id, { csConfig }),
    }
  }

  // Gives a desk its two calls, the list and the count of a use. The desks differ just in
  // ownReplies, which also checks access: it runs on each request and throws before anything is
  // read out or changed.
  function offer<Whose>(calls: QuickReplyCalls<Whose>, ownReplies: OwnReplies<Whose>): void {
    on(app, calls.list, async request => quickRepliesAnswer(ownReplies(request).bundle))

    on(app, calls.countUse, async request => {
      const replyId = replyIdOf(request)
      const { bundle, save } = ownReplies(request)
      // Keeps usage free of ids that the desk doesn't offer. Custom replies have to be added here,
      // since categorized leaves them out.
      if (![...categorized(bundle), ...bundle.customReplies].some(({ id }) => id === replyId)) throw notFound()
      // The first use starts from 0 and gives 1. The change stays in memory until save is called.
      bundle.usage[replyId] = { count: (bundle.usage[replyId]?.count ?? 0) + 1, lastUsedAt: new Date().toISOString() }
      save()
      return { ok: true }
    })
  }
  offer(platformQuickReplies, ofPlatform)
  offer(schoolQuickReplies, ofInstitution)
  offer(promoterQuickReplies, ofPromoter)
}

export default routes
