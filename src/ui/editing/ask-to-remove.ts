import { t, type MessageKey } from '@/locale/lookup'
import { showDialog } from '@/phone/layers/feedback'

/** The one question before something goes that nothing brings back: `await askToRemove('instEdit.thisPicture')`. */
export function askToRemove(what: MessageKey): Promise<boolean> {
  return showDialog({
    title: t('instEdit.deleteWhat', { what: t(what) }),
    text: t('instEdit.noUndo'),
    confirmText: t('instEdit.tagDelete'),
    isHarmful: true,
  })
}
