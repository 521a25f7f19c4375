/** What the person allows the app to use. Where a refusal leads (a hint at the phone's settings) is the caller's. */
import { closeDevice, openCamera, openMicrophone } from '../capture/media-devices'
import type { PhoneFailure } from '../failure'
import { getLocation } from './location'

type Permission = 'microphone' | 'camera' | 'location'
type PermissionAnswer = 'granted' | 'denied' | 'not-asked' | 'unknown'

const REFUSED = /_PERMISSION_DENIED|auth denied/

/** Asks nobody. Not every browser tells. Some ask anew at each visit, whatever was answered before. */
export async function permissionState(permission: Permission): Promise<PermissionAnswer> {
  const name = permission === 'location' ? 'geolocation' : permission
  try {
    const { state } = await navigator.permissions.query({ name: name as PermissionName })
    return state === 'prompt' ? 'not-asked' : state
  } catch {
    return 'unknown'
  }
}

/**
 * Asks unless that was answered before. False only when the person has refused: a missing microphone
 * is reported by whoever then wants to use it.
 */
export async function requestPermission(permission: Permission): Promise<boolean> {
  if ((await permissionState(permission)) === 'granted') return true
  try {
    if (permission === 'location') await getLocation()
    else closeDevice(await (permission === 'camera' ? openCamera() : openMicrophone()))
    return true
  } catch (error) {
    return !REFUSED.test((error as PhoneFailure).errMsg)
  }
}
