import type { MediaRef } from '@/base/media-ref'

/** Pictures that records name as files of the app, and where the media store has them. */
const FOLDERS = {
  '/static/cefr-vocab/': 'teaching/cefr-vocab/',
  '/static/promo/': 'app/promo/',
  '/static/icons/': 'app/icons/',
  '/static/tab/': 'app/tab/',
}

export function staticPathToMediaRef(path: string): MediaRef | null {
  const file = path.replace(/\?.*/s, '').trim()
  const folder = Object.entries(FOLDERS).find(([start]) => file.startsWith(start))
  return folder ? { key: folder[1] + file.slice(folder[0].length), updatedAt: 0 } : null
}
