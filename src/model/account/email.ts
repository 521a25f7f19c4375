export function isValidEmail(text: string): boolean {
  return /^[^\s@]+@[^\s@]+\.[^\s@]+$/.test(text.trim())
}

/** A bare account name with the domain behind it; "" for any other text. */
export function completeEmail(typed: string, domain: string): string {
  const name = typed.trim()
  return /^[\w.+-]+$/.test(name) ? `${name}@${domain}` : ''
}
