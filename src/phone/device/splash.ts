/** The picture that index.html shows before any script runs. */

/** Since the app was opened. A picture that leaves sooner is a flash. */
const MIN_MS = 400
const FADE_MS = 240

/** Call it when there is something else to see. */
export function closeSplashScreen(): void {
  setTimeout(leave, MIN_MS - performance.now())
}

function leave(): void {
  const splash = document.getElementById('splash')
  if (!splash || splash.className) return
  performance.mark('first page')
  splash.className = 'leaving'
  setTimeout(() => splash.remove(), FADE_MS)
}
