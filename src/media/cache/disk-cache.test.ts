import { beforeEach, describe, expect, it, vi } from 'vitest'
import { storage } from '@/phone/storage/storage'
import { files } from '@/phone/testing/files'
import { requests, setServer } from '@/phone/testing/http'
import {
  adoptLocalMediaFile,
  clearMediaDiskCache,
  getCachedMediaLocalPath,
  getMediaDiskCacheStats,
  getValidMediaDiskCopy,
  keepMediaDiskEntry,
  mediaCacheFilePath,
  pruneMediaDiskCache,
} from './disk-cache'
import { peekSignedMediaUrl, rememberDisplaySource } from './display-memo'
import { deleteUnnamedFiles } from './local-files'
import {
  enqueueMediaDownload,
  enterForegroundMediaMode,
  leaveForegroundMediaMode,
  pauseBackgroundMediaDownloads,
  resumeBackgroundMediaDownloads,
} from './downloads'

vi.mock('@/phone/network/http', () => import('@/phone/testing/http'))
vi.mock('@/phone/storage/files', () => import('@/phone/testing/files'))
vi.mock('@/phone/device/system', () => ({ appOrigin: () => 'http://api.test' }))

const ref = (key: string, updatedAt = 1) => ({ key, updatedAt })
/**
 * The file name comes from version 1 even when fields sets another updatedAt, because fields only
 * overrides the entry. That is why later lookups build the path with ref(key) alone.
 */
const keep = (key: string, fields = {}) => {
  const localPath = mediaCacheFilePath(ref(key))
  files.set(localPath, new Blob(['x']))
  keepMediaDiskEntry({ ...ref(key), localPath, accessedAt: Date.now(), size: 1, ...fields })
}

beforeEach(() => clearMediaDiskCache())

it('goes with a deleted account, like every file that nothing stored names', async () => {
  keep('a.jpg')
  for (const name of ['posted', 'draft']) files.set(`_doc/saved/${name}.jpg`, new Blob(['x']))
  storage.set('review-write-draft:1:2:', { images: ['_doc/saved/draft.jpg'] })
  // Only the draft survives, because a stored review names it. The cached a.jpg goes although the
  // cache has an entry for it.
  await deleteUnnamedFiles()
  expect([...files.keys()]).toEqual(['_doc/saved/draft.jpg'])
})

