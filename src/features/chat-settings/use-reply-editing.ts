import { ref, type Ref } from 'vue'
import { t, type MessageKey } from '@/locale/lookup'
import type { QuickReplyBundle, QuickReplyItem } from '@/model/chat/cs-config'
import { askForText, showToast } from '@/phone/layers/feedback'
import type { Language } from '@/ui/editing/bilingual-text'
import { TEXT_FIELD, withoutReply, withReply, withReplyText } from './reply-bundle'

export function replyPlaceholder(language: Language): string {
  return t(language === 'en' ? 'merchantCs.quickReplyEnPh' : 'merchantCs.quickReplyZhPh')
}

/** Shows, adds and edits single replies in the language that an editor has chosen. */
export function useReplyEditing(bundle: Ref<QuickReplyBundle>) {
  const editLang = ref<Language>('zh')

  function replyDisplayText({ content, contentEn }: QuickReplyItem): string {
    if (editLang.value === 'en') return contentEn || content
    return content || t('merchantCs.quickReplyMissingZh')
  }

  /** "" when it was cancelled or left empty. */
  async function ask(title: MessageKey, value = ''): Promise<string> {
    const placeholder = replyPlaceholder(editLang.value)
    const typed = await askForText({ title: t(title), value, placeholder })
    if (typed?.trim() === '') showToast(t('merchantCs.quickReplyContentRequired'))
    return typed?.trim() ?? ''
  }

  async function promptAddReply(categoryId?: string): Promise<void> {
    const text = await ask('merchantCs.quickReplyAddCustom')
    if (text) bundle.value = withReply(bundle.value, editLang.value, text, categoryId)
  }

  async function editReply(reply: QuickReplyItem): Promise<void> {
    const text = await ask('merchantCs.quickReplyEdit', reply[TEXT_FIELD[editLang.value]])
    if (text) bundle.value = withReplyText(bundle.value, reply.id, editLang.value, text)
  }

  function deleteReply({ id }: QuickReplyItem): void {
    bundle.value = withoutReply(bundle.value, id)
  }

  return { editLang, replyDisplayText, promptAddReply, editReply, deleteReply }
}
