/** What a file is, by what it holds and not by its name. */
import { open } from 'node:fs/promises'
import { ApiProblem, type Texts } from '../core/problem'

export type FileKind = 'image' | 'audio' | 'video'

/** Matched with the first 12 bytes. */
const SIGNATURES: Readonly<Record<FileKind, readonly [start: RegExp, extension: string][]>> = {
  image: [
    [/^\xff\xd8\xff/, '.jpg'],
    [/^\x89PNG\r\n\x1a\n/, '.png'],
    [/^RIFF.{4}WEBP/s, '.webp'],
    [/^GIF8/, '.gif'],
  ],
  audio: [
    [/^.{4}ftyp/s, '.m4a'],
    [/^RIFF.{4}WAVE/s, '.wav'],
    [/^\xff[\xf0\xf1\xf8\xf9]/, '.aac'],
    [/^(ID3|\xff[\xe2-\xff])/, '.mp3'],
  ],
  video: [
    [/^.{4}(ftyp(?!qt)|moov|mdat|wide|free)/s, '.mp4'],
    [/^.{4}ftypqt/s, '.mov'],
    [/^\x1a\x45\xdf\xa3/, '.webm'],
  ],
}

const REFUSALS: Readonly<Record<FileKind, readonly [code: string, texts: Texts]>> = {
  image: ['NOT_AN_IMAGE', ['请选择图片（JPG、PNG 或 WebP）', 'Choose a picture (JPG, PNG or WebP)']],
  audio: ['NOT_A_VOICE', ['请上传语音（M4A、MP3、AAC 或 WAV）', 'Choose a voice (M4A, MP3, AAC or WAV)']],
  video: ['NOT_A_VIDEO', ['请上传视频（MP4 或 MOV）', 'Choose a video (MP4 or MOV)']],
}

/** ".jpg" */
export async function extensionOfFile(path: string, kind: FileKind): Promise<string> {
  const file = await open(path)
  const { buffer } = await file.read(Buffer.alloc(12), 0, 12).finally(() => file.close())
  return extensionOfContent(buffer, kind)
}

/** Refuses what is of another kind. */
export function extensionOfContent(content: Buffer, kind: FileKind): string {
  const start = content.toString('latin1', 0, 12)
  const known = SIGNATURES[kind].find(([pattern]) => pattern.test(start))
  if (known) return known[1]
  throw new ApiProblem(400, ...REFUSALS[kind])
}

/** For a file that is still to come: the extension of its name, where that is one of its kind. */
export function extensionOfName(name: string, kind: FileKind): string {
  const extensions = SIGNATURES[kind].map(([, extension]) => extension)
  return extensions.find(extension => name.toLowerCase().endsWith(extension)) ?? extensions[0]!
}
