import { computed, ref, shallowRef, watch } from 'vue'
import { isOutdated } from '@/api/api-error'
import { clamp } from '@/base/numbers'
import { t } from '@/locale/lookup'
import { createBlankTeachingMaterial, type TeachingMaterial } from '@/model/faculty/materials'
import type { TemplatePayload } from '@/model/faculty/template-answers'
import { showToast } from '@/phone/layers/feedback'
import {
  deleteTeachingMaterialTemplate,
  fetchAdminTeachingMaterialTemplates,
  saveTeachingMaterialTemplate,
} from '@/records/institutions/template-library'
import { isAdmin } from '@/session/current-role'
import { isAdminPageCacheStale, persistAdminPageCacheFields, restoreAdminPageCacheFields } from '@/ui/staff/page-cache'
import { createEditsOffer } from '@/ui/forms/kept/edits-offer'
import { useAction } from '@/ui/use-action'
import { useLoader } from '@/ui/use-loader'
import { syncMaterialCoverDiskCache } from './cover-cache'
import {
  buildEditableMaterial,
  buildPayload,
  isEdited,
  readKeptEntries,
  savedTemplateOf,
  withEdited,
  withEditsOf,
  type TemplateEntry,
} from './template-entries'

const PAGE_KEY = 'teaching_materials'

export type TemplateList = ReturnType<typeof useTemplateList>

