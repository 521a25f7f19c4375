import { t } from '@/locale/lookup'
import { showDialog } from '@/phone/layers/feedback'
import { onStorageFailure } from '@/phone/storage/storage'

/** Tells the person, once a run, that this phone can't store what they do. A toast would give way to the action's own. */
export function reportFailedWrites(): void {
  let hasTold = false
  onStorageFailure(() => {
    if (hasTold) return
    hasTold = true
    void showDialog({
      title: t('common.storageFailed'),
      text: t('common.storageFailedText'),
      noCancel: true,
    })
  })
}
