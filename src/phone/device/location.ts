import { withTimeout } from '@/base/timers'
import { PhoneFailure } from '../failure'
import { withPrompt } from './app-state'
import { cityAt } from './places'

interface PhoneLocation {
  latitude: number
  longitude: number
  /** Metres. */
  accuracy: number
  /** The place at that point, in the app's language; missing away from the cities that the phone knows. */
  address?: { city: string }
}

/** The person may leave the browser's question open for good, so there is an end to the whole. */
const QUESTION_MS = 30_000
const POSITION_MS = 10_000
/** By the codes of GeolocationPositionError. */
const REASONS: Readonly<Record<number, string>> = { 1: 'auth denied', 3: 'timeout' }

/**
 * Where the phone is, after asking the person if needed. Rejects with "auth denied" in the text when that was refused,
 * and for "gcj02", the coordinates of Chinese maps, which browsers don't give.
 */
export async function getLocation(type: 'wgs84' | 'gcj02' = 'wgs84'): Promise<PhoneLocation> {
  if (type !== 'wgs84') throw failure(`${type} is not supported`)
  const answer = () => withTimeout(askBrowser(), QUESTION_MS, () => failure('timeout'))
  const { latitude, longitude, accuracy } = await withPrompt(answer)
  const city = cityAt(latitude, longitude)
  return { latitude, longitude, accuracy, address: city ? { city } : undefined }
}

function askBrowser(): Promise<GeolocationCoordinates> {
  const options = { enableHighAccuracy: true, timeout: POSITION_MS, maximumAge: 60_000 }
  return new Promise((resolve, reject) =>
    navigator.geolocation.getCurrentPosition(
      position => resolve(position.coords),
      error => reject(failure(REASONS[error.code] ?? error.message)),
      options,
    ),
  )
}

function failure(reason: string): PhoneFailure {
  return new PhoneFailure(`getLocation:fail ${reason}`)
}
