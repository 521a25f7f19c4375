/**
 * Administrators keep the platform's quick replies and smart replies. New ones come last. One that is sent again, because
 * the answer was lost, is there once.
 */
import type { Sent } from '@/base/calls'
import {
  isCompleteSmartReply,
  PLATFORM_CS_LIMITS,
  type PlatformQuickRepliesAnswer,
  type SmartReplyTexts,
} from '@/model/chat/settings-answers'
import {
  addQuickReply,
  addQuickReplyCategory,
  addSmartReply,
  changeQuickReply,
  changeSmartReply,
  deleteQuickReply,
  deleteQuickReplyCategory,
  deleteSmartReply,
  listQuickReplies,
  listSmartReplies,
  reorderQuickReplies,
  reorderQuickReplyCategories,
} from '@/model/chat/settings-calls'
import { on } from '../core/calls'
import type { Collection, Where } from '../core/documents'
import { list, readInput, text, wholeNumber } from '../core/input'
import { ApiProblem, notFound } from '../core/problem'
import type { Routes } from '../core/services'
import { inBothLanguages } from '../translation/translator'
import { QuickReplies, QuickReplyCategories, SmartReplies } from './records'

const replyText = text({ max: PLATFORM_CS_LIMITS.reply })
const questionText = text({ max: PLATFORM_CS_LIMITS.question })
const idOf = ({ params }: { params: Sent<{ id: number }> }) => readInput(params, { id: wholeNumber() }).id

/**
 * One language is enough, and the other is translated where possible. Unlike the agent defaults, a
 * side without a translation stays empty here. The result has just the two texts, which lets
 * callers merge it into a record without touching its category or place.
 */
function readQuickReply({ body }: { body: Sent<{ content: string; contentEn: string }> }) {
  const sent = readInput(body, { content: replyText, contentEn: replyText })
  const [content, contentEn] = inBothLanguages(sent.content, sent.contentEn)
  if (!content && !contentEn) throw new ApiProblem(400, 'INVALID_INPUT', ['请输入回复内容', 'Enter reply text'])
  return { content, contentEn }
}

function readSmartReply({ body }: { body: Sent<SmartReplyTexts> }): SmartReplyTexts {
  const sent = readInput(body, {
    question: questionText,
    questionEn: questionText,
    answer: replyText,
    answerEn: replyText,
  })
  // Judged on what was sent, before any translation, so an incomplete entry is refused without
  // asking the translator.
  if (!isCompleteSmartReply(sent)) {
    throw new ApiProblem(400, 'INVALID_INPUT', ['请填写问题和回复', 'Enter both the question and the answer'])
  }
  const [question, questionEn] = inBothLanguages(sent.question, sent.questionEn)
  const [answer, answerEn] = inBothLanguages(sent.answer, sent.answerEn)
  return { question, questionEn, answer, answerEn }
}

/**
 * Gives the place behind the last one: places 1, 2 and 5 lead to 6, so gaps left by deletions do
 * no harm. The 0 covers an empty list, for which Math.max would otherwise return -Infinity; the
 * first entry gets 1.
 */
const placeAfter = (all: readonly { sortOrder: number }[]) => Math.max(0, ...all.map(each => each.sortOrder)) + 1

