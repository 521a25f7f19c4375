import { localText } from '@/locale/lookup'
import { showDialog } from '@/phone/layers/feedback'

/** The one question before something goes that nothing brings back: `await askToRemove(['这张图片', 'this picture'])`. */
export function askToRemove(what: readonly [zh: string, en: string]): Promise<boolean> {
  const [zh, en] = what
  return showDialog({
    title: localText([`删除${zh}？`, `Delete ${en}?`]),
    text: localText(['删除后无法找回。', 'This can’t be undone.']),
    confirmText: localText(['删除', 'Delete']),
    isHarmful: true,
  })
}
