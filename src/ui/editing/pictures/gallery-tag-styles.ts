/** A tag of a gallery has one colour all over its editor. `library` holds the gallery's own tags. */
import type { CSSProperties } from 'vue'
import { galleryTagColor, type CustomGalleryTag } from '@/model/gallery/gallery-tags'

type Library = readonly CustomGalleryTag[]

/** `<button class="chip" :style="detailGalleryTagChipStyle(tag, tag === chosen)">` */
export function detailGalleryTagChipStyle(tag: string, active = false, library?: Library): CSSProperties {
  const color = galleryTagColor(tag, library)?.border
  const border = { borderStyle: 'solid', borderWidth: 'calc(3 * var(--u))' }
  if (!active) return { ...border, borderColor: color ?? '#90a4ae', background: '#ffffff', boxShadow: 'var(--lip)' }
  const fill = color ?? '#0d7377'
  return {
    ...border,
    borderColor: fill,
    background: fill,
    boxShadow: `0 calc(4 * var(--u)) calc(14 * var(--u)) ${color ? `${color}44` : 'rgba(13, 115, 119, 0.35)'}`,
    // White can't be read on the album's light violet.
    color: fill === '#9b8cff' ? 'var(--ink)' : '#ffffff',
  }
}

/** The frame of a tagged picture. */
export function detailGalleryTagBoxStyle(tag: string, library?: Library): CSSProperties {
  const color = galleryTagColor(tag, library)
  return color ? { borderColor: color.border, background: color.bg } : {}
}
