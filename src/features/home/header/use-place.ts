/** Where the family is, as the home page's header tells it. */
import { computed, ref } from 'vue'
import { toText } from '@/base/fields'
import { t } from '@/locale/lookup'
import { getLocation } from '@/phone/device/location'
import { permissionState } from '@/phone/device/permissions'
import { cityInPhoneLanguage, shortCityName } from '@/phone/device/places'
import { showToast } from '@/phone/layers/feedback'
import { onPageLoad } from '@/phone/pages'
import { storage } from '@/phone/storage/storage'
import { peekShareOpenPending } from '@/shell/share/share-open'

const KEY = 'home_location_label_v1'

export function usePlace() {
  /** The last one that was found, perhaps in an earlier run. The words that invite to look for it name no place. */
  const city = ref(toText(storage.get(KEY)).replace(/^(定位|Location)$/, ''))
  const isLocating = ref(false)

  const placeName = computed(() => {
    if (city.value) return shortCityName(cityInPhoneLanguage(city.value))
    return t(isLocating.value ? 'home.locating' : 'home.defaultLocation')
  })

  async function findCity(): Promise<void> {
    const found = await getLocation().catch(() => null)
    if (!found?.address) return
    city.value = found.address.city
    storage.set(KEY, city.value)
  }

  /** Asks the person for permission when needed. */
  async function locate(): Promise<void> {
    if (isLocating.value) return
    isLocating.value = true
    await findCity()
    isLocating.value = false
    if (!city.value) showToast(t('home.locationFailed'))
  }

  // The first screen comes without a question, and before the place.
  onPageLoad(async () => {
    if (!peekShareOpenPending() && (await permissionState('location')) === 'granted') await findCity()
  })

  return { placeName, locate }
}