const routes: Routes = (app, { db }) => {
  const categories = db.collection(QuickReplyCategories)
  const replies = db.collection(QuickReplies)
  const smartReplies = db.collection(SmartReplies)

  // --- quick replies ---------------------------------------------------------------------------------------------------

  const allCategories = (): PlatformQuickRepliesAnswer => ({
    categories: categories
      .find({}, { order: 'sortOrder' })
      .map(({ id, title }) => ({ id, title, replies: replies.find({ categoryId: id }, { order: 'sortOrder' }) })),
  })

  /** Ids that aren't there are passed over. What the caller doesn't know of yet follows in its old order. */
  function reorder<T extends { sortOrder: number }>(
    collection: Collection<T>,
    where: Where<T>,
    body: Sent<{ orderedIds: number[] }>,
  ): void {
    const { orderedIds } = readInput(body, { orderedIds: list(wholeNumber(), { max: 2000 }) })
    // Ids that weren't sent share the place behind all sent ones. An id sent twice counts where it
    // first appears.
    const placeOf = (id: number) => (orderedIds.includes(id) ? orderedIds.indexOf(id) : orderedIds.length)
    // The old order decides between entries with the same place. With 1, 2, 3 stored and [999, 3]
    // sent, 3 has place 1 and the others place 2, which gives 3, 1, 2.
    const sorted = collection.find(where).sort((a, b) => placeOf(a.id) - placeOf(b.id) || a.sortOrder - b.sortOrder)
    // Numbers the whole list afresh from 1. The transaction holds the updates together, so a
    // failure halfway doesn't leave a mix of old and new places.
    db.transaction(() => sorted.forEach(({ id }, at) => collection.update(id, each => (each.sortOrder = at + 1))))
  }

  // Refuses an unknown category with 404, so that no reply is filed where allCategories, which
  // goes from category to replies, would not reach it.
  function categoryIdIn(body: Sent<{ categoryId: number }>): number {
    const { categoryId } = readInput(body, { categoryId: wholeNumber() })
    if (!categories.get(categoryId)) throw notFound()
    return categoryId
  }

  on(app, listQuickReplies, async () => allCategories())

  on(app, addQuickReplyCategory, async request => {
    const { title } = readInput(request.body, { title: text({ min: 1, max: PLATFORM_CS_LIMITS.category }) })
    // An existing category with the same title counts as the same request only while it has no
    // replies. Once it has some, a second category of that title is added.
    const isEmpty = ({ id }: { id: number }) => replies.count({ categoryId: id }) === 0
    if (!categories.find({ title }).some(isEmpty)) {
      categories.insert({ title, sortOrder: placeAfter(categories.find()) })
    }
    return allCategories()
  })

  on(app, reorderQuickReplyCategories, async request => {
    // The empty condition takes in every category.
    reorder(categories, {}, request.body)
    return allCategories()
  })

  on(app, deleteQuickReplyCategory, async request => {
    const id = idOf(request)
    // Replies are listed through their category alone, so any left behind would stay stored
    // without being shown or reachable for sorting.
    replies.delete({ categoryId: id })
    categories.delete({ id })
    return allCategories()
  })

  on(app, addQuickReply, async request => {
    const categoryId = categoryIdIn(request.body)
    // Compared by category and both texts, after translation. The place is left out of the
    // comparison because a repeated request would come out one further and never match. The new
    // place is counted within the category, not across all replies.
    const reply = { categoryId, ...readQuickReply(request) }
    if (!replies.count(reply)) replies.insert({ ...reply, sortOrder: placeAfter(replies.find({ categoryId })) })
    return allCategories()
  })

  on(app, reorderQuickReplies, async request => {
    // The body is read twice, here for the category and in reorder for the ids. The condition
    // keeps the renumbering inside this category, so ids of replies from elsewhere are passed
    // over.
    reorder(replies, { categoryId: categoryIdIn(request.body) }, request.body)
    return allCategories()
  })

  on(app, changeQuickReply, async request => {
    // Replaces the two texts and leaves category and place alone. The body is read before anything
    // is assigned, so a refused text changes nothing.
    if (!replies.update(idOf(request), reply => Object.assign(reply, readQuickReply(request)))) throw notFound()
    return allCategories()
  })

  on(app, deleteQuickReply, async request => {
    // Deleting a reply that is already gone isn't an error; the answer is the current list.
    replies.delete({ id: idOf(request) })
    return allCategories()
  })

  // --- smart replies ---------------------------------------------------------------------------------------------------

  on(app, listSmartReplies, async () => ({ list: smartReplies.find() }))

  on(app, addSmartReply, async request => {
    const reply = readSmartReply(request)
    // A match needs all four texts to be equal, translations included. The existing item then
    // comes back with its old id.
    return { item: smartReplies.first(reply) ?? smartReplies.insert(reply) }
  })

  on(app, changeSmartReply, async request => {
    // All four texts are replaced together, so a side sent empty is translated again or ends up
    // empty; the former text isn't kept.
    const item = smartReplies.update(idOf(request), each => Object.assign(each, readSmartReply(request)))
    if (!item) throw notFound()
    return { item }
  })

  on(app, deleteSmartReply, async request => {
    smartReplies.delete({ id: idOf(request) })
    return { ok: true }
  })
}

export default routes
