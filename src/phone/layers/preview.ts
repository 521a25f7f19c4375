/** Pictures in full size. */
import { clamp } from '@/base/numbers'
import { saveImageToAlbum } from '../capture/images'
import { phoneText } from '../texts'
import { showActionSheet, showToast } from './feedback'
import { loadPicturePreview } from './on-demand'
import { openLayer } from './open-layers'

/** Shows pictures over the whole screen, beginning with the one at `index`. Resolves when they are closed. */
export async function previewImages(pictures: readonly string[], index = 0): Promise<void> {
  if (pictures.length === 0) return
  const { default: PicturePreview } = await loadPicturePreview()
  await openLayer(PicturePreview, { pictures, index: clamp(index, 0, pictures.length - 1), onHold: offerToSaveImage })
}

let offering = false

/** What a long press on a picture brings up: a sheet that saves it to the album. */
async function offerToSaveImage(picture: string): Promise<void> {
  if (offering) return
  offering = true
  try {
    await showActionSheet([phoneText('saveImage')])
  } catch {
    return
  } finally {
    offering = false
  }
  await saveImageToAlbum(picture).then(
    isSaved => isSaved && showToast(phoneText('imageSaved'), { icon: 'success' }),
    () => showToast(phoneText('imageNotSaved')),
  )
}
