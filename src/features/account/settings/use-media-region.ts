/*
 * Shows and changes the region that media is read from. The label follows `setting`, which is read
 * at the start and again at each 'media_region_changed' event. Choosing a region only hands it on,
 * and the label changes when that event comes.
 */
import { computed, onScopeDispose, shallowRef } from 'vue'
import { appEventBus } from '@/base/event-bus'
import { t } from '@/locale/lookup'
import {
  changeMediaRegionSetting,
  fetchMediaRegionHint,
  getMediaReadRegion,
  getMediaRegionSetting,
  mediaRegionSettingLabel,
} from '@/media/signing/region'
import { showActionSheet, showToast } from '@/phone/layers/feedback'
import { onPageShow } from '@/phone/pages'

const MODES = ['auto', 'cn', 'intl'] as const

/** The setting of where pictures and videos are read from. */
export function useMediaRegion() {
  const read = () => ({ mode: getMediaRegionSetting(), region: getMediaReadRegion() })
  const setting = shallowRef(read())
  // `on` returns the function that unsubscribes, which runs when the scope ends.
  onScopeDispose(appEventBus.on('media_region_changed', () => (setting.value = read())))
  // A fixed region needs no hint, so only 'auto' asks for one.
  onPageShow(() => setting.value.mode === 'auto' && fetchMediaRegionHint())

  const regionLabel = computed(() => {
    const { mode, region } = setting.value
    if (mode !== 'auto') return mediaRegionSettingLabel(mode, t)
    return t(region === 'intl' ? 'settings.mediaRegionAutoIntl' : 'settings.mediaRegionAutoCn')
  })

  async function chooseRegion(): Promise<void> {
    const items = MODES.map(mode => ({
      text: mediaRegionSettingLabel(mode, t),
      isCurrent: mode === setting.value.mode,
    }))
    // A closed sheet gives -1, and `MODES[-1]` is undefined, so the next line stops there.
    const chosen = MODES[await showActionSheet(items).catch(() => -1)]
    if (!chosen || chosen === setting.value.mode) return
    void changeMediaRegionSetting(chosen)
    showToast(t('settings.mediaRegionSaved'), { duration: 2500 })
  }

  return { regionLabel, chooseRegion }
}
