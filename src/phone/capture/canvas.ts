/** From a drawing to a picture file. */
import { PhoneFailure } from '../failure'
import { writeTemporaryFile } from '../storage/files'

interface PictureOptions {
  /** JPEG by default: what is transparent becomes white. */
  type?: 'jpg' | 'png'
  /** 0 to 1, for JPEG; 0.92 by default. */
  quality?: number
  /** Pixels of the file; those of the canvas by default. */
  width?: number
  height?: number
}

/** Gives the path of a temporary file. */
export async function canvasToFile(canvas: HTMLCanvasElement, options: PictureOptions = {}): Promise<string> {
  const { width = canvas.width, height = canvas.height } = options
  return writeTemporaryFile(await drawPicture(canvas, { ...options, width, height }), options.type ?? 'jpg')
}

/** A picture of `source`, stretched to the given size. */
export async function drawPicture(
  source: CanvasImageSource,
  { type = 'jpg', quality = 0.92, width, height }: PictureOptions & { width: number; height: number },
): Promise<Blob> {
  const canvas = document.createElement('canvas')
  canvas.width = Math.max(1, Math.round(width))
  canvas.height = Math.max(1, Math.round(height))
  const context = canvas.getContext('2d')!
  if (type === 'jpg') {
    context.fillStyle = '#fff'
    context.fillRect(0, 0, canvas.width, canvas.height)
  }
  context.imageSmoothingQuality = 'high'
  context.drawImage(source, 0, 0, canvas.width, canvas.height)
  const blob = await new Promise<Blob | null>(resolve =>
    canvas.toBlob(resolve, type === 'jpg' ? 'image/jpeg' : 'image/png', quality),
  )
  if (!blob) throw new PhoneFailure('canvasToTempFilePath:fail the picture is too large')
  return blob
}
