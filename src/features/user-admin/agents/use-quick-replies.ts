import { computed, ref } from 'vue'
import { toList } from '@/base/fields'
import { moveListEntry } from '@/base/lists'
import type {
  PlatformQuickRepliesAnswer,
  PlatformQuickReply,
  PlatformQuickReplyCategory,
} from '@/model/chat/settings-answers'
import {
  deleteQuickReply,
  deleteQuickReplyCategory,
  listQuickReplies,
  reorderQuickReplies,
  reorderQuickReplyCategories,
} from '@/model/chat/settings-calls'
import { showDialog, showToast } from '@/phone/layers/feedback'
import { send } from '@/session/auth-request'
import type { Language } from '@/ui/editing/bilingual-text'
import { wordsOf } from '@/ui/use-action'
import { useLoader } from '@/ui/use-loader'
import { withStandIns } from './cs-admin-calls'

const idsOf = (list: readonly { id: number }[]) => list.map(({ id }) => id)

const NO_TEXTS = { content: '', contentEn: '' }

/** The quick replies that all agents of the platform share. Every change goes to the server at once. */
export function useQuickReplies() {
  const categories = ref<PlatformQuickReplyCategory[]>([])
  const activeId = ref<number>()
  const editLang = ref<Language>('zh')
  const active = computed(() => categories.value.find(({ id }) => id === activeId.value))

  function showAll(all: Partial<PlatformQuickRepliesAnswer>): void {
    categories.value = toList(all.categories).map(category => ({
      ...category,
      replies: toList(category.replies).map(reply => withStandIns(NO_TEXTS, reply)),
    }))
    if (!active.value) activeId.value = categories.value[0]?.id
  }

  const { refresh: load, isLoading, hasFailed } = useLoader(() => send(listQuickReplies), { onLoaded: showAll })

  /** Not every server answers each change with all of them. */
  async function show(answer: Partial<PlatformQuickRepliesAnswer>): Promise<void> {
    if (answer.categories) showAll(answer)
    else await load()
  }

  function displayText({ content, contentEn }: PlatformQuickReply): string {
    return editLang.value === 'en' ? contentEn || content || '（未填写英文）' : content || '（未填写中文）'
  }

  const showDeletion = (answer: Promise<PlatformQuickRepliesAnswer>) =>
    answer.then(show, error => showToast(wordsOf(error) || '删除失败'))

  async function deleteCategory({ id, title }: PlatformQuickReplyCategory): Promise<void> {
    if (await showDialog({ title: '删除分类', text: `确定删除「${title}」及其全部回复语？` })) {
      await showDeletion(send(deleteQuickReplyCategory, { id }))
    }
  }

  /** The new order shows at once. When it is refused, the server's comes back, or without network the one before. */
  async function saveOrder(answer: Promise<PlatformQuickRepliesAnswer>, undo: () => void): Promise<void> {
    try {
      await show(await answer)
    } catch (error) {
      if (!(await load())) undo()
      showToast(wordsOf(error) || '排序保存失败')
    }
  }

  function moveCategory(from: number, to: number): Promise<void> {
    const before = categories.value
    categories.value = moveListEntry(before, from, to)
    return saveOrder(
      send(reorderQuickReplyCategories, { orderedIds: idsOf(categories.value) }),
      () => (categories.value = before),
    )
  }

  function moveReply(category: PlatformQuickReplyCategory, from: number, to: number): Promise<void> {
    const before = category.replies
    category.replies = moveListEntry(before, from, to)
    return saveOrder(
      send(reorderQuickReplies, { categoryId: category.id, orderedIds: idsOf(category.replies) }),
      () => (category.replies = before),
    )
  }

  return {
    categories,
    activeId,
    active,
    editLang,
    isLoading,
    hasFailed,
    load,
    show,
    displayText,
    deleteReply: ({ id }: PlatformQuickReply) => showDeletion(send(deleteQuickReply, { id })),
    deleteCategory,
    moveCategory,
    moveReply,
  }
}
