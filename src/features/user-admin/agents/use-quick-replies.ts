import { computed, ref } from 'vue'
import { moveListEntry } from '@/base/lists'
import type { PlatformQuickReply, PlatformQuickReplyCategory } from '@/model/chat/settings-answers'
import { showDialog, showToast } from '@/phone/layers/feedback'
import type { Language } from '@/ui/editing/bilingual-text'
import { wordsOf } from '@/ui/use-action'
import { useLoader } from '@/ui/use-loader'
import {
  deleteCsCategory,
  deleteCsQuickReply,
  fetchCsQuickReplies,
  reorderCsCategories,
  reorderCsQuickReplies,
} from './cs-admin-calls'

const idsOf = (list: readonly { id: number }[]) => list.map(({ id }) => id)

/** The quick replies that all agents of the platform share. Every change goes to the server at once. */
export function useQuickReplies() {
  const categories = ref<PlatformQuickReplyCategory[]>([])
  const activeId = ref<number>()
  const editLang = ref<Language>('zh')
  const active = computed(() => categories.value.find(({ id }) => id === activeId.value))

  function show(list: PlatformQuickReplyCategory[]): void {
    categories.value = list
    if (!active.value) activeId.value = list[0]?.id
  }

  const { refresh: load, isLoading, hasFailed } = useLoader(fetchCsQuickReplies, { onLoaded: show })

  function displayText({ content, contentEn }: PlatformQuickReply): string {
    return editLang.value === 'en' ? contentEn || content || '（未填写英文）' : content || '（未填写中文）'
  }

  const showDeletion = (call: Promise<PlatformQuickReplyCategory[]>) =>
    call.then(show, error => showToast(wordsOf(error) || '删除失败'))

  async function deleteCategory({ id, title }: PlatformQuickReplyCategory): Promise<void> {
    if (await showDialog({ title: '删除分类', text: `确定删除「${title}」及其全部回复语？` })) {
      await showDeletion(deleteCsCategory(id))
    }
  }

  /** The new order shows at once. When it is refused, the server's comes back, or without network the one before. */
  async function saveOrder(call: Promise<PlatformQuickReplyCategory[]>, undo: () => void): Promise<void> {
    try {
      show(await call)
    } catch (error) {
      if (!(await load())) undo()
      showToast(wordsOf(error) || '排序保存失败')
    }
  }

  function moveCategory(from: number, to: number): Promise<void> {
    const before = categories.value
    categories.value = moveListEntry(before, from, to)
    return saveOrder(reorderCsCategories(idsOf(categories.value)), () => (categories.value = before))
  }

  function moveReply(category: PlatformQuickReplyCategory, from: number, to: number): Promise<void> {
    const before = category.replies
    category.replies = moveListEntry(before, from, to)
    return saveOrder(reorderCsQuickReplies(category.id, idsOf(category.replies)), () => (category.replies = before))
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
    deleteReply: ({ id }: PlatformQuickReply) => showDeletion(deleteCsQuickReply(id)),
    deleteCategory,
    moveCategory,
    moveReply,
  }
}
