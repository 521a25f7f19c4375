/**
 * Chinese in Latin letters, without tones and with one reading for each character. The table is large: keep this file
 * out of what pages load, and import it when a Chinese name is there.
 *
 *     chineseNameToPinyin('张三丰')   // "ZHANG · SANFENG"
 */
import { toText } from '@/base/fields'
import { hasHanCharacter, splitChineseName } from './han'
import { PINYIN_ROWS } from './pinyin-table'

/** Surnames that aren't read as their characters usually are. */
// prettier-ignore
const SURNAME_PINYIN: Readonly<Record<string, string>> = {
  曾: 'ZENG', 单: 'SHAN', 單: 'SHAN', 解: 'XIE', 仇: 'QIU', 查: 'ZHA', 朴: 'PIAO', 区: 'OU', 區: 'OU', 缪: 'MIAO', 繆: 'MIAO',
  盖: 'GE', 蓋: 'GE', 乐: 'YUE', 樂: 'YUE', 召: 'SHAO', 员: 'YUN', 員: 'YUN', 折: 'SHE', 种: 'CHONG', 繁: 'PO', 薄: 'BO',
  郗: 'XI', 都: 'DU', 黑: 'HE', 祭: 'ZHAI', 佴: 'NAI', 句: 'GOU', 洗: 'XIAN',
  长孙: 'ZHANGSUN', 長孫: 'ZHANGSUN', 单于: 'CHANYU', 尉迟: 'YUCHI', 尉遲: 'YUCHI', 万俟: 'MOQI', 澹台: 'TANTAI',
}

function syllableOf(character: string): string | undefined {
  const at = hasHanCharacter(character) ? PINYIN_ROWS.indexOf(character) : -1
  if (at < 0) return undefined
  const row = PINYIN_ROWS.lastIndexOf('\n', at) + 1
  return PINYIN_ROWS.slice(row, PINYIN_ROWS.indexOf(' ', row))
}

/** A Chinese character that isn't in the table gives nothing; any other character stays. */
export function toPinyin(text: string, { separator = ' ' } = {}): string {
  return [...text].map(each => syllableOf(each) ?? (hasHanCharacter(each) ? '' : each)).join(separator)
}

/** Some write them apart themselves: 买买提·艾力. */
function partsOfName(name: string): string[] {
  const written = name.split(/[\s·・•]+/).filter(Boolean)
  const { surname, givenName } = splitChineseName(name)
  return written.length > 1 ? written : [surname, givenName].filter(Boolean)
}

/** "" for a name without Chinese characters, and for one with a character that isn't in the table. */
export function chineseNameToPinyin(name: unknown): string {
  const [surname = '', ...givenNames] = partsOfName(toText(name))
  const isKnown = (each: string) => !hasHanCharacter(each) || syllableOf(each) !== undefined
  if (!hasHanCharacter(name) || ![surname, ...givenNames].every(part => [...part].every(isKnown))) return ''
  const inCapitals = (part: string) => toPinyin(part, { separator: '' }).toUpperCase()
  return [SURNAME_PINYIN[surname] ?? inCapitals(surname), ...givenNames.map(inCapitals)].join(' · ')
}
