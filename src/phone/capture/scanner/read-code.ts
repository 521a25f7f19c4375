/** Finds the code in a picture: by the browser where it can, else in JavaScript, which reads QR codes only. */
interface BarcodeDetector {
  detect(source: CanvasImageSource): Promise<{ rawValue: string }[]>
}
declare const BarcodeDetector: {
  new (): BarcodeDetector
  getSupportedFormats(): Promise<string[]>
}

type Reader = (source: HTMLVideoElement | HTMLImageElement) => Promise<string>

/** Pixels of the longer side. A code that fills the picture is found in a small one, a code in a corner in a large one. */
const VIDEO_SIDES = [640]
const PICTURE_SIDES = [800, 1600, 400]

let reader: Promise<Reader> | undefined

/** Gives "" when there is none. */
export async function readCode(source: HTMLVideoElement | HTMLImageElement): Promise<string> {
  reader ??= browserReader().then(found => found ?? scriptReader())
  // Its code may not have arrived; the next look asks for it again.
  reader.catch(() => (reader = undefined))
  return (await reader)(source)
}

/** Phones without the service behind it offer the interface all the same, and name no formats. */
async function browserReader(): Promise<Reader | null> {
  if (typeof BarcodeDetector === 'undefined') return null
  const formats = await BarcodeDetector.getSupportedFormats().catch((): string[] => [])
  if (!formats.includes('qr_code')) return null
  const detector = new BarcodeDetector()
  return async source => (await detector.detect(source)).find(code => code.rawValue)?.rawValue ?? ''
}

async function scriptReader(): Promise<Reader> {
  const { default: jsQR } = await import('jsqr')
  const context = document.createElement('canvas').getContext('2d', { willReadFrequently: true })!

  function readAt(source: HTMLVideoElement | HTMLImageElement, side: number): string {
    const isVideo = source instanceof HTMLVideoElement
    const sourceWidth = isVideo ? source.videoWidth : source.naturalWidth
    const sourceHeight = isVideo ? source.videoHeight : source.naturalHeight
    const scale = Math.min(1, side / Math.max(sourceWidth, sourceHeight))
    const width = Math.round(sourceWidth * scale)
    const height = Math.round(sourceHeight * scale)
    if (!width || !height) return ''
    Object.assign(context.canvas, { width, height })
    context.fillStyle = '#fff'
    context.fillRect(0, 0, width, height)
    context.drawImage(source, 0, 0, width, height)
    const { data } = context.getImageData(0, 0, width, height)
    return jsQR(data, width, height, { inversionAttempts: isVideo ? 'dontInvert' : 'attemptBoth' })?.data ?? ''
  }

  return async source => {
    for (const side of source instanceof HTMLVideoElement ? VIDEO_SIDES : PICTURE_SIDES) {
      const text = readAt(source, side)
      if (text) return text
    }
    return ''
  }
}
