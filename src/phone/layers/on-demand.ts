/** Layers that bring a library along. They are loaded when they are first opened, or before that in a quiet moment. */
import { whenIdle } from '../device/idle'
import { PhoneFailure } from '../failure'

export const loadWheelSheet = () => import('./WheelSheet.vue').catch(fail)
export const loadPicturePreview = () => import('./PicturePreview.vue').catch(fail)

function fail(): never {
  throw new PhoneFailure('loadLayer:fail not reachable')
}

/** Call it when the first screen stands. */
export function warmUpLayers(): void {
  whenIdle(() => Promise.all([loadWheelSheet(), loadPicturePreview()]).catch(() => {}))
}
