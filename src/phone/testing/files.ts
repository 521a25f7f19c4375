/** Files in memory: `vi.mock('@/phone/storage/files', () => import('@/phone/testing/files'))`. */
import { PhoneFailure } from '../failure'

export const files = new Map<string, Blob>()

export async function writeTemporaryFile(data: Blob, extension: string): Promise<string> {
  const path = `_doc/app_temp/${crypto.randomUUID()}.${extension}`
  files.set(path, data)
  return path
}

export async function writeFile(path: string, data: Blob): Promise<string> {
  files.set(path, data)
  return path
}

export async function copyFile(from: string, to: string): Promise<string> {
  return writeFile(to, await readFile(from))
}

export async function fileExists(path: string): Promise<boolean> {
  return files.has(path)
}

export async function readFile(path: string): Promise<Blob> {
  const data = files.get(path)
  if (!data) throw new PhoneFailure(`readFile:fail no such file "${path}"`)
  return data
}

export async function fileSize(path: string): Promise<number> {
  return files.get(path)?.size ?? 0
}

export async function listFiles(): Promise<{ path: string; size: number }[]> {
  return [...files].map(([path, { size }]) => ({ path, size }))
}

export async function deleteFile(path: string): Promise<void> {
  files.delete(path)
}
