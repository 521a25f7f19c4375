/** Widths of texts, estimated where measuring them on screen would hold up a list. */
import { toText } from '@/base/fields'

const EM_WIDTHS: readonly (readonly [characters: RegExp, em: number])[] = [
  [/[\0-\x1F]/, 0],
  // Chinese, Japanese and Korean characters, and full-width forms
  [/[\u2E80-\u9FFF\uF900-\uFAFF\uFF01-\uFF60\uFFE0-\uFFE6\uAC00-\uD7AF]/, 1],
  [/ /, 0.26],
  [/[A-Z]/, 0.58],
  [/[0-9]/, 0.56],
]
const OTHER_EM_WIDTH = 0.5

export function estimateTextWidthEm(text: unknown): number {
  let width = 0
  for (const character of typeof text === 'string' ? text : toText(text)) {
    width += EM_WIDTHS.find(([characters]) => characters.test(character))?.[1] ?? OTHER_EM_WIDTH
  }
  return width
}

/** A length in layout units, of which the app's width has 750. */
const layoutUnits = (length: number) => `calc(${length} * var(--u))`

/** Names that are too long for a card in the usual size. */
const LANGUAGE_CENTRE_PATTERN = /language\s+cent(re|er)/i

/** What the cover and the margins of a card leave for the name. */
const NAME_WIDTH = 750 - 300 - 40

/** A smaller font for a long name, all sizes in layout units; null when the usual one will do. */
export function fitInstitutionNameFont(
  name: unknown,
  {
    fontRpx = 32,
    minFontRpx = 22,
    maxWidthRpx = NAME_WIDTH,
  }: {
    fontRpx?: number
    minFontRpx?: number
    maxWidthRpx?: number
  } = {},
): { fontSize: string } | null {
  const text = toText(name)
  const width = estimateTextWidthEm(text)
  if (!LANGUAGE_CENTRE_PATTERN.test(text) || width * fontRpx <= maxWidthRpx) return null
  const size = Math.max(minFontRpx, Math.floor((10 * maxWidthRpx) / width) / 10)
  return size < fontRpx ? { fontSize: layoutUnits(size) } : null
}
