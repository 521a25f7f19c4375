import { t } from '@/locale/lookup'
import { showDialog } from '@/phone/layers/feedback'

/** A dialog that only tells something. Settles when it has been read. */
export async function showNotice(title: string, text: string): Promise<void> {
  await showDialog({ title, text, confirmText: t('common.confirm'), noCancel: true })
}
