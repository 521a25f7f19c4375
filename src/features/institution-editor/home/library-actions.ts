/** What an administrator does in the two libraries. The school's choice follows. */
import { computed } from 'vue'
import { t } from '@/locale/lookup'
import { MAX_HOME_TAGS, regionName } from '@/model/institution/options'
import { whileLoading } from '@/phone/layers/feedback'
import type { OptionChange } from '@/model/institution/options'
import { useOptionLibrary } from '@/ui/editing/libraries/use-option-library'
import type { HomeStore } from './home-store'

/** The server may fill in the missing language of a new option. */
const patchOf =
  ({ appOptions }: HomeStore) =>
  (change: OptionChange): Promise<boolean> => {
    const isTranslated = change.action.startsWith('add') && !(change.label && change.labelEn)
    const send = () => appOptions.patch(change)
    return isTranslated ? whileLoading(t('instEdit.translating'), send) : send()
  }

export function useRegionLibrary(home: HomeStore) {
  const { region } = home
  const chosen = computed({
    get: () => (region.value ? [region.value] : []),
    set: ([name = '']) => (region.value = name),
  })
  return useOptionLibrary('Region', {
    options: home.appOptions.regionOptions,
    patch: patchOf(home),
    chosen,
    storedAs: regionName,
    room: 1,
  })
}

export const useHomeTagLibrary = (home: HomeStore) =>
  useOptionLibrary('HomeSloganTag', {
    options: home.appOptions.homeSloganTagOptions,
    patch: patchOf(home),
    chosen: home.homeSloganTags,
    room: MAX_HOME_TAGS,
  })
