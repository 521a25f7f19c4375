import { withPrompt } from '../device/app-state'
import { PhoneFailure } from '../failure'

export interface FileQuestion {
  /** As of an `<input>`: types and extensions. */
  accept: string
  multiple?: boolean
  /** Takes a new one with the camera of this side, where the phone has a camera app. */
  capture?: 'user' | 'environment'
}

/** A chooser that has closed may need this long to hand over a large file. */
const HAND_OVER_MS = 1000

/** The browser's own file chooser. Rejects with "cancel" when nothing was chosen. */
export function pickFiles({ accept, multiple = false, capture }: FileQuestion): Promise<File[]> {
  return withPrompt(async () => {
    const input = document.createElement('input')
    Object.assign(input, { type: 'file', accept, multiple, hidden: true })
    if (capture) input.setAttribute('capture', capture)
    document.body.append(input)
    const closed = new AbortController()
    try {
      return await new Promise<File[]>((resolve, reject) => {
        const cancel = () => reject(new PhoneFailure('chooseFile:fail cancel'))
        input.onchange = () => (input.files!.length > 0 ? resolve([...input.files!]) : cancel())
        input.oncancel = cancel
        // A chooser covers the app. A touch that reaches the app tells that an older browser closed it without a word.
        const later = () => setTimeout(cancel, HAND_OVER_MS)
        addEventListener('pointerdown', later, { capture: true, signal: closed.signal })
        input.click()
      })
    } finally {
      closed.abort()
      input.remove()
    }
  })
}
