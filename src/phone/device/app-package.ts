/** What the phone does with the app as a whole. */
import { sleepMs } from '@/base/timers'
import { PhoneFailure } from '../failure'
import { leaveApp } from '../pages'

/** Longer than the browser takes to leave, where it can. */
const LEAVING_MS = 800

/**
 * Hands a downloaded build of this app to the phone's installer, and refuses the package of any other app.
 * A browser has no installer: there it always rejects.
 */
export async function installPackage(path: string): Promise<void> {
  throw new PhoneFailure(`install:fail a browser can't install packages (${path})`)
}

/**
 * Whether a start is all that it takes to run the newest build, as in a browser. Else only a store or the phone's installer
 * can replace this one.
 */
export function updatesByRestart(): boolean {
  return true
}

/** Leaves whatever stands on the screen. */
export async function restartApp(): Promise<void> {
  location.reload()
  await sleepMs(LEAVING_MS)
}

/** Ends the app. Rejects when the browser shows nothing else that it could go back to. */
export async function quitApp(): Promise<void> {
  leaveApp()
  await sleepMs(LEAVING_MS)
  throw new PhoneFailure('quit:fail the browser keeps this page open')
}
