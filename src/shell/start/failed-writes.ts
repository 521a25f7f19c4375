import { localText } from '@/locale/lookup'
import { showDialog } from '@/phone/layers/feedback'
import { onStorageFailure } from '@/phone/storage/storage'

/** Tells the person, once a run, that this phone can't store what they do. A toast would give way to the action's own. */
export function reportFailedWrites(): void {
  let hasTold = false
  onStorageFailure(() => {
    if (hasTold) return
    hasTold = true
    void showDialog({
      title: localText(['本机存储已满或不可用', 'Storage is full or unavailable']),
      text: localText([
        '最近的更改在关闭应用后可能丢失。请清理手机空间后再试。',
        'Recent changes may be lost when the app closes. Free up some space and try again.',
      ]),
      noCancel: true,
    })
  })
}
