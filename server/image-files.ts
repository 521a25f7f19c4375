import { open } from 'node:fs/promises'
import { ApiProblem } from './problem'

/** ".jpg", ".png" or ".webp", by what the file holds and not by its name. Anything else is refused. */
export async function imageExtensionOf(path: string): Promise<string> {
  const file = await open(path)
  const { buffer } = await file.read(Buffer.alloc(12), 0, 12).finally(() => file.close())
  const start = buffer.toString('latin1')
  if (start.startsWith('\xff\xd8\xff')) return '.jpg'
  if (start.startsWith('\x89PNG\r\n\x1a\n')) return '.png'
  if (/^RIFF....WEBP/s.test(start)) return '.webp'
  throw new ApiProblem(400, 'NOT_AN_IMAGE', ['请选择图片（JPG、PNG 或 WebP）', 'Choose a picture (JPG, PNG or WebP)'])
}
