/** A nickname may be as wide as 16 Chinese characters or 32 letters. */
const MAX_WIDTH = 32
const WIDE = /[\u1100-\u11ff\u2e80-\u9fff\uac00-\ud7af\uf900-\ufaff\ufe30-\ufe4f\uff00-\uffef\u{20000}-\u{2fa1f}]/u

function charDisplayWidth(character: string): number {
  return WIDE.test(character) ? 2 : 1
}

/** The longest beginning of the text that fits. */
export function clipToDisplayWidth(text: string, maxWidth = MAX_WIDTH): string {
  let width = 0
  return [...text].filter(character => (width += charDisplayWidth(character)) <= maxWidth).join('')
}

export function exceedsNicknameWidth(text: string): boolean {
  return clipToDisplayWidth(text) !== text
}
