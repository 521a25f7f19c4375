/** The bands, the one that is selected with its settings form, and the categories. */
import { computed, ref, shallowRef } from 'vue'
import type { CefrBand } from '@/model/level-test/bands'
import { defaultBankCategories, pickDefaultBankCategories } from '@/model/level-test/categories'
import { sectionParamsForAgeKey } from '@/model/level-test/section-params'
import { showToast } from '@/phone/layers/feedback'
import { copyValue } from '@/phone/storage/copy-value'
import { getBuiltInCefrBank } from '@/records/level-test/paper'
import { createSeenRevision } from '@/ui/forms/kept/seen-revision'
import { useOfferedEdits } from '@/ui/forms/kept/use-offered-edits'
import { useAction, wordsOf } from '@/ui/use-action'
import { useLoader } from '@/ui/use-loader'
import { fetchAdminBands, fetchAdminBankCategories, patchBand } from '../bank-calls'
import { bandFormOf, bandPatchOf, patchKeyOf, type BandForm } from './band-form'

export type Bands = ReturnType<typeof useBands>

export function useBands(onRefreshed: () => void) {
  const bands = shallowRef<readonly CefrBand[]>([])
  const bankCategories = shallowRef(defaultBankCategories())
  const selectedAgeKey = ref('5-below')
  const metaForm = ref<BandForm>()
  const saving = useAction()
  const metaEdits = useOfferedEdits(metaForm)

  const activeBand = computed(
    () =>
      bands.value.find(band => band.ageKey === selectedAgeKey.value) ??
      bands.value.find(band => band.bankKey === selectedAgeKey.value),
  )
  /** Requests about questions go to the bank's key, saves of the settings to the band's. */
  const apiBankKey = computed(() => activeBand.value?.bankKey || selectedAgeKey.value)
  const patchKey = computed(() => (activeBand.value ? patchKeyOf(activeBand.value) : selectedAgeKey.value))

  function syncMetaForm(): void {
    if (!activeBand.value) return
    const stored = bandFormOf(activeBand.value, getBuiltInCefrBank(apiBankKey.value)?.questions ?? [])
    metaEdits.fill(`cefr_band_${patchKey.value}`, stored)
    seen.read(activeBand.value)
  }

  const seen = createSeenRevision(async () => {
    bands.value = await fetchAdminBands()
    return activeBand.value ?? {}
  }, syncMetaForm)

  function selectBand(ageKey: string): void {
    selectedAgeKey.value = ageKey
    syncMetaForm()
  }

  const bandLoader = useLoader(fetchAdminBands, {
    failureToast: error => wordsOf(error) || '加载阶段失败',
    onLoaded(list) {
      if (!list[0]) return
      bands.value = list
      selectBand((list.find(band => band.ageKey === selectedAgeKey.value) ?? list[0]).ageKey)
      onRefreshed()
    },
  })
  const categoryLoader = useLoader(fetchAdminBankCategories, {
    failureToast: error => wordsOf(error) || '加载分类失败',
    onLoaded(list) {
      const defaults = pickDefaultBankCategories(list)
      if (defaults.length) bankCategories.value = defaults
    },
  })

  /** A failure is not told while what the page cache has restored is fresh. */
  async function init({ isFresh }: { isFresh: boolean }): Promise<void> {
    syncMetaForm()
    const isQuiet = isFresh && bands.value.length > 0
    await Promise.all([bandLoader, categoryLoader].map(loader => (isQuiet ? loader.refresh() : loader.load())))
  }

  async function saveBandMeta(): Promise<void> {
    const [form, key] = [copyValue(metaForm.value), patchKey.value]
    if (!form) return
    // A save sends every field, so one from the cache alone would undo what has changed since.
    if (!bandLoader.requireLoaded()) return void bandLoader.refresh()
    await saving.act(
      async () => {
        const saved = await seen.send(revision => patchBand(key, { ...bandPatchOf(form, key), revision }))
        if (saved) bands.value = bands.value.map(band => (band.ageKey === key ? saved : band))
        if (key === patchKey.value) {
          metaEdits.markSaved(form)
          // The youngest answer by pictures, whatever was chosen.
          metaEdits.takeNewer({ ...form, sectionParams: sectionParamsForAgeKey(key, form.sectionParams) })
        }
        // Another band may have been selected meanwhile.
        seen.read(activeBand.value ?? {})
        showToast('已保存', { icon: 'success' })
      },
      { failed: '保存失败' },
    )
  }

  return {
    bands,
    bankCategories,
    activeBand,
    apiBankKey,
    patchKey,
    metaForm,
    metaEdits,
    metaSaving: saving.busy,
    haveBandsFailed: bandLoader.hasFailed,
    loadBands: bandLoader.load,
    cachedFields: { bands, bankCategories, selectedAgeKey },
    init,
    selectBand,
    saveBandMeta,
  }
}
