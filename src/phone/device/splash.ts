/** The picture that index.html shows before any script runs. */
import { sleepMs } from '@/base/timers'

/** Since the app was opened. A picture that leaves sooner is a flash. */
const MIN_MS = 400
const FADE_MS = 240

/** Call it when there is something else to see. Resolves once the picture begins to leave. */
export async function closeSplashScreen(): Promise<void> {
  const rest = MIN_MS - performance.now()
  // Without a timer, it leaves with the page's first frame rather than after it.
  if (rest > 0) await sleepMs(rest)
  leave()
}

function leave(): void {
  const splash = document.getElementById('splash')
  if (!splash || splash.className) return
  performance.mark('first page')
  splash.className = 'leaving'
  setTimeout(() => splash.remove(), FADE_MS)
}
