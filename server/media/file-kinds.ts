/** What a file is, by what it holds and not by its name. */
import { rmSync } from 'node:fs'
import { open } from 'node:fs/promises'
import sharp from 'sharp'
import { Background, type Caller } from '../core/background'
import { ApiProblem, type Texts } from '../core/problem'

// Else it keeps pictures open that it has read, and on Windows nobody can replace or delete them.
sharp.cache(false)

export type FileKind = 'image' | 'audio' | 'video'

/** The largest photo of a common phone. A small file can unfold to far more, and fill the memory. */
export const MAX_PIXELS = 8192 * 6144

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

/** ".jpg", by the path of what may only be the first piece. Refuses what is of another kind. */
export async function extensionOfFile(path: string, kind: FileKind): Promise<string> {
  const start = (await readStart(path)).toString('latin1')
  const known = SIGNATURES[kind].find(([pattern]) => pattern.test(start))
  if (!known) throw new ApiProblem(400, ...REFUSALS[kind])
  return known[1]
}

const cleaner = new Background<typeof import('./places')>(new URL('./places.ts', import.meta.url))

/**
 * Takes out of a file where it was made, in a thread of its own, since whoever made it decides how long that takes. Gives
 * the extension. Refuses what is of another kind, and a picture that takes too long to unfold.
 */
export async function cleanFile(path: string, kind: FileKind, caller: Caller): Promise<string> {
  const extension = await extensionOfFile(path, kind)
  if (!(await forgetPlaceIn(path, caller))) throw new ApiProblem(400, ...REFUSALS[kind])
  if (kind === 'image' && (await pixelsOf(path)) > MAX_PIXELS) {
    throw new ApiProblem(400, 'IMAGE_TOO_LARGE', [
      '图片尺寸过大，请选择 5000 万像素以内的图片',
      'This picture is too large. Choose one of 50 megapixels or less',
    ])
  }
  return extension
}

/** Tells whether it is fit to be unfolded. */
export function forgetPlaceIn(path: string, caller: Caller): Promise<boolean> {
  return cleaner.run(caller, 'forgetPlace', path).finally(() => rmSync(`${path}.new`, { force: true }))
}

async function readStart(path: string): Promise<Buffer> {
  const file = await open(path)
  const { buffer } = await file.read(Buffer.alloc(12), 0, 12).finally(() => file.close())
  return buffer
}

/** Read from its head, without unfolding it. 0 for what can't be unfolded at all. */
function pixelsOf(picture: string): Promise<number> {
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
