import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { mediaRefKey } from '@/base/media-ref'
import { sleepMs } from '@/base/timers'
import { pickCompressedImages } from '@/media/upload/pick'
import { normalizeGalleryVideo } from '@/model/gallery/gallery-video'
import type { InstitutionRecord } from '@/model/institution/institution'
import { readInstitution } from '@/model/institution/read-institution'
import { showToast } from '@/phone/layers/feedback'
import { authApiRequest } from '@/session/auth-request'
import { createEditorCore } from '../core/editor-core'
import { createGalleryStore } from './gallery-store'

vi.mock('@/session/session-store', () => ({ getCurrentRole: () => 'admin' }))
vi.mock('@/session/auth-request', () => import('@/session/testing/auth-request'))
vi.mock('@/media/upload/pick', () => ({ pickCompressedImages: vi.fn() }))
vi.mock('@/phone/layers/feedback', () => ({ showToast: vi.fn() }))

beforeEach(() => void vi.useFakeTimers())
afterEach(() => {
  vi.clearAllTimers()
  vi.useRealTimers()
  vi.clearAllMocks()
})

const picture = (key: string) => ({ key, updatedAt: 0 })
const keysOf = (list: readonly unknown[] = []) => list.filter(Boolean).map(mediaRefKey)
const picks = (...names: string[]) =>
  vi.mocked(pickCompressedImages).mockResolvedValue(names.map(name => `_doc/${name}`))

function open(content: InstitutionRecord) {
  const core = createEditorCore({ id: 1, isAdminMode: true })
  async function uploadImage(path: string) {
    await sleepMs(100)
    if (path.includes('bad')) throw new Error('请选择图片')
    return picture(path.replace('_doc/', ''))
  }
  const gallery = createGalleryStore({ ...core, uploadImage })
  gallery.load(readInstitution(content))
  return { ...gallery, slot: (index: number) => gallery.photos.slots.value[index]! }
}

test('a batch saves no file of the phone, loses only what fails, and leaves deleted what was deleted on its way', async () => {
  const { uploads, photos, content, slot } = open({ images: [picture('old')] })
  picks('bad', 'a', 'b')
  const adding = uploads.pickDetailGalleryBatch('相册')
  await vi.advanceTimersByTimeAsync(10)
  photos.remove(slot(2))
  expect(JSON.stringify(content())).not.toContain('_doc/')

  await vi.advanceTimersByTimeAsync(100)
  await adding
  expect(keysOf(content().images)).toEqual(['old', 'b'])
  expect(content().galleryRestoreBackups?.filter(Boolean)).toMatchObject([{ url: picture('a') }])
  expect(showToast).toHaveBeenCalledWith('请选择图片')
})

test('a replaced photo comes back with its tag and framing, also after a save', async () => {
  const stored = { images: [picture('a')], galleryLabels: ['门头'], galleryImageFocus: [{ x: 10, y: 20, scale: 2 }] }
  const first = open(stored)
  first.photos.remove(first.slot(0))
  picks('new')
  void first.uploads.replaceDetailGalleryPendingImage(first.slot(0))
  await vi.advanceTimersByTimeAsync(200)
  expect(keysOf(first.content().images)).toEqual(['new'])

  const { photos, slot, content } = open(first.content())
  photos.restore(slot(0))
  expect(content()).toEqual(open(stored).content())
})

test('where the 48 places run out, a backup gives way and never a photo', async () => {
  const images = Array.from({ length: 48 }, (_, index) => picture(`p${index}`))
  const { photos, uploads, content, slot } = open({ images })
  expect(photos.roomFor('门头')).toBe(0)
  photos.remove(slot(0))
  picks('a', 'b')
  void uploads.pickDetailGalleryBatch('门头')
  await vi.advanceTimersByTimeAsync(200)
  expect(keysOf(content().images)).toEqual([...keysOf(images.slice(1)), 'a'])
})

test('once a new photo has taken the place of a deleted one, that is neither restored nor replaced', async () => {
  const images = Array.from({ length: 8 }, (_, index) => picture(`p${index}`))
  const { photos, uploads, content, slot } = open({ images, galleryLabels: images.map(() => '相册') })
  const deleted = slot(1)
  photos.remove(deleted)
  picks('new')
  void uploads.pickDetailGalleryBatch('相册')
  await vi.advanceTimersByTimeAsync(200)
  uploads.restoreDeleted(deleted)
  void uploads.replaceDetailGalleryPendingImage(deleted)
  await vi.advanceTimersByTimeAsync(200)
  expect(keysOf(content().images)).toEqual(['p0', 'p2', 'p3', 'p4', 'p5', 'p6', 'p7', 'new'])

  photos.remove(photos.slots.value.find(({ url }) => mediaRefKey(url) === 'new')!)
  uploads.restoreDeleted(deleted)
  expect(keysOf(content().images)).toEqual(keysOf(images))
})

test('tags are taken as they are typed or not at all, and photos follow their tag', () => {
  const { tags, photos, slot } = open({ images: [picture('a'), picture('b')], galleryLabels: ['国际校区', '旧馆'] })
  const save = (label: string, index?: number) => tags.saveTag({ label, labelEn: '', colorKey: '' }, index)
  const names = ['国际校区一号楼', '国际校区', '国际 校区', '教室', '机构', '！', '甲', '乙', '丙', '丁']
  expect(names.filter(name => save(name))).toEqual(['国际校区', '甲', '乙', '丙'])

  photos.remove(slot(0))
  save('球场', 0)
  expect(photos.entriesOf('球场')).toHaveLength(1)
  tags.reorderDetailGalleryTags(4, 0)
  expect([slot(0).tag, ...tags.customTabs.value]).toEqual(['球场', '旧馆', '球场', '甲', '乙', '丙'])
  tags.removeTag(0)
  expect(slot(0).tag).toBe('')
})

const video = (status: string) => normalizeGalleryVideo({ status, fileBase: 'clip' })

function answerStatus(status: string, afterMs: number): void {
  vi.mocked(authApiRequest).mockImplementation(async () => {
    await sleepMs(afterMs)
    return { galleryIntroVideo: video(status) }
  })
}

test('a video that is deleted while it is processed stays deleted, and comes back ready', async () => {
  const gallery = open({ galleryIntroVideo: video('processing') })
  expect(gallery.refusePublish()).toContain('转码')
  gallery.video.remove()
  answerStatus('ready', 12_000)
  await vi.advanceTimersByTimeAsync(60_000)
  expect(authApiRequest).toHaveBeenCalledOnce()
  expect([gallery.content().galleryIntroVideo, gallery.content().galleryTagVideos]).toEqual([null, {}])

  const reopened = open(gallery.content())
  reopened.video.restore()
  expect(reopened.content()).toMatchObject({ galleryIntroVideo: video('ready'), galleryIntroVideoRestoreBackup: null })
})

test('the status is asked for 72 times at most, and an answer after the page was left is dropped', async () => {
  open({ galleryIntroVideo: video('processing') })
  answerStatus('processing', 10)
  await vi.advanceTimersByTimeAsync(600_000)
  expect(authApiRequest).toHaveBeenCalledTimes(72)

  const left = open({ galleryIntroVideo: video('processing') })
  answerStatus('ready', 1000)
  await vi.advanceTimersByTimeAsync(5500)
  left.dispose()
  await vi.advanceTimersByTimeAsync(1000)
  expect(showToast).not.toHaveBeenCalled()
})
