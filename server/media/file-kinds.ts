/** What a file is, by what it holds and not by its name. */
import { open, readFile } from 'node:fs/promises'
import sharp from 'sharp'
import { ApiProblem, type Texts } from '../core/problem'

export type FileKind = 'image' | 'audio' | 'video'

/** The largest photo of a common phone. A small file can unfold to far more, and fill the memory. */
export const MAX_PIXELS = 8192 * 6144

/** A photo that gets sharper as it loads has about ten layers. Each takes as long as the whole picture, and only a few bytes. */
const MAX_LAYERS = 100

/** Matched with the first 12 bytes. */
const SIGNATURES: Readonly<Record<FileKind, readonly [start: RegExp, extension: string][]>> = {
  image: [
    [/^\xff\xd8\xff/, '.jpg'],
    [/^\x89PNG\r\n\x1a\n/, '.png'],
    [/^RIFF.{4}WEBP/s, '.webp'],
    [/^GIF8/, '.gif'],
  ],
  audio: [
    [/^.{4}ftyp(?!avi|hei|mif)/s, '.m4a'],
    [/^RIFF.{4}WAVE/s, '.wav'],
    [/^\xff[\xf0\xf1\xf8\xf9]/, '.aac'],
    [/^(ID3|\xff[\xe2-\xff])/, '.mp3'],
  ],
  video: [
    // A picture can be packed like a film.
    [/^.{4}(ftyp(?!qt|avi|hei|mif)|moov|mdat|wide|free)/s, '.mp4'],
    [/^.{4}ftypqt/s, '.mov'],
    [/^\x1a\x45\xdf\xa3/, '.webm'],
  ],
}

const REFUSALS: Readonly<Record<FileKind, readonly [code: string, texts: Texts]>> = {
  image: ['NOT_AN_IMAGE', ['请选择图片（JPG、PNG 或 WebP）', 'Choose a picture (JPG, PNG or WebP)']],
  audio: ['NOT_A_VOICE', ['请上传语音（M4A、MP3、AAC 或 WAV）', 'Choose a voice (M4A, MP3, AAC or WAV)']],
  video: ['NOT_A_VIDEO', ['请上传视频（MP4 或 MOV）', 'Choose a video (MP4 or MOV)']],
}

/** ".jpg", for a path or the content itself. Refuses what is of another kind, and a picture that takes too long to unfold. */
export async function extensionOfFile(file: string | Buffer, kind: FileKind): Promise<string> {
  const start = (typeof file === 'string' ? await readStart(file) : file).toString('latin1', 0, 12)
  const known = SIGNATURES[kind].find(([pattern]) => pattern.test(start))
  if (!known) throw new ApiProblem(400, ...REFUSALS[kind])
  if (kind === 'image' && (await pixelsOf(file)) > MAX_PIXELS) {
    throw new ApiProblem(400, 'IMAGE_TOO_LARGE', [
      '图片尺寸过大，请选择 5000 万像素以内的图片',
      'This picture is too large. Choose one of 50 megapixels or less',
    ])
  }
  if (known[1] === '.jpg' && layersOf(typeof file === 'string' ? await readFile(file) : file) > MAX_LAYERS) {
    throw new ApiProblem(400, ...REFUSALS[kind])
  }
  return known[1]
}

function layersOf(jpeg: Buffer): number {
  let layers = 0
  for (let at = jpeg.indexOf(0xff); at >= 0 && at + 4 <= jpeg.length; at = jpeg.indexOf(0xff, at)) {
    const mark = jpeg[at + 1]!
    if (mark === 0xd9) break
    if (mark === 0xda) layers++
    // What has no length of its own: a byte of the picture, a mark without a meaning, a place to go on after a fault, the start.
    const isAlone = mark < 0xc0 || (mark >= 0xd0 && mark <= 0xd8)
    at += mark === 0xff ? 1 : isAlone ? 2 : 2 + jpeg.readUInt16BE(at + 2)
  }
  return layers
}

async function readStart(path: string): Promise<Buffer> {
  const file = await open(path)
  const { buffer } = await file.read(Buffer.alloc(12), 0, 12).finally(() => file.close())
  return buffer
}

/** Read from its head, without unfolding it. 0 for what can't be unfolded at all. */
function pixelsOf(picture: string | Buffer): Promise<number> {
  return sharp(picture, { limitInputPixels: false })
    .metadata()
    .then(
      ({ width, height }) => width * height,
      () => 0,
    )
}

/** For a file that is still to come: the extension of its name, where that is one of its kind. */
export function extensionOfName(name: string, kind: FileKind): string {
  const extensions = SIGNATURES[kind].map(([, extension]) => extension)
  return extensions.find(extension => name.toLowerCase().endsWith(extension)) ?? extensions[0]!
}
