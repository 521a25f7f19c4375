import { t, type MessageKey } from '@/locale/lookup'
import { clearMediaDiskCache, getMediaDiskCacheStats } from '@/media/cache/disk-cache'
import { showDialog, showToast } from '@/phone/layers/feedback'

/** Pictures, voices and videos that this phone has kept come from the server again when they are next seen. */
export async function askToClearMediaCache(title: MessageKey): Promise<void> {
  const { count } = getMediaDiskCacheStats()
  const files = count > 0 ? t(count === 1 ? 'settings.oneCachedFile' : 'settings.cachedFiles', { count }) : ''
  const confirmed = await showDialog({
    title: t(title),
    text: t('settings.clearImageCacheConfirm') + files,
    confirmText: t('common.confirm'),
    cancelText: t('common.cancel'),
  })
  if (!confirmed) return
  clearMediaDiskCache()
  showToast(t('settings.clearImageCacheDone'), { icon: 'success' })
}
