import { computed, ref, shallowRef, watch } from 'vue'
import { clamp } from '@/base/numbers'
import { translateMessage } from '@/locale/lookup'
import { createBlankTeachingMaterial, type TeachingMaterial } from '@/model/faculty/materials'
import { showToast } from '@/phone/layers/feedback'
import {
  deleteTeachingMaterialTemplate,
  fetchAdminTeachingMaterialTemplates,
  saveTeachingMaterialTemplate,
} from '@/records/institutions/template-library'
import { isAdmin } from '@/session/current-role'
import { isAdminPageCacheStale, persistAdminPageCacheFields, restoreAdminPageCacheFields } from '@/ui/staff/page-cache'
import { useKeptEdits } from '@/ui/staff/use-kept-edits'
import { useAction } from '@/ui/use-action'
import { useLoader } from '@/ui/use-loader'
import { syncMaterialCoverDiskCache } from './cover-cache'
import {
  buildEditableMaterial,
  buildPayload,
  readKeptEntries,
  savedTemplateOf,
  withEdited,
  type TemplateEntry,
} from './template-entries'

const PAGE_KEY = 'teaching_material'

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
    materialsList.value.map(
      ({ text }, index) => text.trim() || translateMessage('material.materialFallback', { n: index + 1 }),
    ),
  )
  const { act, busy: saving } = useAction()
  const loader = useLoader(fetchAdminTeachingMaterialTemplates, { onLoaded: showTemplates })

  /** By key: what no save has taken yet stays when the list is loaded anew. */
  const unsaved = new Set<TemplateEntry['_key']>()
  const unsavedEntries = () => materialsList.value.filter(entry => unsaved.has(entry._key))

  const kept = useKeptEdits('teaching_materials', readKeptEntries)
  watch(materialsList, () => kept.keep(unsavedEntries().length ? unsavedEntries() : null))

  function restoreEdits(): void {
    const edited = kept.offered.value ?? []
    for (const { _key } of edited) unsaved.add(_key)
    materialsList.value = withEdited(materialsList.value, edited)
    const first = materialsList.value.findIndex(entry => edited.includes(entry))
    if (first >= 0) select(first)
    kept.discard()
  }

  function showTemplates(templates: readonly unknown[]): void {
    const [open, openIndex] = [active.value, activeMaterialIdx.value]
    const loaded = templates.map(buildEditableMaterial)
    const entries = withEdited(loaded, unsavedEntries())
    const index = entries.findIndex(
      ({ _key, serverId }) => _key === open?._key || (serverId && serverId === open?.serverId),
    )
    materialsList.value = entries
    select(index < 0 && !open?.serverId ? openIndex : index, activeMaterialLevelIdx.value)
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
    if (loader.hasFailed.value && unsaved.size === 0) materialsList.value = []
  }

  function select(index: number, level = 0): void {
    activeMaterialIdx.value = clamp(index, 0, Math.max(0, materialsList.value.length - 1))
    activeMaterialLevelIdx.value = clamp(level, 0, Math.max(0, (active.value?.levels.length ?? 0) - 1))
  }

  const entryOf = (key?: string) => materialsList.value.find(entry => entry._key === key)

  /** By its key, since the list may have changed while a request ran. */
  function put(material: TeachingMaterial): void {
    materialsList.value = materialsList.value.map(each =>
      each._key === material._key ? { ...each, ...material } : each,
    )
  }

  function replace(material: TeachingMaterial): void {
    unsaved.add(material._key)
    put(material)
  }

  function add(text: string, note: string): void {
    const entry = { ...createBlankTeachingMaterial(), text, note, serverId: '' }
    unsaved.add(entry._key)
    materialsList.value = [...materialsList.value, entry]
    select(materialsList.value.length - 1)
  }

  const tellSubmitted = () => showToast(translateMessage('material.submittedReview'), { duration: 2400 })

  function applySaved(sent: TemplateEntry, template: unknown): void {
    const current = entryOf(sent._key)
    if (!current) return
    const saved = buildEditableMaterial(template, 0)
    // What was typed while the request ran stays.
    const entry = current === sent ? { ...saved, _key: sent._key } : { ...current, serverId: saved.serverId }
    put(entry)
    void syncMaterialCoverDiskCache(saved)
  }

  async function saveCurrent(): Promise<void> {
    const entry = active.value
    if (!entry || (entry.serverId && !loader.requireLoaded())) return
    const payload = buildPayload(entry)
    if (!payload.text.trim()) return showToast(translateMessage('material.enterName'))
    if (!payload.images.some(Boolean)) return showToast(translateMessage('material.needLevelCover'))
    await act(
      async () => {
        const answer = await saveTeachingMaterialTemplate(entry.serverId, payload)
        if (entryOf(entry._key) === entry) unsaved.delete(entry._key)
        if (answer.pending) {
          tellSubmitted()
          return loadList()
        }
        const template = savedTemplateOf(answer)
        if (template) applySaved(entry, template)
        else await loadList()
        showToast(translateMessage('material.saved'), { icon: 'success' })
      },
      { failed: translateMessage('mine.saveFailed') },
    )
  }

  async function deleteEntry({ _key, serverId, text }: TemplateEntry): Promise<void> {
    if (!serverId) {
      unsaved.delete(_key)
      materialsList.value = materialsList.value.filter(entry => entry._key !== _key)
      return select(activeMaterialIdx.value)
    }
    const { pending } = await deleteTeachingMaterialTemplate(serverId, text)
    unsaved.delete(_key)
    if (pending) tellSubmitted()
    else showToast(translateMessage('material.deleted'), { icon: 'success' })
    await loadList()
  }

  async function confirmDeleteCurrent(): Promise<void> {
    const entry = active.value
    if (!entry) return
    const name = labels.value[activeMaterialIdx.value]!
    const confirm = {
      title: translateMessage('material.deleteTitle'),
      text: translateMessage(isAdmin() ? 'material.deleteAdminContent' : 'material.deleteMerchantContent', { name }),
      confirmText: translateMessage(isAdmin() ? 'material.deleteBtn' : 'material.submitReviewBtn'),
      isHarmful: true,
    }
    await act(() => deleteEntry(entry), { confirm })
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
    offeredEdits: kept.offered,
    restoreEdits,
    discardEdits: kept.discard,
    saveCurrent,
    confirmDeleteCurrent,
  }
}
