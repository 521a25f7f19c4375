/** The picture that index.html shows before any script runs. */
const LEAVING_MS = 240

export function closeSplashScreen(): void {
  const splash = document.getElementById('splash')
  if (!splash || splash.className) return
  splash.className = 'leaving'
  setTimeout(() => splash.remove(), LEAVING_MS)
  performance.mark('first page')
}
