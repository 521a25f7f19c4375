import { fileUrl } from '../storage/files'

/** For a while, elements that come up with these local files show them in their first frame. */
export function keepPicturesReady(paths: readonly string[], ms: number): void {
  const pictures = paths.map(path => Object.assign(new Image(), { src: fileUrl(path) }))
  setTimeout(() => (pictures.length = 0), ms)
}
