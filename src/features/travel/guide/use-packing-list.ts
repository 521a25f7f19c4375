import { computed, onScopeDispose, reactive, shallowRef, watch } from 'vue'
import { layChangesOver } from '@/base/changes'
import { isRecord } from '@/base/fields'
import { t } from '@/locale/lookup'
import { BUILTIN_PACKING_CATEGORIES, MAX_PACKING_NAME } from '@/model/travel/packing-preset'
import {
  addCustomPackingItem,
  canAddCustomPackingItem,
  deleteCustomPackingItem,
  hideOptionalPackingItem,
  MAX_CUSTOM_ITEMS,
  restoreHiddenPackingItem,
  setPackingItemChecked,
  toPackingState,
  type TravelPackingState,
} from '@/model/travel/packing-state'
import { askForText, showToast, type DialogOptions } from '@/phone/layers/feedback'
import { onNetworkChange } from '@/phone/network/network'
import { ownerStore } from '@/session/owner/owner-store'
import { getCurrentUser, getUserOwnerKey } from '@/session/session-store'
import { useAction } from '@/ui/use-action'
import { useLoader } from '@/ui/use-loader'
import { loadTravelPacking, saveTravelPackingState } from './packing-calls'
import { buildPackingView, countPresetItems, summarizePackingProgress, type PackingViewItem } from './packing-view'

const stateOrNull = (stored: unknown) => (isRecord(stored) ? toPackingState(stored) : null)

/** For packing without network. Null until the server was reached once. */
const lastState = ownerStore('travel_packing_state_v1_', stateOrNull)
/** While changes wait for the network: the state before them. */
const beforeUnsent = ownerStore('travel_packing_unsent_v1_', stateOrNull)

/** The list as the server has it, once it has what was changed without network. */
async function loadAndSendUnsent() {
  const owner = getUserOwnerKey()
  const loaded = await loadTravelPacking()
  const [before, own] = [beforeUnsent.read(owner), lastState.read(owner)]
  if (!loaded.state || !before || !own || owner !== getUserOwnerKey()) return loaded
  const state = layChangesOver(loaded.state, before, own)
  const saved = await saveTravelPackingState(state, loaded.state).catch(() => null)
  if (saved) beforeUnsent.remove(owner)
  else beforeUnsent.write(loaded.state, owner)
  return { ...loaded, state: saved ?? state }
}

/** The family's packing list. While a change is on its way to the server, ticks wait for it and no other change is taken. */
export function usePackingList() {
  /** It stays on the screen when a reload fails. */
  const userState = shallowRef(toPackingState())
  const hasUnsent = shallowRef(false)
  /** Until then nobody knows what is packed. */
  const isKnown = shallowRef(false)

  function readStores(): void {
    const last = lastState.read()
    userState.value = last ?? toPackingState()
    isKnown.value = last !== null
    hasUnsent.value = beforeUnsent.read() !== null
  }
  watch(getUserOwnerKey, readStores, { immediate: true })

  function showState(state: TravelPackingState): void {
    lastState.write(state)
    readStores()
  }

  const loader = useLoader(loadAndSendUnsent, { onLoaded: ({ state }) => state && showState(state) })
  onScopeDispose(onNetworkChange(type => void (type !== 'none' && hasUnsent.value && loader.refresh())))
  const preset = computed(() => loader.data.value?.preset ?? [])
  const view = computed(() => buildPackingView(preset.value, userState.value))
  const progress = computed(() => summarizePackingProgress(view.value.categories))
  const { act, busy } = useAction()
  /** All that is being saved. */
  let queue: Promise<unknown> = Promise.resolve()

  function saveState(
    change: (state: TravelPackingState) => TravelPackingState,
    { confirm }: { confirm?: DialogOptions } = {},
  ) {
    const owner = getUserOwnerKey()
    async function save(): Promise<void> {
      if (!getCurrentUser()) return showToast(t('travel.signInToSave'))
      // A server may take the whole state as it is sent, so it must not replace one that was never read.
      if (!loader.data.value?.state) await loader.refresh()
      if (owner !== getUserOwnerKey()) return
      if (!lastState.read()) return showToast(t('common.loadFailed'))
      const before = beforeUnsent.read() ?? userState.value
      const changed = change(userState.value)
      const saved = loader.data.value?.state ? await saveTravelPackingState(changed, before) : null
      if (owner !== getUserOwnerKey()) return
      if (saved) beforeUnsent.remove()
      else beforeUnsent.write(before)
      showState(saved ?? changed)
      if (saved) void loader.refresh()
    }
    const saving = act(save, { confirm, failed: t('mine.saveFailed') })
    queue = Promise.all([queue, saving])
    return saving
  }

  const ticking = reactive(new Set<string>())

  /** Whoever packs ticks faster than a slow line saves. */
  function toggle({ id, checked }: PackingViewItem): void {
    if (ticking.has(id)) return
    ticking.add(id)
    const owner = getUserOwnerKey()
    const save = () => owner === getUserOwnerKey() && saveState(state => setPackingItemChecked(state, id, !checked))
    queue = queue.then(save).finally(() => ticking.delete(id))
  }

  /** Of an item that could not be saved. The next try begins with it. */
  let unsavedName = ''

  async function addCustom(categoryId: string): Promise<void> {
    // Nothing can be added while another change is being saved, so no name is asked for.
    if (busy.value) return
    if (!canAddCustomPackingItem(userState.value)) return showToast(t('travel.maxCustomItems', { n: MAX_CUSTOM_ITEMS }))
    const name = await askForText({
      title: t('travel.addCustomTitle'),
      placeholder: t('travel.itemNamePlaceholder'),
      value: unsavedName,
      maxLength: MAX_PACKING_NAME,
    })
    if (name === null) return
    const isSaved = await saveState(state => {
      const added = addCustomPackingItem(state, categoryId, name)
      if (!added.ok) throw new Error(added.message)
      return added.state
    })
    unsavedName = isSaved ? '' : name
  }

  return reactive({
    view,
    progress,
    /** For the journey's first stage, which names a total even while the list shows nothing. */
    stageProgress: computed(() => {
      const presetTotal = countPresetItems(preset.value.length > 0 ? preset.value : BUILTIN_PACKING_CATEGORIES)
      return { ...progress.value, total: progress.value.total || presetTotal }
    }),
    /** Changes wait for the network. */
    hasUnsent,
    isKnown,
    isLoading: computed(() => loader.state.value === 'loading'),
    /** The items whose ticks are being saved. */
    ticking,
    canAddCustom: computed(() => canAddCustomPackingItem(userState.value)),
    load: loader.load,
    addCustom,
    toggle,
    restore: ({ id }: PackingViewItem) => saveState(state => restoreHiddenPackingItem(state, id)),
    hide: ({ id, name }: PackingViewItem) =>
      saveState(state => hideOptionalPackingItem(state, id), {
        confirm: { title: t('travel.hideItemTitle'), text: t('travel.hideItemContent', { name }) },
      }),
    deleteCustom: ({ id, name }: PackingViewItem) =>
      saveState(state => deleteCustomPackingItem(state, id), {
        confirm: { title: t('travel.deleteCustomTitle'), text: t('travel.deleteCustomContent', { name }) },
      }),
  })
}

export type PackingList = ReturnType<typeof usePackingList>
