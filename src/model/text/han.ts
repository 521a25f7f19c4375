/** Chinese characters and names. Stands apart from pinyin.ts, so that using it doesn't load that table. */
import { toText } from '@/base/fields'

const HAN = /[\u4E00-\u9FFF\u3400-\u4DBF]/

export function hasHanCharacter(text: unknown): boolean {
  return HAN.test(toText(text))
}

/** Only a name of four characters is taken to have a surname of two. */
export function splitChineseName(name: unknown): { surname: string; givenName: string } {
  const characters = [...toText(name)]
  const length = characters.length === 4 ? 2 : 1
  return { surname: characters.slice(0, length).join(''), givenName: characters.slice(length).join('') }
}
