import { localText, t } from '@/locale/lookup'
import { showDialog } from '@/phone/layers/feedback'

/** The one question before something goes that nothing brings back: `await askToRemove(['这张图片', 'this picture'])`. */
export function askToRemove(what: readonly [zh: string, en: string]): Promise<boolean> {
  return showDialog({
    title: t('instEdit.deleteWhat', { what: localText(what) }),
    text: t('instEdit.thisCantBeUndone'),
    confirmText: t('instEdit.tagDelete'),
    isHarmful: true,
  })
}
