/** Chinese characters and names. Stands apart from pinyin.ts, so that using it doesn't load that table. */
import { toText } from '@/base/fields'

const HAN = /\p{Script=Han}/u

export function hasHanCharacter(text: unknown): boolean {
  return HAN.test(toText(text))
}

/** Surnames of two characters whose first one is hardly a surname by itself. */
const COMPOUND_SURNAMES = new Set(
  '欧阳 太史 端木 上官 司马 东方 独孤 南宫 万俟 闻人 夏侯 诸葛 尉迟 赫连 澹台 皇甫 濮阳 申屠 公孙 慕容 长孙 宇文 司徒 鲜于 司空 令狐 淳于 轩辕 拓跋 呼延 西门 百里 东郭 歐陽 諸葛 司馬 東方 尉遲 長孫 公孫 鮮于'.split(
    ' ',
  ),
)

/** Any name of four characters is taken to have a surname of two. */
export function splitChineseName(name: unknown): { surname: string; givenName: string } {
  const characters = [...toText(name)]
  const isCompound = characters.length > 2 && COMPOUND_SURNAMES.has(characters.slice(0, 2).join(''))
  const length = isCompound || characters.length === 4 ? 2 : 1
  return { surname: characters.slice(0, length).join(''), givenName: characters.slice(length).join('') }
}
