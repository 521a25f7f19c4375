import { localText, translateMessage, type MessageKey } from '@/locale/lookup'
import { clearMediaDiskCache, getMediaDiskCacheStats } from '@/media/cache/disk-cache'
import { showDialog, showToast } from '@/phone/layers/feedback'

/** Pictures, voices and videos that this phone has kept come from the server again when they are next seen. */
export async function askToClearMediaCache(title: MessageKey): Promise<void> {
  const { count } = getMediaDiskCacheStats()
  const files = count > 0 ? localText([`\n(${count} 个文件)`, `\n(${count} ${count === 1 ? 'file' : 'files'})`]) : ''
  const confirmed = await showDialog({
    title: translateMessage(title),
    text: translateMessage('settings.clearImageCacheConfirm') + files,
    confirmText: translateMessage('common.confirm'),
    cancelText: translateMessage('common.cancel'),
  })
  if (!confirmed) return
  clearMediaDiskCache()
  showToast(translateMessage('settings.clearImageCacheDone'), { icon: 'success' })
}
