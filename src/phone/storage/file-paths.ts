/**
 * The app's own name of a local file: "_doc/photos/a.jpg", or "_www/…" for what the app ships. It comes with or without
 * "file://", a leading slash or the app's address, and as an element's source it is encoded. "" for anything else.
 */
export function localPathOf(path: string): string {
  const bare = path.trim().replace(/^(file:\/\/)+/i, '')
  const own = bare.startsWith(`${origin()}/`) ? bare.slice(origin().length) : bare
  const name = decode(own.replace(/^\/+/, '').replace(/\?.*/s, ''))
  return /^_(doc|www)\/./.test(name) ? name : ''
}

/** The address under which elements and players find a file of `localPathOf`. */
export function addressOf(localPath: string): string {
  return `${origin()}/${localPath
    .replace(/^_www\//, '')
    .split('/')
    .map(encodeURIComponent)
    .join('/')}`
}

/** "jpg" for "_doc/a.JPG" and for "a.jpg?sign=1"; "" without one. */
export function extensionOf(path: string): string {
  return /\.([a-z\d]+)(\?|$)/i.exec(path)?.[1]?.toLowerCase() ?? ''
}

const TYPES: Readonly<Record<string, string>> = {
  jpg: 'image/jpeg',
  jpeg: 'image/jpeg',
  png: 'image/png',
  webp: 'image/webp',
  gif: 'image/gif',
  svg: 'image/svg+xml',
  heic: 'image/heic',
  avif: 'image/avif',
  mp3: 'audio/mpeg',
  m4a: 'audio/mp4',
  aac: 'audio/aac',
  wav: 'audio/wav',
  ogg: 'audio/ogg',
  mp4: 'video/mp4',
  m4v: 'video/mp4',
  mov: 'video/quicktime',
  webm: 'video/webm',
  pdf: 'application/pdf',
  json: 'application/json',
  txt: 'text/plain',
}

export function typeOfFile(path: string): string {
  return TYPES[extensionOf(path)] ?? 'application/octet-stream'
}

function origin(): string {
  return globalThis.location?.origin ?? ''
}

function decode(text: string): string {
  try {
    return decodeURIComponent(text)
  } catch {
    return text
  }
}