describe('a kept picture', () => {
  it('lies in a file that any phone can name', () => {
    expect(mediaCacheFilePath(ref('/dir/img:1?.PNG', 7))).toBe('_doc/media-cache/dir_img_1_.PNG_7.png')
    expect(mediaCacheFilePath(ref('dir/img', 0), 'list')).toBe('_doc/media-cache/dir_img_0_list.jpg')
  })

  it('serves its own version and older ones, and a card in place of the small one', async () => {
    keep('a', { updatedAt: 5 })
    const path = mediaCacheFilePath(ref('a'))
    // The full file also answers for the list variant, but not for gallery. Version 9 is newer
    // than the kept 5, so the strict lookup refuses it while getCachedMediaLocalPath still returns
    // the old file.
    expect(await getValidMediaDiskCopy(ref('a', 5), { variant: 'list' })).toBe(path)
    expect(await getValidMediaDiskCopy(ref('a', 5), { variant: 'gallery' })).toBe('')
    expect(await getValidMediaDiskCopy(ref('a', 9))).toBe('')
    expect(getCachedMediaLocalPath(ref('a', 9))).toBe(path)
    files.delete(path)
    expect(await getValidMediaDiskCopy(ref('a', 5))).toBe('')
    expect(getMediaDiskCacheStats().count).toBe(0)
  })

  it('can be looked at again and again without a write', async () => {
    keep('a')
    // Lets a write postponed to a microtask finish, so the spy counts only what the lookup causes.
    await Promise.resolve()
    const write = vi.spyOn(storage, 'set')
    await getValidMediaDiskCopy(ref('a'))
    expect(write).not.toHaveBeenCalled()
    // An access time 24 hours old is stale enough for one lookup to store a fresh one.
    keep('b', { accessedAt: Date.now() - 86_400_000 })
    await Promise.resolve()
    write.mockClear()
    await getValidMediaDiskCopy(ref('b'))
    expect(write).toHaveBeenCalledOnce()
  })

  it('gives way when there are too many or too large ones, the least used first', async () => {
    const now = Date.now()
    // n7 is dated 1000 ms back, so it is the oldest despite its low number, followed by n401 at
    // 401 ms. Pruning 402 entries drops just these two and leaves 400.
    for (let n = 0; n < 402; n++) keep(`n${n}`, { accessedAt: now - (n === 7 ? 1000 : n) })
    expect(pruneMediaDiskCache()).toBe(true)
    expect(['n7', 'n401', 'n400', 'n0'].map(key => getCachedMediaLocalPath(ref(key)) !== '')).toEqual([
      false,
      false,
      true,
      true,
    ])
    keep('large', { size: 200 * 1024 * 1024 })
    pruneMediaDiskCache()
    expect(getMediaDiskCacheStats()).toEqual({ count: 1, totalBytes: 200 * 1024 * 1024 })
    expect(pruneMediaDiskCache()).toBe(false)
  })

  it('can come from this phone: what was just uploaded is never downloaded', async () => {
    files.set('_doc/app_temp/x.jpg', new Blob(['mine']))
    // Host, uploads folder and query are dropped from the address, so the copy is found under the
    // plain key x.jpg.
    const path = await adoptLocalMediaFile('http://api.test/uploads/x.jpg?Signature=1', '_doc/app_temp/x.jpg', 3)
    expect(await files.get(path)?.text()).toBe('mine')
    expect(peekSignedMediaUrl(ref('x.jpg', 3))).toBe(path)
    expect(await adoptLocalMediaFile('y.jpg', '_doc/app_temp/gone.jpg')).toBe('')
  })

  it('is shown from its file only as long as that is there, also to records that name an older version', () => {
    keep('b', { updatedAt: 5 })
    rememberDisplaySource(ref('b', 3), 'list', mediaCacheFilePath(ref('b')))
    clearMediaDiskCache()
    expect(peekSignedMediaUrl(ref('b', 3), { variant: 'list' })).toBe('')
  })
})

describe('downloads', () => {
  const answers = new Map<string, () => void>()
  // A timer runs after pending promise callbacks, so queued downloads have had their chance to
  // start.
  const settle = () => new Promise(resolve => setTimeout(resolve))
  const download = (key: string, priority?: number) =>
    enqueueMediaDownload(ref(key), `http://s/${key}`, 'full', { priority })
  const started = () => requests.map(({ path }) => path.slice(1)).join('')

  beforeEach(() => {
    setServer(async ({ path }) => {
      await new Promise<void>(resolve => answers.set(path.slice(1), resolve))
      return { data: 'picture' }
    })
  })

  it('run four at a time, the urgent ones first, and once for all who wait', async () => {
    // Eight calls make seven requests, since the second a joins the first. When a is answered, g
    // with priority 20 overtakes the waiting e and f.
    const all = Promise.all([...'abcdef'].map(key => download(key)).concat(download('g', 20), download('a')))
    await settle()
    expect(started()).toBe('abcd')
    for (const key of 'abcdgef') {
      answers.get(key)!()
      await settle()
    }
    expect(started()).toBe('abcdgef')
    expect(await all).toContain(getCachedMediaLocalPath(ref('g')))
  })

  it('of the lists wait while the app is busy or a screen is open that comes first', async () => {
    pauseBackgroundMediaDownloads()
    const all = Promise.all([download('h'), download('i', 20)])
    await settle()
    expect(started()).toBe('i')
    resumeBackgroundMediaDownloads()
    enterForegroundMediaMode()
    const background = enqueueMediaDownload(ref('j'), 'http://s/j', 'list', { priority: 0 })
    await settle()
    expect(started()).toBe('ih')
    leaveForegroundMediaMode()
    await settle()
    // The map holds a resolver only for requests that have started, so j must be released and
    // settled first or the last await would hang.
    for (const answer of answers.values()) answer()
    await Promise.all([all, background])
    expect(started()).toBe('ihj')
  })
})
