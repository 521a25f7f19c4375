/** The earliest end of the signed media URLs that the server has handed out, told by answer headers. */
const RENEW_AHEAD_SECONDS = 600

let expiresAt = 0

/** Unix seconds. Only an earlier end than the noted one counts. */
export function noteMediaExpiresAt(value: unknown): void {
  const seconds = Math.floor(Number(value))
  if (seconds > 0 && Number.isFinite(seconds) && (!expiresAt || seconds < expiresAt)) expiresAt = seconds
}

export function clearMediaExpiresAt(): void {
  expiresAt = 0
}

export function isMediaExpiryNear(): boolean {
  return expiresAt > 0 && Math.floor(Date.now() / 1000) >= expiresAt - RENEW_AHEAD_SECONDS
}
