import { t } from '@/locale/lookup'
import { showToast } from '@/phone/layers/feedback'
import { leaveApp } from '@/phone/pages'

const EXIT_WINDOW_MS = 2000

/** When the hint was last shown; one value for all tab pages. */
let hintShownAt = 0

/** The back key on a tab page: the first press tells how to leave, a second one soon after leaves. */
export function handleBackPressExit(): true {
  if (Date.now() - hintShownAt < EXIT_WINDOW_MS) {
    hintShownAt = 0
    leaveApp()
  } else {
    hintShownAt = Date.now()
    showToast(t('app.pressBackAgainToExit'), { duration: EXIT_WINDOW_MS })
  }
  return true
}
