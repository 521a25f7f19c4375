/** The microphone and the camera, opened with the phone's own question where it has not been answered yet. */
import { withPrompt } from '../device/app-state'
import { PhoneFailure } from '../failure'
import { mediaText } from './media-texts'

/** False on pages that were not delivered securely. */
export function canRecord(): boolean {
  return navigator.mediaDevices !== undefined
}

/** Rejects with "MIC_PERMISSION_DENIED" when the person has refused. */
export function openMicrophone(): Promise<MediaStream> {
  return open({ audio: { channelCount: 1 } }, 'MIC_PERMISSION_DENIED', mediaText('noMicrophone'))
}

/** Rejects with "CAMERA_PERMISSION_DENIED" when the person has refused. */
export function openCamera(): Promise<MediaStream> {
  const video = { facingMode: 'environment', width: { ideal: 1280 }, height: { ideal: 720 } }
  return open({ video }, 'CAMERA_PERMISSION_DENIED', mediaText('noCamera'))
}

export function closeDevice(stream: MediaStream): void {
  for (const track of stream.getTracks()) track.stop()
}

async function open(wanted: MediaStreamConstraints, refused: string, missing: string): Promise<MediaStream> {
  // Missing on pages that were not delivered securely.
  if (!navigator.mediaDevices) throw new PhoneFailure(missing)
  try {
    return await withPrompt(() => navigator.mediaDevices.getUserMedia(wanted))
  } catch (error) {
    throw new PhoneFailure((error as DOMException).name === 'NotAllowedError' ? refused : missing)
  }
}
