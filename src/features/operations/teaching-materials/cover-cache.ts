/** Brings the covers of templates onto the phone, so that a switch between levels shows them at once. */
import { toRecord } from '@/base/fields'
import { parseMediaRefOrKey } from '@/base/media-ref'
import { currentMediaDiskEntry } from '@/media/cache/disk-cache'
import { prefetchMediaRefs } from '@/media/cache/prefetch'
import { storage } from '@/phone/storage/storage'
import type { TemplateEntry } from './template-entries'

const INDEX_KEY = 'teaching_material_cover_paths_v1'

const readIndex = () => toRecord(storage.get(INDEX_KEY))

/** Never rejects: a cover that is missing is loaded when it is shown. */
export async function syncMaterialCoverDiskCache({ serverId, images }: TemplateEntry): Promise<void> {
  const known = readIndex()
  const missing = images.flatMap((cover, level) => {
    const ref = parseMediaRefOrKey(cover)
    if (!ref) return []
    const name = [serverId, level, ref.key].join('|')
    return known[name] && currentMediaDiskEntry(ref) ? [] : { name, ref }
  })
  if (missing.length === 0) return
  const paths = await prefetchMediaRefs(missing.map(({ ref }) => ref)).catch(() => null)
  const found = missing.map(({ name, ref }) => [name, paths?.get(ref.key)]).filter(([, path]) => path)
  if (serverId) storage.set(INDEX_KEY, { ...readIndex(), ...Object.fromEntries(found) })
}