/** The library as it is being edited. Each template is saved by itself. */
export function useTemplateList() {
  const materialsList = shallowRef<TemplateEntry[]>([])
  const activeMaterialIdx = ref(0)
  const activeMaterialLevelIdx = ref(0)
  const lastRefreshAt = ref(0)
  const cachedFields = { materialsList, activeMaterialIdx, activeMaterialLevelIdx, lastRefreshAt }
  restoreAdminPageCacheFields(cachedFields, PAGE_KEY)

  const active = computed<TemplateEntry | undefined>(() => materialsList.value[activeMaterialIdx.value])
  const labels = computed(() =>
    materialsList.value.map(({ text }, index) => text.trim() || t('material.materialFallback', { n: index + 1 })),
  )
  const { act, busy: saving } = useAction()
  const loader = useLoader(fetchAdminTeachingMaterialTemplates, { onLoaded: showTemplates })

  const editedEntries = () => materialsList.value.filter(isEdited)
  const kept = createEditsOffer('teaching_materials', readKeptEntries)
  watch(materialsList, () => kept.keep(editedEntries().length ? editedEntries() : null))

  function restore(): void {
    materialsList.value = withEdited(materialsList.value, kept.offered.value ?? [])
    const first = materialsList.value.findIndex(isEdited)
    if (first >= 0) select(first)
    kept.discard()
  }

  function showTemplates(templates: readonly unknown[]): void {
    const [openKey, openIndex] = [active.value?._key, activeMaterialIdx.value]
    const loaded = templates.map(buildEditableMaterial)
    materialsList.value = withEdited(loaded, materialsList.value)
    const index = materialsList.value.findIndex(({ _key }) => _key === openKey)
    select(index < 0 ? openIndex : index, activeMaterialLevelIdx.value)
    lastRefreshAt.value = Date.now()
    // Another account may read the cache, so unsaved words stay out of it.
    persistAdminPageCacheFields({ ...cachedFields, materialsList: ref(loaded) }, PAGE_KEY)
    void prefetchCovers()
  }

  /** The open template first. */
  async function prefetchCovers(): Promise<void> {
    const isCurrent = loader.untilNextLoad()
    for (const entry of new Set([active.value, ...materialsList.value])) {
      if (entry && isCurrent()) await syncMaterialCoverDiskCache(entry)
    }
  }

  async function loadList({ silent = false } = {}): Promise<void> {
    if (silent) return void (await loader.refresh())
    await loader.load()
    if (loader.hasFailed.value && !editedEntries().length) materialsList.value = []
  }

  function select(index: number, level = 0): void {
    activeMaterialIdx.value = clamp(index, 0, Math.max(0, materialsList.value.length - 1))
    activeMaterialLevelIdx.value = clamp(level, 0, Math.max(0, (active.value?.levels.length ?? 0) - 1))
  }

  const entryOf = (key?: string) => materialsList.value.find(entry => entry._key === key)

  /** By its key, since the list may have changed while a request ran. */
  function replace(material: TeachingMaterial & Partial<TemplateEntry>): void {
    materialsList.value = materialsList.value.map(each =>
      each._key === material._key ? { ...each, ...material } : each,
    )
  }

  function add(text: string, note: string): void {
    const entry = { ...createBlankTeachingMaterial(), text, note, serverId: '' }
    materialsList.value = [...materialsList.value, entry]
    select(materialsList.value.length - 1)
  }

  const tellSubmitted = () => showToast(t('material.submittedReview'), { duration: 2400 })

  async function send(entry: TemplateEntry, payload: TemplatePayload): Promise<void> {
    const { _key, serverId, revision } = entry
    const answer = await saveTeachingMaterialTemplate(serverId, { ...payload, revision })
    // What was typed while the request ran stays.
    const present = entryOf(_key)
    const current = present && { ...present, before: payload }
    // A pending one may bring the submission instead.
    const template = answer.pending ? null : savedTemplateOf(answer)
    const saved = template ? buildEditableMaterial(template, 0) : null
    if (current) replace(saved ? withEditsOf(current, saved) : current)
    if (saved) void syncMaterialCoverDiskCache(saved)
    else await loadList()
    if (answer.pending) tellSubmitted()
    else showToast(t('material.saved'), { icon: 'success' })
  }

  async function saveCurrent(): Promise<void> {
    const entry = active.value
    if (!entry || (entry.serverId && !loader.requireLoaded())) return
    const payload = buildPayload(entry)
    if (!payload.text.trim()) return showToast(t('material.enterName'))
    if (!payload.images.some(Boolean)) return showToast(t('material.needLevelCover'))
    await act(() => send(entry, payload).catch(refreshWhenOutdated), { failed: t('mine.saveFailed') })
  }

  /** What others have saved since comes in beside the edits. */
  async function refreshWhenOutdated(error: unknown): Promise<never> {
    if (isOutdated(error)) await loader.refresh()
    throw error
  }

  /** The next load then brings the server's version in its place. */
  const dropEdits = (entry: TemplateEntry) => replace({ ...entry, before: buildPayload(entry) })

  async function deleteEntry(entry: TemplateEntry): Promise<void> {
    const { _key, serverId, text, revision } = entry
    const { pending } = serverId ? await deleteTeachingMaterialTemplate(serverId, text, revision) : {}
    if (pending) {
      dropEdits(entry)
      tellSubmitted()
      return loadList()
    }
    materialsList.value = materialsList.value.filter(each => each._key !== _key)
    select(activeMaterialIdx.value)
    if (!serverId) return
    showToast(t('material.deleted'), { icon: 'success' })
    await loadList()
  }

  async function confirmDeleteCurrent(): Promise<void> {
    const entry = active.value
    if (!entry) return
    const name = labels.value[activeMaterialIdx.value]!
    // What was never published is the person's own.
    const isAtOnce = isAdmin() || !entry.serverId || entry.review?.action === 'create'
    const confirm = {
      title: t('material.deleteTitle'),
      text: t(isAtOnce ? 'material.deleteAdminContent' : 'material.deleteMerchantContent', { name }),
      confirmText: t(isAtOnce ? 'material.deleteBtn' : 'material.submitReviewBtn'),
      isHarmful: true,
    }
    await act(() => deleteEntry(entry).catch(refreshWhenOutdated), { confirm })
  }

  /** The published template comes back. */
  async function discardRejected(entry: TemplateEntry): Promise<void> {
    const discard = async () => {
      await deleteTeachingMaterialTemplate(`review-${entry.review?.id}`, '')
      dropEdits(entry)
      await loadList()
    }
    await act(discard, {
      confirm: {
        title: t('material.discardRejected'),
        text: t('material.discardRejectedText'),
        confirmText: t('material.discardBtn'),
        isHarmful: true,
      },
    })
  }

  void loadList({ silent: materialsList.value.length > 0 && !isAdminPageCacheStale(lastRefreshAt.value) })
  void prefetchCovers()

  return {
    active,
    labels,
    activeMaterialIdx,
    activeMaterialLevelIdx,
    isLoading: loader.isLoading,
    hasFailed: loader.hasFailed,
    saving,
    loadList,
    select,
    entryOf,
    replace,
    add,
    edits: { offered: kept.offered, restore, discard: kept.discard },
    discardRejected,
    saveCurrent,
    confirmDeleteCurrent,
  }
}
