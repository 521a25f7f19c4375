import { expect, test } from 'vitest'
import { mediaRefKey } from '@/base/media-ref'
import { layContentChangesOver } from './newer-version'

const picture = (key: string) => ({ key, updatedAt: 0 })
const galleryOf = (photos: Readonly<Record<string, string>>) => ({
  images: Object.keys(photos).map(picture),
  galleryLabels: Object.values(photos),
})

test('a photo keeps its tag when others delete and add photos', () => {
  const before = galleryOf({ a: '相册', b: '相册', c: '门头' })
  const newer = galleryOf({ a: '相册', b: '相册', c: '教室', d: '前台' })
  const { images, galleryLabels } = layContentChangesOver(newer, before, galleryOf({ e: '教室', a: '相册', c: '门头' }))
  const merged = images!.flatMap((image, index) => (image ? [[mediaRefKey(image), galleryLabels![index]]] : []))
  expect(Object.fromEntries(merged)).toEqual({ e: '教室', a: '相册', c: '教室', d: '前台' })
})

test('a new cover isn’t framed like the old one', () => {
  const before = { homeImages: [picture('a')], homeCoverFocus: { x: 50, y: 50, scale: 1 } }
  const framed = { ...before, homeCoverFocus: { x: 10, y: 10, scale: 1 } }
  const replaced = { ...before, homeImages: [picture('b')] }
  for (const [newer, own] of [
    [framed, replaced],
    [replaced, framed],
  ] as const) {
    const { homeImages, homeCoverFocus } = layContentChangesOver(newer, before, own)
    expect([homeImages, homeCoverFocus]).toEqual([[picture('b')], before.homeCoverFocus])
  }
})
