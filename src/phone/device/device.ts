/** Small services of the device itself. */
import { PhoneFailure } from '../failure'

/** Rejects when the browser refuses, as it does without a tap shortly before. */
export async function copyToClipboard(text: string): Promise<void> {
  try {
    await navigator.clipboard.writeText(text)
  } catch (error) {
    throw new PhoneFailure(`setClipboardData:fail ${(error as Error).message}`)
  }
}

/** Does nothing where the device can't. */
export function vibrate(strength: 'light' | 'medium' = 'light'): void {
  // Before the first tap browsers refuse, and complain.
  if (navigator.userActivation?.hasBeenActive) navigator.vibrate?.(strength === 'light' ? 15 : 40)
}

/** Opens the dialler with the number; white space in it is dropped. */
export function callPhone(number: string): void {
  location.href = `tel:${number.replace(/\s/g, '')}`
}

/** Opens an address outside the app. Rejects when the browser doesn't let it, as it does without a tap shortly before. */
export async function openOutside(url: string): Promise<void> {
  // It would run here, with all that the app may do. What is no address fails as well.
  if (new URL(url).protocol === 'javascript:') throw new PhoneFailure('openURL:fail address not allowed')
  const opened = window.open(url, '_blank')
  if (!opened) throw new PhoneFailure('openURL:fail blocked')
  opened.opener = null
}

/** Opens the phone's own settings of the app. Browsers keep theirs out of reach, so there it rejects. */
export async function openPhoneSettings(screen: 'app' | 'notifications'): Promise<void> {
  throw new PhoneFailure(`openSettings:fail no way to the ${screen} settings from a browser`)
}

/** The number on the app's icon; 0 takes it off. Shows where the app is installed. */
export function setIconBadge(count: number): void {
  navigator.setAppBadge?.(count).catch(() => {})
}
