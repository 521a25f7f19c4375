/** Whether the app is in front. A picker, dialog or permission prompt of the phone never sends it to the back. */
type Listener = () => void

const showListeners = new Set<Listener>()
const hideListeners = new Set<Listener>()
let inFront = true
let prompts = 0
let closing = false

export function isAppInFront(): boolean {
  return inFront
}

export function onAppShow(listener: Listener): () => void {
  showListeners.add(listener)
  return () => showListeners.delete(listener)
}

export function onAppHide(listener: Listener): () => void {
  hideListeners.add(listener)
  return () => hideListeners.delete(listener)
}

/** Runs `prompt` (a file picker, a permission question) without the app counting as hidden meanwhile. */
export async function withPrompt<T>(prompt: () => Promise<T>): Promise<T> {
  prompts++
  try {
    return await prompt()
  } finally {
    // Some browsers report the return of visibility only after the prompt has answered.
    setTimeout(() => {
      prompts--
      follow()
    }, 300)
  }
}

function follow(): void {
  if (prompts > 0 && !closing) return
  const visible = document.visibilityState !== 'hidden'
  if (visible === inFront) return
  inFront = visible
  for (const listener of [...(visible ? showListeners : hideListeners)]) listener()
}

export function watchAppState(): void {
  inFront = document.visibilityState !== 'hidden'
  document.addEventListener('visibilitychange', follow)
  // A page that closes is hidden next, and a prompt that has just ended must not keep that from what saves then.
  addEventListener('pagehide', () => (closing = true))
  addEventListener('pageshow', () => (closing = false))
}
