/** Changes of a bundle of quick replies. Each gives a new bundle. */
import {
  makeQuickReplyId,
  normalizeQuickReplyBundle,
  type QuickReplyBundle,
  type QuickReplyCategory,
  type QuickReplyItem,
} from '@/model/chat/cs-config'
import type { Language } from '@/ui/editing/bilingual-text'

export const TEXT_FIELD = { zh: 'content', en: 'contentEn' } as const

export function inSortOrder<T extends { sortOrder: number }>(list: readonly T[]): T[] {
  return [...list].sort((a, b) => a.sortOrder - b.sortOrder)
}

/** The rows of the two languages are paired by their place; a pair of empty rows makes no reply. */
export function newCategory(
  bundle: QuickReplyBundle,
  title: string,
  rows: Record<Language, string[]>,
): QuickReplyCategory {
  const replies = Array.from({ length: Math.max(rows.zh.length, rows.en.length) }, (_, at) => ({
    content: rows.zh[at]?.trim() ?? '',
    contentEn: rows.en[at]?.trim() ?? '',
  }))
    .filter(({ content, contentEn }) => content || contentEn)
    .map((texts, at) => ({ id: makeQuickReplyId('r'), ...texts, sortOrder: at + 1 }))
  return { id: makeQuickReplyId('c'), title, sortOrder: bundle.categories.length + 1, replies }
}

export function withCategory(bundle: QuickReplyBundle, category: QuickReplyCategory): QuickReplyBundle {
  return normalizeQuickReplyBundle({ ...bundle, categories: [...bundle.categories, category] })
}

export function withoutCategory(bundle: QuickReplyBundle, { id, replies }: QuickReplyCategory): QuickReplyBundle {
  const emptied = replies.reduce((rest, reply) => withoutReply(rest, reply.id), bundle)
  return { ...emptied, categories: emptied.categories.filter(category => category.id !== id) }
}

/** Without a category it becomes a custom reply. */
export function withReply(
  bundle: QuickReplyBundle,
  language: Language,
  text: string,
  categoryId?: string,
): QuickReplyBundle {
  const added = (replies: QuickReplyItem[], prefix: string) => [
    ...replies,
    { id: makeQuickReplyId(prefix), [TEXT_FIELD[language]]: text, sortOrder: replies.length + 1 },
  ]
  if (!categoryId) return normalizeQuickReplyBundle({ ...bundle, customReplies: added(bundle.customReplies, 'cr') })
  const categories = bundle.categories.map(category =>
    category.id === categoryId ? { ...category, replies: added(category.replies, 'r') } : category,
  )
  return normalizeQuickReplyBundle({ ...bundle, categories })
}

export function withReplyText(
  bundle: QuickReplyBundle,
  id: string,
  language: Language,
  text: string,
): QuickReplyBundle {
  return changeEveryList(bundle, replies =>
    replies.map(reply => (reply.id === id ? { ...reply, [TEXT_FIELD[language]]: text } : reply)),
  )
}

export function withoutReply(bundle: QuickReplyBundle, id: string): QuickReplyBundle {
  const usage = Object.fromEntries(Object.entries(bundle.usage).filter(([usedId]) => usedId !== id))
  return changeEveryList({ ...bundle, usage }, replies => replies.filter(reply => reply.id !== id))
}

function changeEveryList(
  bundle: QuickReplyBundle,
  change: (replies: QuickReplyItem[]) => QuickReplyItem[],
): QuickReplyBundle {
  return normalizeQuickReplyBundle({
    ...bundle,
    categories: bundle.categories.map(category => ({ ...category, replies: change(category.replies) })),
    customReplies: change(bundle.customReplies),
  })
}
