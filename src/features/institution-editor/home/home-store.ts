import { computed, ref } from 'vue'
import { t } from '@/locale/lookup'
import { normalizeContentRating } from '@/model/institution/home/card-readers'
import type { InstitutionRecord } from '@/model/institution/institution'
import { parseFoundingYear } from '@/model/institution/operating-years'
import { resolveCanonicalRegion } from '@/model/institution/options'
import type { EditorCore } from '../core/editor-core'
import type { EditorStore, StoredVersions } from '../core/editor-store'
import { createAppOptions } from './app-options'
import { createCover } from './cover'
import { createHomeTags } from './home-tags'

export type HomeStore = ReturnType<typeof createHomeStore>

/** What the home card shows of the school, apart from its names and prices. */
export function createHomeStore(core: EditorCore) {
  const { editable } = core
  const appOptions = createAppOptions(core)
  const cover = createCover(core)
  const tags = createHomeTags(core, appOptions)

  const operatingYears = ref('')
  const address = ref('')
  const rating = ref(0)
  const homeRecommended = ref(false)
  // Kept as stored, since a library that isn't complete yet could take it for another region.
  const storedRegion = ref('')
  const region = computed({
    get: () => resolveCanonicalRegion(storedRegion.value, appOptions.regionOptions.value),
    set: name => (storedRegion.value = name),
  })

  const store = {
    load(content: InstitutionRecord, versions: StoredVersions) {
      cover.load(content)
      tags.load(content, versions)
      storedRegion.value = content.region ?? ''
      operatingYears.value = content.operatingYears ?? ''
      address.value = content.address ?? ''
      rating.value = normalizeContentRating(content.rating)
      homeRecommended.value = content.homeRecommended === true
    },
    content: () => ({
      ...cover.content(),
      homeSloganTags: tags.saved.value,
      region: region.value,
      operatingYears: operatingYears.value,
      address: address.value,
      rating: rating.value,
      homeRecommended: homeRecommended.value,
    }),
    lacking: () => (region.value ? '' : t('instEdit.noRegion')),
    isEmpty: {
      name: () => parseFoundingYear(operatingYears.value) === null || !region.value,
      cover: () => cover.homeImages.value.length === 0,
      address: () => !address.value.trim(),
      tags: () => tags.chosen.value.length === 0,
    },
    offers: { tags: () => tags.chosen.value.length > 0 },
    onShow(isFirst: boolean) {
      if (isFirst) void appOptions.load()
    },
  } satisfies EditorStore

  return {
    ...store,
    appOptions,
    cover,
    homeSloganTags: editable('edit-anchor-home', tags.chosen),
    region: editable('edit-anchor-home', region),
    operatingYears: editable('edit-anchor-home', operatingYears),
    address: editable('edit-anchor-home', address),
    rating: editable('edit-anchor-home', rating),
    homeRecommended: editable('edit-anchor-home', homeRecommended),
  }
}
