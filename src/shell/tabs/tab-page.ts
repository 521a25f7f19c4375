/** What the five tab pages have in common. */
import { onBackPress, onPageHide, onPageShow } from '@/phone/pages'
import { handleBackPressExit } from './back-press'
import { beginTabSwitchWindow } from './tab-switch'

/**
 * Call it first in `setup`: a page's own `onBackPress` then comes before the way out of the app. What a page loads when
 * it shows is dropped when the page was left meanwhile:
 *
 *     onPageShow(async () => {
 *       const generation = captureTabShowGeneration()
 *       const answer = await fetchThreads()
 *       if (isTabShowGenerationCurrent(generation)) threads.value = answer.threads
 *     })
 */
export function useTabPage() {
  let generation = 0
  onPageShow(() => generation++)
  onPageHide(() => {
    generation++
    beginTabSwitchWindow()
  })
  onBackPress(handleBackPressExit)
  return {
    captureTabShowGeneration: () => generation,
    isTabShowGenerationCurrent: (captured: number) => captured === generation,
  }
}
